#pragma once

#include <memory>

class UsageDashboard;

/// The one window that shows what requests cost.
class UsageDashboardWindowController
{
public:
    static UsageDashboardWindowController& shared();

    /// Opens the window or brings it to the front.
    void showWindow();

private:
    UsageDashboardWindowController();

    const std::unique_ptr<UsageDashboard> m_window;
};
