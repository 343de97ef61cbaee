#include "ui/markdown/DocumentView.h"

#include "platform/Desktop.h"
#include "ui/markdown/MarkdownFormats.h"
#include "ui/markdown/TextSelection.h"
#include "ui/Theme.h"

#include <QAbstractTextDocumentLayout>
#include <QApplication>
#include <QContextMenuEvent>
#include <QMenu>
#include <QPainter>
#include <QScrollBar>
#include <QTextBlock>
#include <QTextCursor>

DocumentView::DocumentView(TextSelection& selection, QWidget* parent)
    : QWidget(parent), m_selection(selection), m_scrollBar(new QScrollBar(Qt::Horizontal, this))
{
    m_document.setUndoRedoEnabled(false);
    m_document.setDocumentMargin(0);
    m_scrollBar->hide();
    connect(m_scrollBar, &QScrollBar::valueChanged, this, qOverload<>(&QWidget::update));
    connect(&Theme::shared(), &Theme::changed, this, &DocumentView::rewrite);
    QSizePolicy policy(QSizePolicy::Preferred, QSizePolicy::Preferred);
    policy.setHeightForWidth(true);
    setSizePolicy(policy);
    setMouseTracking(true);
    setFocusPolicy(Qt::ClickFocus);
    setCursor(Qt::IBeamCursor);
    selection.add(this);
}

void DocumentView::rewrite()
{
    m_document.setDefaultFont(font());
    m_document.clear();
    QTextCursor cursor(&m_document);
    cursor.beginEditBlock();
    write(cursor);
    cursor.endEditBlock();
    setAccessibleName(m_document.toPlainText());
    updateGeometry();
    update();
}

void DocumentView::breakLines(int width) const
{
    const bool wraps = m_document.defaultTextOption().wrapMode() != QTextOption::NoWrap;
    if (wraps && m_document.textWidth() != width) // the document would break them again
        m_document.setTextWidth(width);
}

int DocumentView::heightForWidth(int width) const
{
    breakLines(width);
    const QSizeF size = m_document.size();
    return qCeil(size.height()) + (size.width() > width ? m_scrollBar->sizeHint().height() : 0);
}

void DocumentView::resizeEvent(QResizeEvent*)
{
    breakLines(width());
    const int hidden = qCeil(m_document.size().width()) - width();
    const int height = m_scrollBar->sizeHint().height();
    m_scrollBar->setVisible(hidden > 0);
    m_scrollBar->setRange(0, qMax(0, hidden));
    m_scrollBar->setPageStep(width());
    m_scrollBar->setSingleStep(Theme::step * 5);
    m_scrollBar->setGeometry(0, this->height() - height, width(), height);
}

void DocumentView::paintEvent(QPaintEvent* event)
{
    // Layouts also ask for the height at widths that they don't give in the end.
    if (m_document.textWidth() != width())
        m_document.setTextWidth(width());
    QPainter painter(this);
    painter.translate(-m_scrollBar->value(), 0);
    const QRectF visible = event->rect().translated(m_scrollBar->value(), 0);
    paintBehind(painter, visible);

    QAbstractTextDocumentLayout::PaintContext context;
    context.palette = palette();
    context.clip = visible;
    if (m_selectedFrom != m_selectedTo) {
        QTextCursor cursor(&m_document);
        cursor.setPosition(m_selectedFrom);
        cursor.setPosition(m_selectedTo, QTextCursor::KeepAnchor);
        QTextCharFormat format;
        format.setBackground(palette().highlight());
        context.selections.append({cursor, format});
    }
    painter.setClipRect(visible);
    m_document.documentLayout()->draw(&painter, context);
}

void DocumentView::wheelEvent(QWheelEvent* event)
{
    // Up and down belong to the page around it.
    if (m_scrollBar->isVisible() && qAbs(event->angleDelta().x()) > qAbs(event->angleDelta().y()))
        QCoreApplication::sendEvent(m_scrollBar, event);
    else
        event->ignore();
}

QPointF DocumentView::inDocument(const QPointF& point) const
{
    return point + QPointF(m_scrollBar->value(), 0);
}

int DocumentView::positionAt(const QPoint& point) const
{
    return m_document.documentLayout()->hitTest(inDocument(point), Qt::FuzzyHit);
}

QString DocumentView::addressAt(const QPoint& point) const
{
    return m_document.documentLayout()->anchorAt(inDocument(point));
}

void DocumentView::showSelection(int from, int to)
{
    if (from == m_selectedFrom && to == m_selectedTo)
        return;
    m_selectedFrom = from;
    m_selectedTo = to;
    update();
}

QString DocumentView::selectedText() const
{
    QString text;
    for (QTextBlock block = m_document.findBlock(m_selectedFrom); block.isValid() && block.position() < m_selectedTo;
         block = block.next()) {
        const QTextBlockFormat format = block.blockFormat();
        const int start = qMax(0, m_selectedFrom - block.position());
        if (!text.isEmpty())
            text += format.hasProperty(MarkdownFormats::isFurtherCell) ? u'\t' : u'\n';
        if (start == 0 && format.hasProperty(MarkdownFormats::marker))
            text += format.stringProperty(MarkdownFormats::marker) + u' ';
        text += block.text().first(qMin(block.length() - 1, m_selectedTo - block.position())).sliced(start);
    }
    return text.replace(QChar::LineSeparator, u'\n').remove(MarkdownFormats::breakHere);
}

void DocumentView::mousePressEvent(QMouseEvent* event)
{
    if (event->button() == Qt::LeftButton)
        m_selection.begin(this, positionAt(event->pos()));
}

void DocumentView::mouseMoveEvent(QMouseEvent* event)
{
    if (event->buttons() & Qt::LeftButton)
        return m_selection.extendTo(event->globalPosition().toPoint());
    const QString address = addressAt(event->pos());
    setCursor(address.isEmpty() ? Qt::IBeamCursor : Qt::PointingHandCursor);
    setToolTip(address.toHtmlEscaped()); // people see where a link leads before they follow it
}

void DocumentView::mouseReleaseEvent(QMouseEvent* event)
{
    const QString address = addressAt(event->pos());
    if (event->button() == Qt::LeftButton && m_selection.isEmpty() && !address.isEmpty())
        Desktop::shared().openAddress(QUrl(address));
}

void DocumentView::mouseDoubleClickEvent(QMouseEvent* event)
{
    QTextCursor cursor(&m_document);
    cursor.setPosition(positionAt(event->pos()));
    cursor.select(QTextCursor::WordUnderCursor);
    m_selection.begin(this, cursor.selectionStart());
    m_selection.extendTo(this, cursor.selectionEnd());
}

void DocumentView::contextMenuEvent(QContextMenuEvent* event)
{
    if (m_selection.isEmpty())
        return event->ignore();
    auto* menu = new QMenu(this);
    menu->setAttribute(Qt::WA_DeleteOnClose);
    menu->addAction(qtTrId("common.copy"), &m_selection, &TextSelection::copy);
    menu->popup(event->globalPos());
}

void DocumentView::keyPressEvent(QKeyEvent* event)
{
    if (event->matches(QKeySequence::Copy))
        m_selection.copy();
    else if (event->matches(QKeySequence::SelectAll))
        m_selection.selectAll();
    else
        event->ignore();
}

void DocumentView::focusOutEvent(QFocusEvent* event)
{
    if (event->reason() == Qt::MouseFocusReason || event->reason() == Qt::TabFocusReason)
        m_selection.clear();
}
