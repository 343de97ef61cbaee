#include "ui/markdown/DocumentView.h"

#include "platform/Desktop.h"
#include "ui/Theme.h"

#include <QScrollBar>
#include <QWheelEvent>

DocumentView::DocumentView(QWidget* parent) : QTextBrowser(parent)
{
    setFrameShape(NoFrame);
    viewport()->setAutoFillBackground(false);
    setVerticalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    setAcceptDrops(false);
    setUndoRedoEnabled(false);
    document()->setDocumentMargin(0);
    QSizePolicy policy(QSizePolicy::Expanding, QSizePolicy::Fixed);
    policy.setHeightForWidth(true);
    setSizePolicy(policy);

    setOpenLinks(false);
    connect(this, &QTextBrowser::anchorClicked, this,
            [](const QUrl& address) { Desktop::shared().openAddress(address); });
    connect(&Theme::shared(), &Theme::changed, this, &DocumentView::rewrite);
}

void DocumentView::rewrite()
{
    document()->clear();
    QTextCursor cursor(document());
    cursor.beginEditBlock();
    write(cursor);
    cursor.endEditBlock();
    moveCursor(QTextCursor::Start);
    updateGeometry();
}

int DocumentView::heightForWidth(int width) const
{
    if (lineWrapMode() != NoWrap)
        document()->setTextWidth(width);
    const QSizeF size = document()->size();
    const bool scrolls = size.width() > width;
    return qCeil(size.height()) + (scrolls ? horizontalScrollBar()->sizeHint().height() : 0);
}

QSize DocumentView::sizeHint() const
{
    return {qCeil(document()->idealWidth()), heightForWidth(width())};
}

QSize DocumentView::minimumSizeHint() const
{
    return {0, 0};
}

void DocumentView::wheelEvent(QWheelEvent* event)
{
    if (event->angleDelta().x() != 0 && event->angleDelta().y() == 0)
        QTextBrowser::wheelEvent(event);
    else
        event->ignore();
}
