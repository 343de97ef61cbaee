/*
 * Shows a QTextDocument that subclasses fill in write(), and lets people select its text and open
 * its links. Measuring, resizing and painting share that one document, so each first wraps it for
 * the width it needs. Horizontal scrolling only shifts the painting, and points from the mouse are
 * shifted back before they are looked up. Mouse and keys drive a TextSelection that several views
 * can share; showSelection() sets the part that this view highlights.
 */
#include "ui/markdown/views/DocumentView.h"

#include "platform/Desktop.h"
#include "ui/labels/PlainToolTip.h"
#include "ui/markdown/views/TextSelection.h"
#include "ui/style/Buttons.h"
#include "ui/style/Shapes.h"
#include "ui/Theme.h"

#include <QAbstractTextDocumentLayout>
#include <QApplication>
#include <QContextMenuEvent>
#include <QMenu>
#include <QPainter>
#include <QScrollArea>
#include <QScrollBar>
#include <QTextCursor>

namespace {

/// A document's tables can be a pixel wider than they should be.
constexpr int tolerance = 1;

/// Scrolls if the point is near or beyond an edge, and faster the farther out it is. Returns whether anything moved.
bool moveToward(QScrollBar* bar, int point, int length)
{
    // Within the edge zones, the distance grows by one per pixel: 10 pixels into the left zone
    // scrolls by -10, and 10 into the right one by 10. Between them it is 0. The bar keeps its
    // value within its range, so comparing values tells whether there was anything left to scroll.
    constexpr int edge = Theme::step * 6;
    const int distance = point < edge ? point - edge : qMax(0, point - (length - edge));
    const int before = bar->value();
    bar->setValue(before + distance);
    return bar->value() != before;
}

} // namespace

// Subclasses have to call rewrite() at the end of their own constructors, because write() doesn't
// exist yet while this one runs.
DocumentView::DocumentView(TextSelection& selection, QWidget* parent)
    : QWidget(parent), m_selection(selection), m_scrollBar(new QScrollBar(Qt::Horizontal, this))
{
    m_scrollBar->hide();
    // The text isn't a child widget that moves with the bar, so it has to be painted again at the
    // new offset.
    connect(m_scrollBar, &QScrollBar::valueChanged, this, qOverload<>(&QWidget::update));
    QSizePolicy policy(QSizePolicy::Preferred, QSizePolicy::Preferred);
    policy.setHeightForWidth(true);
    setSizePolicy(policy);
    setMouseTracking(true);
    setAttribute(Qt::WA_InputMethodEnabled); // otherwise, the accent of an accented letter would be lost
    setCursor(Qt::IBeamCursor);
    selection.add(this);
    // The observer hears only of later changes, so the current state is applied by hand.
    accessibilityActiveChanged(QAccessible::isActive());
    QAccessible::installActivationObserver(this);
    m_document.setUndoRedoEnabled(false);
    m_document.setDocumentMargin(0);
    connect(&Theme::shared(), &Theme::changed, this, &DocumentView::rewrite);
}

DocumentView::~DocumentView()
{
    // Qt keeps a plain pointer to the observer, so it has to be taken back before this object is
    // gone.
    QAccessible::removeActivationObserver(this);
}

void DocumentView::accessibilityActiveChanged(bool isActive)
{
    // Even without a screen reader, a click gives focus, so that the keys for copying arrive here.
    setFocusPolicy(isActive ? Qt::StrongFocus : Qt::ClickFocus);
}

// Replaces the whole content, with the font set first so that the new text is laid out with it.
// The edit block joins all insertions into one change. Afterwards, the accessible name and the
// size follow the new text.
void DocumentView::rewrite()
{
    m_document.setDefaultFont(font());
    m_document.clear();
    QTextCursor cursor(&m_document);
    cursor.beginEditBlock();
    write(cursor);
    cursor.endEditBlock();
    setAccessibleName(textBetween(0, length()));
    updateGeometry();
    update();
}

QSizeF DocumentView::contentSize(int width) const
{
    if (m_document.textWidth() != width) // otherwise, the document would wrap all lines again
        m_document.setTextWidth(width);
    return m_document.size();
}

int DocumentView::naturalWidth() const
{
    // Without a width, only real line breaks end a line, so the ideal width is that of the longest
    // one. The document stays unwrapped until contentSize() is next called.
    m_document.setTextWidth(-1);
    return qCeil(m_document.idealWidth()) + 1;
}

int DocumentView::heightForWidth(int width) const
{
    // Leaves room for the scroll bar below the text if there will be one. At a width of 400,
    // content of 401 gets none, and content of 402 does.
    const QSizeF size = contentSize(width);
    return qCeil(size.height()) + (size.width() > width + tolerance ? m_scrollBar->sizeHint().height() : 0);
}

void DocumentView::resizeEvent(QResizeEvent*)
{
    // Uses the same limit as heightForWidth(), so the bar shows exactly when its room was counted.
    // If nothing is hidden, the range shrinks to 0 and the text moves back to its start.
    const int hiddenWidth = qCeil(contentSize(width()).width()) - width();
    const int height = m_scrollBar->sizeHint().height();
    m_scrollBar->setVisible(hiddenWidth > tolerance);
    m_scrollBar->setRange(0, qMax(0, hiddenWidth));
    m_scrollBar->setPageStep(width());
    m_scrollBar->setSingleStep(Theme::step * 5);
    m_scrollBar->setGeometry(0, this->height() - height, width(), height);
}

void DocumentView::paintEvent(QPaintEvent* event)
{
    contentSize(width()); // layouts may have last asked for the height at another width
    QPainter painter(this);
    // From here on, the painter uses the document's coordinates: with the bar at 50, the view's
    // left edge is at 50. The focus ring is moved by the same amount, so it stays in place around
    // the view.
    painter.translate(-m_scrollBar->value(), 0);
    const QRectF visibleRect = event->rect().translated(m_scrollBar->value(), 0);
    painter.setClipRect(visibleRect);
    paintBackground(painter, visibleRect);
    paintText(painter, visibleRect);
    if (Buttons::showsFocus(*this))
        Shapes::focusRing(painter, rect().translated(m_scrollBar->value(), 0), Theme::controlRadius);
}

void DocumentView::paintText(QPainter& painter, const QRectF& visibleRect)
{
    QAbstractTextDocumentLayout::PaintContext context;
    context.palette = palette();
    context.clip = visibleRect;
    // The highlight exists only while painting; the document's own formats aren't touched.
    if (m_selectedFrom != m_selectedTo) {
        QTextCursor cursor(&m_document);
        cursor.setPosition(m_selectedFrom);
        cursor.setPosition(m_selectedTo, QTextCursor::KeepAnchor);
        QTextCharFormat format;
        format.setBackground(palette().highlight());
        context.selections.append({cursor, format});
    }
    m_document.documentLayout()->draw(&painter, context);
}

void DocumentView::wheelEvent(QWheelEvent* event)
{
    // Vertical scrolling belongs to the page around this view.
    if (m_scrollBar->isVisible() && qAbs(event->angleDelta().x()) > qAbs(event->angleDelta().y()))
        QCoreApplication::sendEvent(m_scrollBar, event);
    else
        event->ignore();
}

QPointF DocumentView::inContent(const QPointF& point) const
{
    return point + QPointF(m_scrollBar->value(), 0);
}

int DocumentView::positionAt(const QPoint& point) const
{
    // The fuzzy hit finds the nearest position even if the point is beside the text, so a drag can
    // end in a margin.
    return m_document.documentLayout()->hitTest(inContent(point), Qt::FuzzyHit);
}

QString DocumentView::addressAt(const QPointF& point) const
{
    return m_document.documentLayout()->anchorAt(inContent(point));
}

void DocumentView::showSelection(int from, int to)
{
    // Repeated calls with the same range, as during a drag, don't paint again.
    if (from == m_selectedFrom && to == m_selectedTo)
        return;
    m_selectedFrom = from;
    m_selectedTo = to;
    update();
}

bool DocumentView::scrollToward(const QPoint& onScreen)
{
    // Goes through this view's bar and every scroll area around it. The |= always runs its right
    // side, so both directions move in the same call; with || the second would be skipped.
    bool hasScrolled = moveToward(m_scrollBar, mapFromGlobal(onScreen).x(), width());
    for (QWidget* ancestor = parentWidget(); ancestor; ancestor = ancestor->parentWidget()) {
        if (const auto* page = qobject_cast<QScrollArea*>(ancestor)) {
            const QPoint point = page->viewport()->mapFromGlobal(onScreen);
            hasScrolled |= moveToward(page->horizontalScrollBar(), point.x(), page->viewport()->width());
            hasScrolled |= moveToward(page->verticalScrollBar(), point.y(), page->viewport()->height());
        }
    }
    return hasScrolled;
}

void DocumentView::mousePressEvent(QMouseEvent* event)
{
    // Other buttons leave the selection alone, so the context menu can still copy it.
    if (event->button() != Qt::LeftButton)
        return;
    if (event->modifiers() & Qt::ShiftModifier)
        m_selection.extendTo(this, positionAt(event->pos()));
    else
        m_selection.begin(this, positionAt(event->pos()));
}

void DocumentView::mouseMoveEvent(QMouseEvent* event)
{
    // While the button is held, Qt sends all moves to the view that was pressed, even when the
    // pointer is over another. The selection therefore gets the point on the screen.
    if (event->buttons() & Qt::LeftButton)
        return m_selection.extendTo(event->globalPosition().toPoint());
    const QString address = addressAt(event->pos());
    setCursor(address.isEmpty() ? Qt::IBeamCursor : Qt::PointingHandCursor);
    setToolTip(plainToolTip(address)); // so that people see where a link leads before they click it
}

void DocumentView::mouseReleaseEvent(QMouseEvent* event)
{
    if (event->button() != Qt::LeftButton)
        return;
    m_selection.finish();
    const QString address = addressAt(event->pos());
    // A drag that starts or ends on a link selects text and doesn't open it.
    if (m_selection.isEmpty() && !address.isEmpty())
        Desktop::shared().openAddress(QUrl(address));
}

void DocumentView::mouseDoubleClickEvent(QMouseEvent* event)
{
    QTextCursor word(&m_document);
    word.setPosition(positionAt(event->pos()));
    word.select(QTextCursor::WordUnderCursor);
    m_selection.begin(this, word.selectionStart());
    m_selection.extendTo(this, word.selectionEnd());
}

void DocumentView::contextMenuEvent(QContextMenuEvent* event)
{
    if (m_selection.isEmpty())
        return event->ignore();
    // popup() returns at once, so the menu has to outlive this method and deletes itself when
    // closed.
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

void DocumentView::inputMethodEvent(QInputMethodEvent* event)
{
    QCoreApplication::sendEvent(window(), event); // pass it on, like keys that this view doesn't use
}

void DocumentView::focusOutEvent(QFocusEvent* event)
{
    // Qt has already set the new focus widget when this event arrives. The selection stays if
    // focus moves to a view that shares it, or for reasons such as a menu or another window.
    const auto* next = qobject_cast<DocumentView*>(QApplication::focusWidget());
    const bool staysInText = next && &next->m_selection == &m_selection;
    if (!staysInText && (event->reason() == Qt::MouseFocusReason || event->reason() == Qt::TabFocusReason))
        m_selection.clear();
    QWidget::focusOutEvent(event);
}
