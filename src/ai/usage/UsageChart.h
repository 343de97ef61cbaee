/*
 * Declares the chart widget, which keeps its own copy of the days and derives the scale and all
 * positions from it whenever it paints or the mouse moves.
 */
#pragma once

#include "ai/usage/UsageTrackingStore.h"

#include <QWidget>

/// A bar for each day of a month.
class UsageChart : public QWidget
{
    Q_OBJECT

public:
    // UsageDashboard converts the index of its segments to this type, so both need the same order.
    enum class Measure { cost, requests };

    explicit UsageChart(QWidget* parent = nullptr);

    // The entry at index i belongs to the day `first` + i, so days without requests need an entry
    // too.
    void setDays(QDate first, const QList<UsageTotals>& days);
    void setMeasure(Measure measure);

    QSize sizeHint() const override;

protected:
    void paintEvent(QPaintEvent* event) override;
    void mouseMoveEvent(QMouseEvent* event) override;
    void leaveEvent(QEvent* event) override;

private:
    struct Scale
    {
        double step; ///< the amount between two grid lines
        double top;  ///< the amount at the upper edge
    };

    Scale scale() const;
    double value(const UsageTotals& day) const;
    QString label(double value) const;
    QString description(int day) const;
    QRect plotArea() const;
    QRect column(int day) const;
    void drawLines(QPainter& painter) const;
    void drawBars(QPainter& painter) const;
    void drawDayNumbers(QPainter& painter) const;

    QDate m_firstDay;
    QList<UsageTotals> m_days;
    Measure m_measure = Measure::cost;
    // -1 while the mouse isn't over a column.
    int m_hoveredDay = -1;
};
