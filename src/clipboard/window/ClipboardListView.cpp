#include "clipboard/window/ClipboardListView.h"

#include "clipboard/ClipboardResults.h"

#include <QDrag>
#include <QMimeData>
#include <QMouseEvent>
#include <QScrollBar>

ClipboardListView::ClipboardListView(ClipboardResults& results, QWidget* parent) : QListView(parent), m_results(results)
{
    setModel(&results);
    setItemDelegate(new ClipboardHistoryRowView(results, this));
    setAccessibleName(qtTrId("clipboardHistory.sectionTitle"));
    setFrameShape(NoFrame);
    setFocusPolicy(Qt::TabFocus);
    setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    setVerticalScrollMode(ScrollPerPixel);
    setResizeMode(Adjust);
    setMouseTracking(true);
    viewport()->setAutoFillBackground(false);
    // Scrolling also moves the buttons that were painted under the pointer, so repaint everything.
    connect(verticalScrollBar(), &QScrollBar::valueChanged, viewport(), qOverload<>(&QWidget::update));
    connect(&results, &ClipboardResults::changed, this, [this] {
        setCurrentIndex(m_results.selectedIndex());
        scrollTo(currentIndex());
    });
}

bool ClipboardListView::viewportEvent(QEvent* event)
{
    if (event->type() == QEvent::MouseMove || event->type() == QEvent::Enter || event->type() == QEvent::Leave)
        viewport()->update(); // another row or button is under the pointer
    return QListView::viewportEvent(event);
}

void ClipboardListView::keyPressEvent(QKeyEvent* event)
{
    event->ignore();
}

std::optional<ClipboardListView::Spot> ClipboardListView::spotAt(const QPoint& position) const
{
    const QModelIndex index = indexAt(position);
    if (!index.isValid())
        return std::nullopt;
    const QRect row = visualRect(index);
    return Spot{m_results.item(index), ClipboardHistoryRowView::actionAt(position, row), position, row};
}

void ClipboardListView::mousePressEvent(QMouseEvent* event)
{
    m_pressedSpot = event->button() == Qt::LeftButton ? spotAt(event->pos()) : std::nullopt;
}

void ClipboardListView::mouseDoubleClickEvent(QMouseEvent*)
{
    // Ignore the second click. After pinning or deleting an entry, it would hit the entry that takes its place.
    m_pressedSpot.reset();
}

void ClipboardListView::mouseMoveEvent(QMouseEvent* event)
{
    constexpr int dragDistance = 5;
    if (m_pressedSpot && m_pressedSpot->action == Action::paste &&
        QLineF(m_pressedSpot->position, event->pos()).length() > dragDistance)
        drag(*std::exchange(m_pressedSpot, std::nullopt));
}

void ClipboardListView::mouseReleaseEvent(QMouseEvent* event)
{
    const std::optional<Spot> pressed = std::exchange(m_pressedSpot, std::nullopt);
    const std::optional<Spot> released = spotAt(event->pos());
    // Since the button was pressed, a ranking may have moved another entry under the pointer.
    if (pressed && released && pressed->item.id == released->item.id && pressed->action == released->action)
        Q_EMIT triggered(pressed->action, pressed->item);
}

void ClipboardListView::drag(const Spot& from)
{
    auto* text = new QMimeData;
    text->setText(from.item.content);
    auto* drag = new QDrag(this);
    drag->setMimeData(text);
    drag->setPixmap(window()->grab({viewport()->mapTo(window(), from.row.topLeft()), from.row.size()}));
    drag->setHotSpot(from.position - from.row.topLeft());
    drag->exec(Qt::CopyAction);
}
