/*
 * Paints the bars, grid lines and day numbers of a month, and shows a tooltip for the day under
 * the mouse. setDays() and setMeasure() only store their input and request a repaint. Nothing
 * about the layout is cached: scale() follows from the largest value, plotArea() from the width of
 * the scale's labels, and column() from the plot area. Painting and mouse handling both use
 * column(), so the highlighted bar is the one that the tooltip describes.
 */
#include "ai/usage/UsageChart.h"

#include "ai/usage/UsageText.h"
#include "ui/Theme.h"

#include <algorithm>
#include <cmath>
#include <QMouseEvent>
#include <QPainter>
#include <QToolTip>

namespace {
constexpr int maxGridLines = 4;

/// The next larger of 1, 2, 5, 10, 20, 50, …
double roundStep(double atLeast)
{
    // For 0.03, the power is 0.01 and the first sufficient factor is 5, which gives 0.05. The
    // argument must be above zero, because it has no logarithm otherwise.
    const double power = std::pow(10, std::floor(std::log10(atLeast)));
    for (const double factor : {1, 2, 5}) {
        // The tolerance keeps a tiny rounding error from choosing the next step: 2.001 still gives
        // 2.
        if (factor * power >= atLeast * 0.999)
            return factor * power;
    }
    // Reached if even 5 is too small, such as for 7, which gives 10.
    return 10 * power;
}
} // namespace

UsageChart::UsageChart(QWidget* parent) : QWidget(parent)
{
    // Without this, Qt reports mouse moves only while a button is pressed.
    setMouseTracking(true);
    setFont(Theme::font(Theme::Text::caption));
    setMinimumHeight(Theme::step * 30);
    setAccessibleName(qtTrId("usage.chart"));
}

void UsageChart::setDays(QDate first, const QList<UsageTotals>& days)
{
    m_firstDay = first;
    m_days = days;
    // Screen readers can't see the bars, so they get a line for each day that has requests.
    QStringList usedDays;
    for (int day = 0; day < days.size(); ++day) {
        if (days[day].requests > 0)
            usedDays.append(description(day));
    }
    setAccessibleDescription(usedDays.join(u'\n'));
    update();
}

void UsageChart::setMeasure(Measure measure)
{
    m_measure = measure;
    update();
}

QSize UsageChart::sizeHint() const
{
    return {Theme::step * 150, Theme::step * 45};
}

double UsageChart::value(const UsageTotals& day) const
{
    return m_measure == Measure::cost ? day.costUSD : double(day.requests);
}

QString UsageChart::label(double value) const
{
    return m_measure == Measure::cost ? UsageText::money(value) : UsageText::count(qint64(value));
}

QString UsageChart::description(int day) const
{
    return qtTrId("usage.day")
        .arg(QLocale().toString(m_firstDay.addDays(day), QLocale::LongFormat), UsageText::cost(m_days[day]),
             qtTrId("usage.requests", int(m_days[day].requests)));
}

UsageChart::Scale UsageChart::scale() const
{
    double largest = 0;
    for (const UsageTotals& day : m_days)
        largest = std::max(largest, value(day));
    // Zero would break the logarithm in roundStep() and the divisions by the top amount, so an
    // empty scale goes from 0 to 1.
    if (largest == 0) // only free models were used
        return {1, 1};
    // Requests are whole numbers: with at most 2 a day, 2 / 4 would give a step of 0.5, which this
    // raises to 1.
    const double minStep = m_measure == Measure::cost ? 1e-6 : 1;
    const double step = std::max(roundStep(largest / maxGridLines), minStep);
    // With 37 requests, 37 / 4 = 9.25 gives a step of 10, and the top becomes 40. Subtracting
    // 0.001 avoids an extra step when rounding puts the largest value just above a grid line. At
    // least one step remains, so the top is never zero.
    return {step, std::max(std::ceil(largest / step - 0.001), 1.0) * step};
}

/// The area of the bars: to the right of the amounts, above the day numbers.
QRect UsageChart::plotArea() const
{
    const Scale scale = this->scale();
    const int amounts =
        std::max(fontMetrics().horizontalAdvance(label(scale.top)), fontMetrics().horizontalAdvance(label(scale.step)));
    const int lineHeight = fontMetrics().height();
    // The top label is centered on its grid line, so half a line of text has to fit above the
    // plot.
    return rect().adjusted(amounts + Theme::step * 3, lineHeight / 2, 0, -lineHeight - Theme::step);
}

QRect UsageChart::column(int day) const
{
    // Both edges are calculated from the day, so columns touch and the leftover pixels are spread
    // out. With a width of 100 and 30 days, the first columns are 3, 3 and 4 pixels wide. There
    // must be at least one day, or this divides by zero.
    const QRect area = plotArea();
    const int left = area.width() * day / int(m_days.size());
    const int right = area.width() * (day + 1) / int(m_days.size());
    return {area.left() + left, area.top(), right - left, area.height()};
}

void UsageChart::paintEvent(QPaintEvent*)
{
    if (m_days.isEmpty())
        return;
    QPainter painter(this);
    painter.setRenderHint(QPainter::Antialiasing);
    drawLines(painter);
    drawBars(painter);
    drawDayNumbers(painter);
}

void UsageChart::drawLines(QPainter& painter) const
{
    const Scale scale = this->scale();
    const QRect area = plotArea();
    const int lineHeight = fontMetrics().height();
    painter.setPen(Theme::Color::secondaryText);
    // The extra half step makes sure that the top line is drawn even if the repeated addition ends
    // slightly above the top amount.
    for (double amount = 0; amount < scale.top + scale.step / 2; amount += scale.step) {
        const int y = area.bottom() - int(std::lround(area.height() * amount / scale.top));
        painter.fillRect(area.left(), y, area.width(), 1, QColor(Theme::Color::hairline));
        painter.drawText(QRect(0, y - lineHeight / 2, area.left() - Theme::step * 2, lineHeight),
                         Qt::AlignRight | Qt::AlignVCenter, label(amount));
    }
}

void UsageChart::drawBars(QPainter& painter) const
{
    const double top = scale().top;
    painter.save();
    painter.setClipRect(plotArea().adjusted(0, 0, 0, -1)); // hides the rounded lower corners
    painter.setPen(Qt::NoPen);
    for (int day = 0; day < m_days.size(); ++day) {
        const double amount = value(m_days[day]);
        if (amount <= 0)
            continue;
        const QRect columnArea = column(day);
        const int height =
            std::max(3, int(std::lround(columnArea.height() * amount / top))); // makes small amounts visible
        // In a column of 20 pixels, 3 stay free on each side, and the bar gets 14.
        const int gap = std::max(1, columnArea.width() * 3 / 20);
        const int radius = std::min(4, height);
        painter.setBrush(QColor(day == m_hoveredDay ? Theme::Color::accentText : Theme::Color::accent));
        painter.drawRoundedRect(columnArea.adjusted(gap, columnArea.height() - height, -gap, radius), radius, radius);
    }
    painter.restore();
}

void UsageChart::drawDayNumbers(QPainter& painter) const
{
    painter.setPen(Theme::Color::secondaryText);
    for (int day = 0; day < m_days.size(); ++day) {
        const int number = day + 1;
        if (number != 1 && number % 5 != 0)
            continue;
        const QRect columnArea = column(day);
        // The box is centered on the column but has its own width, so a narrow column doesn't cut
        // off the number.
        painter.drawText(
            QRect(columnArea.center().x() - 20, columnArea.bottom() + Theme::step, 40, fontMetrics().height()),
            Qt::AlignCenter, QString::number(number));
    }
}

void UsageChart::mouseMoveEvent(QMouseEvent* event)
{
    // The full height of the column counts, so days with a small bar or none can be hovered too.
    int hovered = -1;
    for (int day = 0; day < m_days.size(); ++day) {
        if (column(day).contains(event->pos()))
            hovered = day;
    }
    if (hovered == m_hoveredDay)
        return;
    m_hoveredDay = hovered;
    update();
    // Qt hides the tooltip by itself once the mouse leaves the rectangle passed here.
    if (hovered < 0)
        QToolTip::hideText();
    else
        QToolTip::showText(event->globalPosition().toPoint(), description(hovered), this, column(hovered));
}

void UsageChart::leaveEvent(QEvent*)
{
    // No more moves arrive once the mouse is outside, so the highlight has to be cleared here.
    m_hoveredDay = -1;
    update();
}
