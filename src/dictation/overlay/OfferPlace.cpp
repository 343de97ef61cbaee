#include "dictation/overlay/OfferPlace.h"

#include "platform/Workspace.h"
#include "ui/markdown/views/DocumentView.h"
#include "ui/Theme.h"

#include <algorithm>
#include <QAbstractButton>
#include <QAbstractItemView>
#include <QApplication>
#include <QDialog>
#include <QHash>
#include <QLabel>
#include <QRegion>
#include <QScrollArea>

namespace {

bool isReadableText(const QWidget* widget)
{
    return qobject_cast<const QLabel*>(widget) || qobject_cast<const DocumentView*>(widget);
}

/// Whether users may want to click this widget. Lists and pages are left out, because they have empty space after their
/// last entry.
bool isClickable(const QWidget* widget)
{
    return widget->isWindow() || qobject_cast<const QAbstractButton*>(widget) ||
           (widget->focusPolicy() != Qt::NoFocus && !isReadableText(widget) &&
            !qobject_cast<const QAbstractItemView*>(widget) && !qobject_cast<const QScrollArea*>(widget));
}

/// The area of the widget that has to stay visible. For a window, that's only its title bar.
QRegion areaOf(const QWidget& widget)
{
    if (!widget.isWindow())
        return widget.visibleRegion().translated(widget.mapToGlobal(QPoint()));
    QRect title = widget.frameGeometry();
    title.setBottom(widget.geometry().top() - 1);
    return title;
}

/// Whether the widget is part of a question. Includes text, because users read a request's details before approving it.
bool belongsToQuestion(const QWidget* widget)
{
    return qobject_cast<const QDialog*>(widget->window()) && (isReadableText(widget) || isClickable(widget));
}

/// What covers each of Quorin's windows, for example the letter that the user is writing in front of an open chat.
QHash<const QWidget*, QRegion> coveringWindows()
{
    QHash<const QWidget*, QRegion> windows;
    QRegion above;
    for (const Application& shown : Workspace::shared().shownApplications()) { // topmost first
        if (const QWidget* own = QWidget::find(shown.window))
            windows[own] = above;
        above += Workspace::shared().geometry(shown);
    }
    return windows;
}

template <typename Counts> QList<QRect> areasOf(const QWidget& card, Counts matches)
{
    const QHash<const QWidget*, QRegion> above = coveringWindows();
    QList<QRect> places;
    for (const QWidget* widget : QApplication::allWidgets()) {
        if (widget->isVisible() && widget->window() != &card && !widget->window()->isMinimized() && matches(widget))
            places << areaOf(*widget).subtracted(above.value(widget->window())).boundingRect();
    }
    return places;
}

/// The window that the user is working in. Empty if it's one of Quorin's, because those may be covered in part.
QRect workArea()
{
    const std::optional<Application> front = Workspace::shared().frontmostApplication();
    return front && !QWidget::find(front->window) ? Workspace::shared().geometry(*front) : QRect();
}

int coveredPixels(const QList<QRect>& places, const QRect& by)
{
    int pixels = 0;
    for (const QRect& place : places) {
        const QRect overlap = place & by;
        pixels += overlap.width() * overlap.height();
    }
    return pixels;
}

} // namespace

std::optional<QPoint> placeForOffer(const QWidget& card, const QRect& availableArea)
{
    constexpr int gap = Theme::step * 2;
    constexpr int stride = Theme::step * 6;
    const QList<QRect> questions = areasOf(card, belongsToQuestion);
    const QList<QRect> controls = areasOf(card, isClickable);
    const QList<QRect> texts = areasOf(card, isReadableText);
    const QRect work = workArea();
    const QPoint preferred(availableArea.center().x() - card.width() / 2, availableArea.top() + gap);
    const QPoint lowest(preferred.x(), availableArea.bottom() - gap - card.height());
    const auto cost = [&](QPoint place) {
        const QRect cardArea = QRect(place, card.size()).adjusted(-gap, -gap, gap, gap);
        const bool isAdjacent = !work.isEmpty() && !cardArea.intersects(work);
        const QPoint way = isAdjacent ? cardArea.center() - work.center() : place - lowest;
        const int distance = place == preferred ? 0 : way.manhattanLength();
        return std::tuple(coveredPixels(questions, cardArea), coveredPixels(controls, cardArea),
                          coveredPixels(texts, cardArea), !isAdjacent, distance);
    };
    QList<QPoint> places{preferred};
    for (int y = preferred.y(); y + card.height() + gap <= availableArea.bottom(); y += stride) {
        for (int x = availableArea.left() + gap; x + card.width() + gap <= availableArea.right(); x += stride)
            places << QPoint(x, y);
    }
    const QPoint best = std::ranges::min(places, {}, cost);
    return std::get<0>(cost(best)) > 0 ? std::nullopt : std::optional(best);
}
