/*
 * Builds a scrolling page with a box for each automation feature, and finds out what keeps a
 * feature from working. Each box gets a check, a coroutine that returns an obstacle as text for
 * the user, or an empty string if it finds none. reloadData shows the workflows again and starts
 * all checks. It runs when the tab is selected and, while the tab is visible, after changes to the
 * automation settings or the policies. The workflow table also follows its own store.
 */
#include "workflows/manager/WorkflowsTabView.h"

#include "actions/policy/ActionPolicyStore.h"
#include "actions/policy/PolicyEngine.h"
#include "config/Settings.h"
#include "platform/Calendar.h"
#include "platform/TextRecognizer.h"
#include "screen/ScreenContextSettingsView.h"
#include "ui/labels/Label.h"
#include "ui/labels/StoreNotice.h"
#include "ui/settings/SettingsCard.h"
#include "ui/settings/SettingsRow.h"
#include "ui/settings/SettingSwitch.h"
#include "workflows/manager/Columns.h"
#include "workflows/manager/FeatureBox.h"
#include "workflows/scheduler/AutomationTrigger.h"
#include "workflows/WorkflowStore.h"

#include <QComboBox>
#include <QHeaderView>
#include <QVBoxLayout>

namespace {
QWidget* description(const QString& text)
{
    return new Label(text, Theme::Text::body, Label::Tone::secondary);
}

QWidget* card(const QList<QWidget*>& rows)
{
    auto* card = new SettingsCard;
    for (QWidget* row : rows)
        card->addRow(row);
    return card;
}

QWidget* minutesPopup(Setting<int>& setting)
{
    auto* popup = new QComboBox;
    // Builds the list anew each time, so that a setting that isn't one of the usual choices is
    // offered too, at its sorted place: 12 gives 5, 10, 12, 15, 20, 30. After a change to 20, the
    // 12 is gone again.
    const auto showSetting = [popup, &setting] {
        QList<int> choices{5, 10, 15, 20, 30};
        if (!choices.contains(setting()))
            choices.insert(std::ranges::lower_bound(choices, setting()), setting());
        popup->clear();
        for (const int minutes : choices)
            popup->addItem(QString::number(minutes), minutes);
        popup->setCurrentIndex(popup->findData(setting()));
    };
    showSetting();
    setting.whenChanged(popup, showSetting);
    // The activated signal comes only from the user's choice. currentIndexChanged would also be
    // emitted by clear and setCurrentIndex in showSetting, and would write to the setting while
    // the list is being rebuilt.
    QObject::connect(popup, &QComboBox::activated, popup,
                     [popup, &setting] { setting.set(popup->currentData().toInt()); });
    return popup;
}

// The first obstacle ends the check, so the calendar is opened only if automation is on and the
// policies don't forbid the briefings.
Task<QString> obstacleToBriefings(const Settings* settings, const ActionPolicyStore* policies)
{
    if (!settings->automationEnabled())
        co_return qtTrId("policyManager.obstacle.automationOff");
    // Policies that just haven't loaded yet aren't an obstacle. The check goes on with the cached
    // ones, and runs again when the store signals a change while the tab is visible.
    if (!policies->isLoaded() && policies->state() != StoreState::fine)
        co_return qtTrId("policyManager.obstacle.policiesUnreadable");
    if (PolicyEngine::forbids(AutomationTrigger::calendarPrep().actionTemplate, {}, policies->cachedPolicies()))
        co_return qtTrId("policyManager.obstacle.calendarBlocked");
    // The coroutine owns the calendar, which therefore lives until hasCalendars has finished.
    const std::unique_ptr<Calendar> calendar = Calendar::inFolder(settings->calendarFolder());
    if (const std::optional<QString> problem = calendar->problem())
        co_return *problem;
    co_return co_await calendar->hasCalendars() ? QString() : qtTrId("calendar.none");
}

/// Skips the check if the feature is turned off, because it loads the text recognition library, which then stays in
/// memory.
Task<QString> obstacleToReading(const Setting<bool>* isOn)
{
    if ((*isOn)() && !co_await TextRecognizer::shared().isAvailable())
        co_return qtTrId("policyManager.obstacle.noRecognizer");
    co_return QString();
}

Task<QString> obstacleToWorkflows(const Settings* settings)
{
    if (!settings->automationEnabled())
        co_return qtTrId("policyManager.obstacle.automationOff");
    // Workflows need both services, so it's an obstacle if either of them is off.
    if (!settings->automationEmailEnabled() || !settings->automationCalendarEnabled())
        co_return qtTrId("policyManager.obstacle.servicesOff");
    co_return QString();
}
} // namespace

WorkflowsTabView::WorkflowsTabView(WorkflowStore& workflows, ActionPolicyStore& policies, Settings& settings)
    : m_workflows(workflows), m_table(newWorkflowTable(m_displayedWorkflows))
{
    // The boxes appear on the page in this order. bind_front stores copies of its arguments, so
    // the checks take pointers, and each run reads the current settings and policies. Both must
    // outlive the boxes.
    FeatureBox* const boxes[] = {
        new FeatureBox(qtTrId("policyManager.meetingPrep"), std::bind_front(obstacleToBriefings, &settings, &policies),
                       {description(qtTrId("policyManager.meetingPrepDescription")),
                        card({new SettingsRow(Symbol::calendar, qtTrId("policyManager.meetingPrepBriefings"),
                                              new SettingSwitch(settings.meetingPrepEnabled)),
                              new SettingsRow(Symbol::clock, qtTrId("policyManager.minutesBefore"),
                                              minutesPopup(settings.meetingPrepMinutesBefore))})}),
        new FeatureBox(qtTrId("policyManager.screenshotRenamer"),
                       std::bind_front(obstacleToReading, &settings.screenshotRenamerEnabled),
                       {description(qtTrId("policyManager.screenshotRenamerDescription") + u' ' +
                                    qtTrId("policyManager.screenshotTextIsSent")),
                        card({new SettingsRow(Symbol::image, qtTrId("policyManager.smartScreenshotRenamer"),
                                              new SettingSwitch(settings.screenshotRenamerEnabled))})}),
        new FeatureBox(qtTrId("policyManager.screenContext"),
                       std::bind_front(obstacleToReading, &settings.screenContextEnabled),
                       {new ScreenContextSettingsView(settings)}),
        new FeatureBox(
            qtTrId("policyManager.workflowTemplates"), std::bind_front(obstacleToWorkflows, &settings),
            {description(qtTrId("policyManager.workflowsDescription")), new StoreNotice(workflows), m_table}),
    };
    auto* page = new QWidget;
    auto* column = new QVBoxLayout(page);
    column->setContentsMargins(QMargins(2, 1, 2, 2) * Theme::step);
    column->setSpacing(Theme::step * 6);
    for (FeatureBox* box : boxes)
        column->addWidget(box);
    column->addStretch();
    setWidget(page);

    m_table->setAccessibleName(qtTrId("policyManager.workflows"));
    connect(m_table, &RecordTable::toggled, this,
            [this](int row, bool isActive) { m_workflows.setActive(m_displayedWorkflows.at(row).id, isActive); });
    connect(&workflows, &SealedTable::changed, this, &WorkflowsTabView::showWorkflows);
    // A hidden tab can skip this, because PolicyManagerWindowController calls reloadData when the
    // tab is selected. This avoids checks whose results nobody sees.
    const auto reloadIfVisible = [this] {
        if (isVisible())
            reloadData();
    };
    connect(&settings, &Settings::automationSettingsChanged, this, reloadIfVisible);
    connect(&policies, &SealedTable::changed, this, reloadIfVisible);
    connect(&policies, &SealedTable::stateChanged, this, reloadIfVisible);
}

void WorkflowsTabView::reloadData()
{
    showWorkflows();
    // The boxes aren't direct children of this view, but findChildren also searches the deeper
    // levels. Each check is started without waiting for the one before, so a slow one doesn't hold
    // up the rest.
    for (FeatureBox* box : findChildren<FeatureBox*>())
        start(box->refresh(), "finding out why a feature doesn't work");
}

void WorkflowsTabView::showWorkflows()
{
    // The list must be replaced before showRows, which gets only the number of rows.
    m_displayedWorkflows = m_workflows.cachedWorkflows();
    m_table->showRows(m_displayedWorkflows.size(), {});
    // The table has the height of all its rows, because the whole tab scrolls.
    const int rows = std::max(1, int(m_displayedWorkflows.size()));
    // The height is that of the header, the frame at the top and bottom, and the rows. Three
    // workflows take three times the default row height, and an empty list still gets the height
    // of one row. This is only right as long as all rows have the default height.
    m_table->setFixedHeight(m_table->horizontalHeader()->sizeHint().height() + 2 * m_table->frameWidth() +
                            rows * m_table->verticalHeader()->defaultSectionSize());
}
