#include "ai/usage/UsageDashboardWindowController.h"

#include "ai/usage/UsageDashboard.h"

UsageDashboardWindowController& UsageDashboardWindowController::shared()
{
    static auto* const instance = new UsageDashboardWindowController;
    return *instance;
}

UsageDashboardWindowController::UsageDashboardWindowController()
    : m_window(std::make_unique<UsageDashboard>(UsageTrackingStore::shared()))
{
}

void UsageDashboardWindowController::showWindow()
{
    m_window->show();
    m_window->raise();
    m_window->activateWindow();
}
