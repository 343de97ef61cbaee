#pragma once

#include "ai/usage/UsageChart.h"

#include <QTimer>

class Label;
class QStackedWidget;
class QTableWidget;
class SegmentedControl;

/// What this month's requests cost: in all, on each day and by model. It follows new requests while it is shown.
class UsageDashboard : public QWidget
{
    Q_OBJECT

public:
    explicit UsageDashboard(UsageTrackingStore& store, QWidget* parent = nullptr);

protected:
    void showEvent(QShowEvent* event) override;

private:
    QLayout* header();
    QWidget* chartCard();
    QWidget* emptyPage();
    void refresh();
    void showModels(const QList<ModelUsage>& models);

    UsageTrackingStore& m_store;
    QTimer m_soon;
    bool m_hasChosenMeasure = false;

    Label* m_month;
    Label* m_cost;
    Label* m_requests;
    QStackedWidget* m_pages;
    SegmentedControl* m_measure;
    UsageChart* m_chart;
    QTableWidget* m_models;
};
