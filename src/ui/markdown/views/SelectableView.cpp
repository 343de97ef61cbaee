/*
 * Handles scrolling, focus and input for a piece of text that derived classes measure and paint.
 * Mouse positions are shifted by the scroll bar's value to get content coordinates, turned into
 * text positions, and passed to the TextSelection that several views can share. The selection
 * answers through showSelection(), which stores this view's part and repaints it. Painting shifts
 * the other way, so derived classes don't need to know about the scroll bar.
 */
#include "ui/markdown/views/SelectableView.h"

#include "platform/Desktop.h"
#include "ui/labels/PlainToolTip.h"
#include "ui/markdown/views/TextSelection.h"
#include "ui/style/Buttons.h"
#include "ui/style/Shapes.h"
#include "ui/Theme.h"

#include <QApplication>
#include <QContextMenuEvent>
#include <QMenu>
#include <QPainter>
#include <QScrollArea>
#include <QScrollBar>

namespace {

/// A document's tables can be a pixel wider than they should be.
constexpr int tolerance = 1;

/// Scrolls if the point is near or beyond an edge, and faster the farther out it is. Returns whether anything moved.
bool moveToward(QScrollBar* bar, int point, int length)
{
    constexpr int edge = Theme::step * 6;
    // With an edge of 20 and a length of 300, for example, point 5 gives -15, point 150 gives 0,
    // and point 295 gives 15. The bar limits the value to its range, so at its end nothing changes
    // and the result is false.
    const int distance = point < edge ? point - edge : qMax(0, point - (length - edge));
    const int before = bar->value();
    bar->setValue(before + distance);
    return bar->value() != before;
}

} // namespace

SelectableView::SelectableView(TextSelection& selection, QWidget* parent)
    : QWidget(parent), m_selection(selection), m_scrollBar(new QScrollBar(Qt::Horizontal, this))
{
    m_scrollBar->hide();
    connect(m_scrollBar, &QScrollBar::valueChanged, this, qOverload<>(&QWidget::update));
    QSizePolicy policy(QSizePolicy::Preferred, QSizePolicy::Preferred);
    policy.setHeightForWidth(true);
    setSizePolicy(policy);
    // Without this, move events would arrive only while a button is pressed, and links couldn't
    // change the cursor.
    setMouseTracking(true);
    setAttribute(Qt::WA_InputMethodEnabled); // otherwise, the accent of an accented letter would be lost
    setCursor(Qt::IBeamCursor);
    selection.add(this);
    // The observer is only told about changes, so the current state has to be applied once by
    // hand.
    accessibilityActiveChanged(QAccessible::isActive());
    QAccessible::installActivationObserver(this);
}

SelectableView::~SelectableView()
{
    // Qt keeps a plain pointer to the observer, and would call a destroyed view without this.
    QAccessible::removeActivationObserver(this);
}

void SelectableView::accessibilityActiveChanged(bool isActive)
{
    setFocusPolicy(isActive ? Qt::StrongFocus : Qt::ClickFocus);
}

int SelectableView::heightForWidth(int width) const
{
    const QSizeF size = contentSize(width);
    // Must agree with resizeEvent() on when the bar is shown, or it would cover the last line. At
    // a width of 300, content of 301 gets no bar, and content of 302 does.
    return qCeil(size.height()) + (size.width() > width + tolerance ? m_scrollBar->sizeHint().height() : 0);
}

void SelectableView::resizeEvent(QResizeEvent*)
{
    const int hiddenWidth = qCeil(contentSize(width()).width()) - width();
    const int height = m_scrollBar->sizeHint().height();
    m_scrollBar->setVisible(hiddenWidth > tolerance);
    // Also lowers the current value if the view has become wide enough to show more, so that it
    // can't stay scrolled past the end.
    m_scrollBar->setRange(0, qMax(0, hiddenWidth));
    m_scrollBar->setPageStep(width());
    m_scrollBar->setSingleStep(Theme::step * 5);
    m_scrollBar->setGeometry(0, this->height() - height, width(), height);
}

void SelectableView::paintEvent(QPaintEvent* event)
{
    QPainter painter(this);
    painter.translate(-m_scrollBar->value(), 0);
    // The painter is shifted, so the visible part has to be expressed in content coordinates too.
    // The focus ring is moved by the same amount to stay in place around the view.
    const QRectF visibleRect = event->rect().translated(m_scrollBar->value(), 0);
    painter.setClipRect(visibleRect);
    paintContent(painter, visibleRect);
    if (Buttons::showsFocus(*this))
        Shapes::focusRing(painter, rect().translated(m_scrollBar->value(), 0), Theme::controlRadius);
}

void SelectableView::wheelEvent(QWheelEvent* event)
{
    // Vertical scrolling belongs to the page around this view.
    if (m_scrollBar->isVisible() && qAbs(event->angleDelta().x()) > qAbs(event->angleDelta().y()))
        QCoreApplication::sendEvent(m_scrollBar, event);
    else
        event->ignore();
}

QPointF SelectableView::inContent(const QPointF& point) const
{
    return point + QPointF(m_scrollBar->value(), 0);
}

void SelectableView::showSelection(int from, int to)
{
    // The selection calls this for all of its views on each change, and most pointer movements
    // leave many of them as they were.
    if (from == m_selectedFrom && to == m_selectedTo)
        return;
    m_selectedFrom = from;
    m_selectedTo = to;
    update();
}

bool SelectableView::scrollToward(const QPoint& onScreen)
{
    // Moves this view's own bar and those of all scroll areas around it. The |= operator doesn't
    // short-circuit, so each bar gets its turn even if another has already moved.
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

void SelectableView::mousePressEvent(QMouseEvent* event)
{
    if (event->button() != Qt::LeftButton)
        return;
    if (event->modifiers() & Qt::ShiftModifier)
        m_selection.extendTo(this, positionAt(event->pos()));
    else
        m_selection.begin(this, positionAt(event->pos()));
}

void SelectableView::mouseMoveEvent(QMouseEvent* event)
{
    // Uses screen coordinates, because the pointer may be over another view by now, while this one
    // still receives the events of the drag.
    if (event->buttons() & Qt::LeftButton)
        return m_selection.extendTo(event->globalPosition().toPoint());
    const QString address = addressAt(inContent(event->pos()));
    setCursor(address.isEmpty() ? Qt::IBeamCursor : Qt::PointingHandCursor);
    setToolTip(plainToolTip(address)); // so that people see where a link leads before they click it
}

void SelectableView::mouseReleaseEvent(QMouseEvent* event)
{
    if (event->button() != Qt::LeftButton)
        return;
    m_selection.finish();
    const QString address = addressAt(inContent(event->pos()));
    // A link opens only on a plain click. Dragging across it, or double-clicking a word in it,
    // leaves a selection and doesn't open it.
    if (m_selection.isEmpty() && !address.isEmpty())
        Desktop::shared().openAddress(QUrl(address));
}

void SelectableView::mouseDoubleClickEvent(QMouseEvent* event)
{
    // The release that follows a double click calls finish(), so that isn't needed here.
    const auto [from, to] = wordAt(positionAt(event->pos()));
    m_selection.begin(this, from);
    m_selection.extendTo(this, to);
}

void SelectableView::contextMenuEvent(QContextMenuEvent* event)
{
    if (m_selection.isEmpty())
        return event->ignore();
    auto* menu = new QMenu(this);
    // popup() returns at once, so the menu has to delete itself when it closes.
    menu->setAttribute(Qt::WA_DeleteOnClose);
    menu->addAction(qtTrId("common.copy"), &m_selection, &TextSelection::copy);
    menu->popup(event->globalPos());
}

void SelectableView::keyPressEvent(QKeyEvent* event)
{
    if (event->matches(QKeySequence::Copy))
        m_selection.copy();
    else if (event->matches(QKeySequence::SelectAll))
        m_selection.selectAll();
    else
        event->ignore();
}

void SelectableView::inputMethodEvent(QInputMethodEvent* event)
{
    QCoreApplication::sendEvent(window(), event); // pass it on, like keys that this view doesn't use
}

void SelectableView::focusOutEvent(QFocusEvent* event)
{
    // The new widget already has the focus when this event arrives. Moving to another view of the
    // same selection keeps it, and so does opening a menu or switching windows; otherwise, there
    // would be nothing left to copy from the context menu.
    const auto* next = qobject_cast<SelectableView*>(QApplication::focusWidget());
    const bool staysInText = next && &next->m_selection == &m_selection;
    if (!staysInText && (event->reason() == Qt::MouseFocusReason || event->reason() == Qt::TabFocusReason))
        m_selection.clear();
    QWidget::focusOutEvent(event);
}
