#pragma once

#include "ui/windows/WindowController.h"

class ActionAuditLog;
class ActionPolicyStore;
class QStackedWidget;
class SegmentedControl;
class Settings;
class WorkflowStore;

/// The window in which users control what automation may do, and see what it has done.
class PolicyManagerWindowController : public WindowController
{
public:
    static PolicyManagerWindowController& shared();

    PolicyManagerWindowController(ActionPolicyStore& policies, ActionAuditLog& audit, WorkflowStore& workflows,
                                  Settings& settings);

    /// Opens the window, and updates the current tab.
    void showWindow();

private:
    template <typename Tab> void addTab(const QString& label, Tab* tab, void (Tab::*refresh)());
    void showSelectedTab();

    SegmentedControl* const m_tabBar;
    QStackedWidget* const m_tabs;
    QList<std::function<void()>> m_tabRefreshers; ///< in the order of the tabs
};
