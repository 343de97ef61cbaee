/*
 * Keeps three tabs in one window, and refreshes a tab when it comes into view. addTab puts a tab's
 * label, its page and its refresh function at the same index in three places, so showSelectedTab
 * can use the index of the tab bar for the other two. It runs when the current tab changes and
 * each time the window is opened.
 */
#include "workflows/manager/PolicyManagerWindowController.h"

#include "actions/policy/ActionPolicyStore.h"
#include "config/Settings.h"
#include "ui/controls/SegmentedControl.h"
#include "ui/Theme.h"
#include "workflows/manager/AuditLogTabView.h"
#include "workflows/manager/PoliciesTabView.h"
#include "workflows/manager/WorkflowsTabView.h"
#include "workflows/WorkflowStore.h"

#include <QStackedWidget>
#include <QVBoxLayout>

using namespace Qt::StringLiterals;

PolicyManagerWindowController& PolicyManagerWindowController::shared()
{
    // Created on the first call and never deleted here, so that no widget is destroyed at exit
    // after QApplication has gone.
    static auto* const instance = new PolicyManagerWindowController(
        ActionPolicyStore::shared(), ActionAuditLog::shared(), WorkflowStore::shared(), Settings::shared());
    return *instance;
}

PolicyManagerWindowController::PolicyManagerWindowController(ActionPolicyStore& policies, ActionAuditLog& audit,
                                                             WorkflowStore& workflows, Settings& settings)
    : WindowController(u"policyManager"_s, {700, 550}), m_tabBar(new SegmentedControl({})), m_tabs(new QStackedWidget)
{
    setWindowTitle(qtTrId("policyManager.windowTitle"));
    setMinimumSize(550, 400);
    auto* column = new QVBoxLayout(this);
    column->setContentsMargins(QMargins(3, 3, 3, 3) * Theme::step);
    column->setSpacing(Theme::step * 3);
    column->addWidget(m_tabBar, 0, Qt::AlignHCenter);
    column->addWidget(m_tabs);

    addTab(qtTrId("policyManager.policies"), new PoliciesTabView(policies, settings), &PoliciesTabView::reloadData);
    addTab(qtTrId("policyManager.auditLog"), new AuditLogTabView(audit, policies),
           &AuditLogTabView::applyFiltersAndReload);
    addTab(qtTrId("policyManager.workflows"), new WorkflowsTabView(workflows, policies, settings),
           &WorkflowsTabView::reloadData);
    // Connected after the tabs are added, because a tab bar emits currentChanged for its first
    // tab, which would refresh it before the window is opened.
    connect(m_tabBar, &QTabBar::currentChanged, this, &PolicyManagerWindowController::showSelectedTab);
}

template <typename Tab>
void PolicyManagerWindowController::addTab(const QString& label, Tab* tab, void (Tab::*refresh)())
{
    m_tabBar->addTab(label);
    m_tabs->addWidget(tab);
    m_tabRefreshers.append(std::bind_front(refresh, tab));
}

void PolicyManagerWindowController::showWindow()
{
    WindowController::showWindow();
    // Opening the window doesn't change the current tab, so no signal would refresh it.
    showSelectedTab();
}

void PolicyManagerWindowController::showSelectedTab()
{
    m_tabs->setCurrentIndex(m_tabBar->currentIndex());
    m_tabRefreshers[m_tabBar->currentIndex()]();
}
