/*
 * Accepts drags that contain local files, covers the area with a highlight meanwhile, and emits
 * the paths when they are dropped. The highlight is one child widget that is shown when a drag
 * enters, and hidden again by either a leave or a drop.
 */
#include "chat/window/ChatDropTargetView.h"

#include "chat/window/LocalFiles.h"

#include <QDragEnterEvent>
#include <QPainter>

namespace {

/// Covers the whole area while files are dragged over it.
class Highlight : public QWidget
{
public:
    using QWidget::QWidget;

protected:
    void paintEvent(QPaintEvent*) override
    {
        QPainter painter(this);
        painter.setRenderHint(QPainter::Antialiasing);
        painter.fillRect(rect(), QColor(Theme::Color::content.withOpacity(0.85)));
        painter.setPen(QPen(QColor(Theme::Color::accent), 2, Qt::DashLine));
        painter.setBrush(QColor(Theme::Color::accentSoft));
        const int margin = Theme::step * 3;
        painter.drawRoundedRect(rect().adjusted(margin, margin, -margin, -margin), Theme::cardRadius,
                                Theme::cardRadius);
        painter.setFont(Theme::font(Theme::Text::heading));
        painter.setPen(Theme::Color::accentText);
        painter.drawText(rect(), Qt::AlignCenter, qtTrId("chat.dropFiles"));
    }
};

} // namespace

ChatDropTargetView::ChatDropTargetView()
    : DynamicBackgroundView(Theme::Color::content, 0), m_highlight(new Highlight(this))
{
    setHasBorder(false);
    setAcceptDrops(true);
    m_highlight->setAttribute(Qt::WA_TransparentForMouseEvents);
    m_highlight->hide();
}

void ChatDropTargetView::dragEnterEvent(QDragEnterEvent* event)
{
    // Without accept(), this view refuses the drag, so there's neither a highlight nor a drop.
    if (localFiles(event->mimeData()).isEmpty())
        return;
    // Ask for a copy whatever the source proposes: after a move, the source may delete the
    // original files.
    event->setDropAction(Qt::CopyAction);
    event->accept();
    // The view may have been resized since the last drag, and widgets added after the constructor
    // lie above the highlight. Both are corrected each time.
    m_highlight->setGeometry(rect());
    m_highlight->raise();
    m_highlight->show();
}

void ChatDropTargetView::dragLeaveEvent(QDragLeaveEvent*)
{
    m_highlight->hide();
}

void ChatDropTargetView::dropEvent(QDropEvent* event)
{
    m_highlight->hide();
    event->setDropAction(Qt::CopyAction);
    event->accept();
    Q_EMIT filesDropped(localFiles(event->mimeData()));
}
