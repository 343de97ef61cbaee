/*
 * Declares the window that presents the store's figures for the current month, and keeps pointers
 * to the widgets whose contents change.
 */
#pragma once

#include "ai/usage/UsageChart.h"
#include "ui/controls/EnumSegments.h"
#include "ui/windows/WindowController.h"

class Label;
class QStackedWidget;
class QTableWidget;

/// What this month's requests cost: the total, by day, and by model. Updates itself while it's open.
class UsageDashboardWindowController : public WindowController
{
public:
    static UsageDashboardWindowController& shared();

    // Keeps a reference to the store, which must outlive the window.
    explicit UsageDashboardWindowController(UsageTrackingStore& store);

protected:
    void showEvent(QShowEvent* event) override;
    void updateTimes(bool isNewDay) override;

private:
    QWidget* monthPage();
    QWidget* chartCard();
    void refresh();
    void showModels(const QList<ModelUsage>& models);

    UsageTrackingStore& m_store;
    // Delays `refresh` a little after a change, so that several records saved in quick succession
    // cause one update.
    SingleShotTimer m_refreshTimer;

    Label* m_costLabel;
    Label* m_summaryLabel;
    QStackedWidget* m_pages;
    EnumSegments<UsageChart::Measure>* m_measureSwitch;
    UsageChart* m_chart;
    QTableWidget* m_modelTable;
};
