/*
 * Drives the policy manager window through its own widgets, as a user would, and checks what
 * reaches the table, the stores and the settings. The fixture builds the stores on one temporary
 * folder and one keychain, and shows the window before each test. Helpers look widgets up anew
 * among the visible ones, so a test must first open the tab or editor that it wants to use.
 * Results can arrive late, so `rows` waits until no spinner is shown and `save` waits for the
 * store's signal.
 */
#include "actions/audit/ActionAuditLog.h"
#include "actions/policy/ActionPolicyStore.h"
#include "actions/policy/PolicyEngine.h"
#include "actions/setup/AutomationSetup.h"
#include "base/ReferenceDate.h"
#include "config/Settings.h"
#include "support/Await.h"
#include "support/ScriptedSecretStore.h"
#include "ui/labels/Spinner.h"
#include "ui/labels/StatusLabel.h"
#include "ui/table/RecordTable.h"
#include "workflows/manager/PolicyManagerWindowController.h"
#include "workflows/manager/WorkflowsTabView.h"
#include "workflows/WorkflowStore.h"

#include <gmock/gmock.h>
#include <QAbstractButton>
#include <QAction>
#include <QApplication>
#include <QComboBox>
#include <QDialog>
#include <QKeyEvent>
#include <QLabel>
#include <QLineEdit>
#include <QPlainTextEdit>
#include <QSpinBox>
#include <QTabBar>
#include <QTemporaryDir>

using namespace Qt::StringLiterals;
using testing::ElementsAre;
using enum ActionProviderType;

namespace {
// `findChildren` also returns widgets on hidden tabs and in dialogs whose parent is this window.
// Both are dropped here, so a button in an open editor isn't mistaken for one in the window behind
// it.
template <typename Widget> QList<Widget*> shown(QWidget& window)
{
    QList<Widget*> found = window.findChildren<Widget*>();
    found.removeIf([&](Widget* widget) { return !widget->isVisible() || widget->window() != &window; });
    return found;
}

/// Finds a widget by its text or accessible name. Throws if there's none.
template <typename Widget = QAbstractButton> Widget& named(QWidget& window, const QString& name)
{
    for (Widget* widget : shown<Widget>(window)) {
        if (widget->property("text") == name || widget->accessibleName() == name)
            return *widget;
    }
    // Throwing lets a test assert that a widget is absent, as `LockedPoliciesAreReadOnly` does for
    // the Save button.
    throw std::runtime_error("not shown: " + name.toStdString());
}

// Follows the label's buddy to its input. The cast throws if that isn't a `Widget`, so callers
// must name the class for anything but a line edit.
template <typename Widget = QLineEdit> Widget& field(QWidget& window, const QString& label)
{
    return dynamic_cast<Widget&>(*named<QLabel>(window, label).buddy());
}

void press(QWidget& widget, Qt::Key key)
{
    QKeyEvent event(QEvent::KeyPress, key, {});
    QApplication::sendEvent(&widget, &event);
}

/// Waits until the window's status lines begin with these texts.
bool showsStatus(QWidget& window, const QStringList& beginnings)
{
    return waitUntil([&] {
        // `equal` compares the number of lines as well as their order, so an empty list means that
        // no status line may be visible.
        return std::ranges::equal(shown<StatusLabel>(window), beginnings, [](auto* status, const QString& text) {
            return status->template findChild<QLabel*>()->text().startsWith(text);
        });
    });
}

// The members are in order of dependency and are destroyed in reverse, so the window goes before
// the stores, the settings and the keychain behind them.
struct PolicyManagerTest : testing::Test
{
    ScriptedSecretStore secrets;
    KeychainManager keychain{secrets};
    QTemporaryDir folder;
    Settings settings{folder.filePath(u"settings.json"_s), keychain};
    ActionPolicyStore policies{folder.path(), keychain};
    ActionAuditLog audit{folder.path(), keychain};
    WorkflowStore workflows{folder.path(), keychain};
    PolicyManagerWindowController window{policies, audit, workflows, settings};

    void SetUp() override { window.showWindow(); }

    RecordTable& table() { return *shown<RecordTable>(window).at(0); }

    std::vector<std::string> rows(const QList<int>& columns)
    {
        // A visible spinner means that rows are still being loaded. This is an EXPECT because an
        // ASSERT can't be used in a function that returns a value.
        EXPECT_TRUE(waitUntil([this] { return shown<Spinner>(window).isEmpty(); }));
        std::vector<std::string> lines;
        for (int row = 0; row < table().model()->rowCount(); ++row) {
            QStringList cells;
            for (const int column : columns)
                cells << table().model()->index(row, column).data().toString();
            lines.push_back(cells.join(u'|').toStdString());
        }
        return lines;
    }

    void pressOnRow(int row, Qt::Key key)
    {
        table().selectRow(row);
        press(table(), key);
    }

    // Returns whichever dialog is modal at the moment, which can also be an alert in front of the
    // editor. One must be open when this is called.
    QDialog& editor() { return dynamic_cast<QDialog&>(*QApplication::activeModalWidget()); }

    // Returns the first cached policy once the store reports the change, so a test that uses the
    // result needs the saved policy to be in first place.
    ActionPolicy save()
    {
        named(editor(), u"Save"_s).click();
        EXPECT_TRUE(await(happened(&policies, &SealedTable::changed, patience)));
        return policies.cachedPolicies().at(0);
    }

    void showAuditLog() { shown<QTabBar>(window).at(0)->setCurrentIndex(1); }

    void log(int count)
    {
        for (int number = 1; number <= count; ++number)
            audit.log({.timestamp = ReferenceDate::date(number),
                       .request = {.provider = email, .parameters = {{u"to"_s, u"n%1"_s.arg(number)}}},
                       .matchedPolicyName = number % 2 ? u"Odd"_s : u"Even"_s});
    }
};
} // namespace

TEST_F(PolicyManagerTest, AddsTemplatePoliciesAtTheTop)
{
    // The actions are children of the window, so they can be triggered without opening a menu.
    // Each template goes above what is already there, which puts the Read Only rows over the Work
    // Email rows.
    for (QAction* item : window.findChildren<QAction*>()) {
        if (item->text() == u"Work Email" || item->text() == u"Read Only (Without Tools)")
            item->trigger();
    }
    EXPECT_THAT(rows({0, 1, 2, 3, 4}),
                ElementsAre("Read Only — MCP Server|MCP Server|Read|Any|Auto",
                            "Read Only — Calendar|Calendar|Read|Any|Auto",
                            "Read Only — Messages|Messages|Read|Any|Auto", "Read Only — Email|Email|Read|Any|Auto",
                            "Work Email — Send|Email|Send, Draft, Modify|example.com|Confirm",
                            "Work Email — Read|Email|Read|Any|Auto"));
}

TEST_F(PolicyManagerTest, ClearsTheSearchWhenReopened)
{
    policies.save({.name = u"Dates"_s, .provider = calendar});
    policies.save({.name = u"Inbox"_s});
    // This matches the provider's name, Calendar, as the policy itself is called Dates. With Inbox
    // filtered out, row 0 is Dates, and Space switches that one off.
    named<QLineEdit>(window, u"Search policies"_s).setText(u"calen"_s);
    pressOnRow(0, Qt::Key_Space);
    EXPECT_THAT(rows({0}), ElementsAre("Dates"));
    EXPECT_FALSE(policies.search(u"Dates"_s).at(0).isActive);
    window.showWindow();
    EXPECT_THAT(rows({0}), ElementsAre("Inbox", "Dates"));
}

TEST_F(PolicyManagerTest, PreservesManuallyResizedColumns)
{
    table().setColumnWidth(0, 120);
    // The table gets its new width only when the layout runs. Without waiting for that, the column
    // could be checked before anything had a chance to resize it.
    const int before = table().width();
    window.close();
    window.resize(window.width() + 100, window.height());
    window.showWindow();
    ASSERT_TRUE(waitUntil([&] { return table().width() > before; }));
    EXPECT_EQ(table().columnWidth(0), 120);
}

TEST_F(PolicyManagerTest, LockedPoliciesAreReadOnly)
{
    const ActionPolicy locked{.name = u"Rule"_s, .isEnterpriseLocked = true};
    policies.save(locked);
    pressOnRow(0, Qt::Key_Space);
    pressOnRow(0, Qt::Key_Return);
    EXPECT_TRUE(field(editor(), u"Name:"_s).isReadOnly());
    EXPECT_FALSE(named(editor(), u"Send"_s).isEnabled());
    EXPECT_ANY_THROW(named(editor(), u"Save"_s));
    named(editor(), u"Done"_s).click();
    // `findChild` also finds hidden dialogs, so this waits until the editor is really gone before
    // the stored policy is compared.
    EXPECT_TRUE(waitUntil([this] { return !window.findChild<QDialog*>(); }));
    EXPECT_EQ(policies.cachedPolicies(), QList{locked});
}

TEST_F(PolicyManagerTest, SavesAllPolicyFields)
{
    // A new policy takes its approval mode from this setting, so it must be set before the editor
    // is opened.
    settings.automationDefaultApproval.set(u"block"_s);
    named(window, u"Add a New Policy"_s).click();
    field(editor(), u"Name:"_s).setText(u"  "_s);
    named(editor(), u"Save"_s).click(); // doesn't close the editor
    field(editor(), u"Name:"_s).setText(u" Mine "_s);
    field<QComboBox>(editor(), u"Provider:"_s).setCurrentText(u"Calendar"_s);
    // Create is clicked before Read, yet `read` comes first in the saved list, so the order of the
    // clicks doesn't matter.
    named(editor(), u"Create"_s).click();
    named(editor(), u"Read"_s).click();
    // Commas separate the contacts. Each is trimmed and empty ones are dropped, so these four
    // parts leave two contacts.
    field(editor(), u"Contacts:"_s).setText(u" anna , ,ben,"_s);
    field(editor(), u"Domains:"_s).setText(u"a.org"_s);
    field(editor(), u"MCP Tools:"_s).setText(u"find"_s);
    // Blockers are separated by line breaks instead, so the comma stays in the first one. The
    // blank line is dropped, and `([` is kept although it isn't a valid regular expression.
    field<QPlainTextEdit>(editor(), u"Content blockers:"_s).setPlainText(u"pin, tan\n\n ([ "_s);
    shown<QSpinBox>(editor()).at(0)->findChild<QLineEdit*>()->setText(u"7"_s);
    const ActionPolicy saved = save();
    // The id and both dates aren't known in advance, so they're copied from the result. Fields
    // that aren't named here must have their defaults.
    EXPECT_EQ(saved, (ActionPolicy{.id = saved.id,
                                   .name = u"Mine"_s,
                                   .provider = calendar,
                                   .allowedActions = {ActionType::read, ActionType::send},
                                   .approvalMode = ApprovalMode::block,
                                   .scopeContacts = {u"anna"_s, u"ben"_s},
                                   .scopeDomains = {u"a.org"_s},
                                   .blockedContentPatterns = {u"pin, tan"_s, u"(["_s},
                                   .scopeMCPTools = {u"find"_s},
                                   .createdAt = saved.createdAt,
                                   .updatedAt = saved.updatedAt,
                                   .priority = 7}));
}

TEST_F(PolicyManagerTest, OnlyBlockingPoliciesOutrankNewOnes)
{
    AutomationSetup{.providers = {calendar}, .safetyLevel = SafetyLevel::moderate}.apply(policies, settings);
    using enum ApprovalMode;
    // The policies pile up over the three rounds. In the third, the new automatic policy is newer
    // than the blocking one from the second round, and the block still decides.
    for (const auto& [mode, decision] : {std::pair(automatic, automatic), {block, block}, {automatic, block}}) {
        settings.automationDefaultApproval.set(rawValue(mode));
        named(window, u"Add a New Policy"_s).click();
        field(editor(), u"Name:"_s).setText(u"Mine"_s);
        field<QComboBox>(editor(), u"Provider:"_s).setCurrentText(u"Calendar"_s);
        named(editor(), u"Create"_s).click();
        save();
        const ActionRequest request{.provider = calendar, .actionType = ActionType::send};
        EXPECT_EQ(PolicyEngine::evaluate(request, {}, policies.cachedPolicies()).approval, decision);
    }
}

TEST_F(PolicyManagerTest, TemplatesOverrideOlderPolicies)
{
    const auto approval = [this] {
        return PolicyEngine::evaluate({.provider = calendar}, {}, policies.cachedPolicies()).approval;
    };
    AutomationSetup{.providers = {calendar}, .safetyLevel = SafetyLevel::moderate}.apply(policies, settings);
    EXPECT_EQ(approval(), ApprovalMode::automatic);
    for (QAction* item : window.findChildren<QAction*>()) {
        if (item->text() == u"Conservative")
            item->trigger();
    }
    EXPECT_EQ(approval(), ApprovalMode::confirm);
}

TEST_F(PolicyManagerTest, CalendarPoliciesSayCreateNotSend)
{
    named(window, u"Add a New Policy"_s).click();
    field(editor(), u"Name:"_s).setText(u"Dates"_s);
    field<QComboBox>(editor(), u"Provider:"_s).setCurrentText(u"Calendar"_s);
    named(editor(), u"Create"_s).click();
    EXPECT_EQ(save().allowedActions, QList{ActionType::send});
    EXPECT_THAT(rows({2}), ElementsAre("Create"));
}

TEST_F(PolicyManagerTest, OffersOnlySupportedActions)
{
    policies.save({.name = u"Tools"_s, .allowedActions = {ActionType::read}});
    pressOnRow(0, Qt::Key_Return);
    // The policy allowed Read, which the new provider doesn't offer. The saved list must not
    // contain it, even though nothing here unchecks it.
    field<QComboBox>(editor(), u"Provider:"_s).setCurrentText(u"MCP Server"_s);
    EXPECT_FALSE(named(editor(), u"Read"_s).isEnabled());
    named(editor(), displayName(ActionType::mcpTool)).click();
    EXPECT_EQ(save().allowedActions, QList{ActionType::mcpTool});
}

TEST_F(PolicyManagerTest, EditingPreservesUnchangedFields)
{
    // These values would suffer if the editor wrote back what it parses from its fields: the
    // contact would be split at its comma, and the blocker would lose its spaces.
    ActionPolicy policy{.name = QString(500, u'n'),
                        .provider = mcp,
                        .allowedActions = {ActionType::mcpTool},
                        .scopeContacts = {u"Doe, Jane"_s},
                        .scopeTimeWindow = TimeWindow{0, 24, true},
                        .blockedContentPatterns = {u" pin "_s},
                        .isActive = false,
                        .priority = 0};
    policies.save(policy);
    pressOnRow(0, Qt::Key_Return);
    const ActionPolicy saved = save();
    policy.updatedAt = saved.updatedAt;
    EXPECT_EQ(policies.cachedPolicies(), QList{policy});
}

TEST_F(PolicyManagerTest, RequiresAtLeastOneAction)
{
    const auto isExplained = [] {
        return waitUntil([] {
            QWidget* const alert = QApplication::activeModalWidget();
            return alert && alert->accessibleName().startsWith(u"This Policy Has No Actions");
        });
    };
    policies.save({.name = u"Nothing"_s, .isActive = false});
    pressOnRow(0, Qt::Key_Space);
    ASSERT_TRUE(isExplained());
    named(editor(), u"OK"_s).click();
    ASSERT_TRUE(waitUntil([] { return !QApplication::activeModalWidget(); }));
    EXPECT_FALSE(policies.cachedPolicies().at(0).isActive);

    named(window, u"Add a New Policy"_s).click();
    field(editor(), u"Name:"_s).setText(u"Mine"_s);
    named(editor(), u"Save"_s).click();
    ASSERT_TRUE(isExplained());
    named(editor(), u"OK"_s).click();
    // Closing the alert makes the editor underneath the active modal widget again. Until then,
    // `editor()` could still return the alert, which has no Read button.
    ASSERT_TRUE(waitUntil([this] { return editor().windowTitle() == u"New Policy"; }));
    named(editor(), u"Read"_s).click();
    EXPECT_EQ(save().name, u"Mine"_s);
}

TEST_F(PolicyManagerTest, AcceptsPartialTimeLimits)
{
    // A dash leaves that end open: no start counts as 0 and no end as 24, so 09:00 with a dash
    // gives 9 to 24. With both ends open, there's a window only if it's limited to weekdays. A
    // window past midnight stays as entered.
    const std::tuple<QString, QString, bool, std::optional<TimeWindow>> cases[] = {
        {u"—"_s, u"—"_s, true, TimeWindow{0, 24, true}},
        {u"09:00"_s, u"—"_s, false, TimeWindow{9, 24, false}},
        {u"—"_s, u"17:00"_s, false, TimeWindow{0, 17, false}},
        {u"22:00"_s, u"06:00"_s, true, TimeWindow{22, 6, true}},
        {u"—"_s, u"—"_s, false, std::nullopt},
    };
    policies.save({.name = u"Hours"_s, .allowedActions = {ActionType::read}});
    // All cases edit the same policy, so each begins with the window left by the one before. The
    // last case therefore also shows that a window can be removed.
    for (const auto& [start, end, isWeekdaysOnly, expected] : cases) {
        pressOnRow(0, Qt::Key_Return);
        named<QComboBox>(editor(), u"Start hour"_s).setCurrentText(start);
        named<QComboBox>(editor(), u"End hour"_s).setCurrentText(end);
        named(editor(), u"Weekdays only"_s).setChecked(isWeekdaysOnly);
        EXPECT_EQ(save().scopeTimeWindow, expected) << qPrintable(start + end);
    }
}

TEST_F(PolicyManagerTest, RemembersTheAuditLogPage)
{
    // This fills exactly one page. One more entry makes a second page, onto which the oldest
    // entry, `n1`, moves.
    log(50);
    showAuditLog();
    EXPECT_EQ(rows({3}).size(), 50);
    EXPECT_FALSE(named(window, u"Next"_s).isEnabled());

    audit.log(
        {.request = {.provider = mcp, .parameters = {{u"mcpServerName"_s, u"git"_s}, {u"mcpToolName"_s, u"log"_s}}}});
    EXPECT_EQ(rows({1, 3, 4, 5}).at(0), "MCP Server|git/log|Default Denied|—");
    named(window, u"Next"_s).click();
    EXPECT_THAT(rows({3}), ElementsAre("n1"));

    window.close();
    audit.log({});
    // `isHidden` looks at the spinner's own state. `isVisible` would be false anyway while the
    // window is closed, so it would prove nothing.
    EXPECT_TRUE(window.findChild<Spinner*>()->isHidden()) << "shouldn't load anything while the window is closed";
    window.showWindow();
    // The window stays on its second page, which now holds 52 - 50 = 2 entries.
    EXPECT_THAT(rows({3}), ElementsAre("n2", "n1"));
    EXPECT_NO_THROW(named<QLabel>(window, u"Page 2 of 2"_s));
    EXPECT_NO_THROW(named<QLabel>(window, u"52 entries"_s));
}

TEST_F(PolicyManagerTest, PreservesFiltersForRenamedPolicies)
{
    ActionPolicy odd{.name = u"Odd"_s};
    log(12);
    showAuditLog();
    policies.save(odd);
    auto& search = named<QLineEdit>(window, u"Search entries"_s);
    auto& names = named<QComboBox>(window, u"Policy"_s);
    names.setCurrentText(u"Odd"_s);
    search.setText(u"N1"_s);
    EXPECT_EQ(rows({3}).size(), 6);
    press(search, Qt::Key_Return);
    // The id stays the same, so this renames the policy. Entries already logged keep the old name,
    // so the filter must go on using it while the list offers the new one.
    odd.name = u"Also odd"_s;
    policies.save(odd);
    // The search ignores case and fits n1, n10, n11 and n12. The policy filter leaves the two odd
    // ones.
    EXPECT_THAT(rows({3}), ElementsAre("n11", "n1"));
    EXPECT_EQ(names.currentText(), u"Odd"_s);
    EXPECT_EQ(names.itemText(1), odd.name);
    EXPECT_NO_THROW(named<QLabel>(window, u"2 matching"_s));

    search.clear();
    named<QComboBox>(window, u"Provider"_s).setCurrentText(u"Calendar"_s);
    EXPECT_THAT(rows({3}), testing::IsEmpty());
}

TEST_F(PolicyManagerTest, SavesWorkflowSettingsImmediately)
{
    settings.meetingPrepMinutesBefore.set(7);
    shown<QTabBar>(window).at(0)->setCurrentIndex(2);
    auto& minutes = named<QComboBox>(window, u"Minutes Before the Meeting"_s);
    EXPECT_EQ(minutes.currentText(), u"7"_s);
    press(minutes, Qt::Key_End);
    EXPECT_EQ(settings.meetingPrepMinutesBefore(), 30);
    named(window, u"Meeting Prep Briefings"_s).click();
    EXPECT_TRUE(settings.meetingPrepEnabled());

    ASSERT_TRUE(waitUntil([&] { return workflows.isLoaded(); }));
    EXPECT_THAT(rows({0, 1, 2}), ElementsAre("Email → Calendar Event|Email Read|2"));
    table().selectRow(0);
    press(table(), Qt::Key_Space);
    EXPECT_TRUE(workflows.activeWorkflows().isEmpty());
}

TEST_F(PolicyManagerTest, ExplainsWhyFeaturesAreUnavailable)
{
    qputenv("TESSDATA_PREFIX", folder.path().toUtf8()); // a folder without any language data
    // This folder doesn't exist yet, which brings up the message about the calendar until `mkpath`
    // creates it below.
    settings.calendarFolder.set(folder.filePath(u"calendars"_s));
    shown<QTabBar>(window).at(0)->setCurrentIndex(2);
    EXPECT_TRUE(showsStatus(window, {u"Automation is off"_s, u"Automation is off"_s}));

    settings.automationEnabled.set(true);
    named(window, u"Screen Context Awareness"_s).click();
    EXPECT_TRUE(showsStatus(
        window, {u"Quorin can't find a calendar"_s, u"To read text on the screen"_s, u"This needs both"_s}));

    QDir().mkpath(folder.filePath(u"calendars/Work"_s));
    settings.screenContextEnabled.set(false);
    settings.automationEmailEnabled.set(true);
    settings.automationCalendarEnabled.set(true);
    EXPECT_TRUE(showsStatus(window, {}));

    named(window, u"Smart Screenshot Renamer"_s).click();
    EXPECT_TRUE(showsStatus(window, {u"To read text on the screen"_s}));
    settings.screenshotRenamerEnabled.set(false);

    policies.save({.provider = calendar, .allowedActions = {ActionType::read}, .approvalMode = ApprovalMode::block});
    EXPECT_TRUE(showsStatus(window, {u"One of your policies blocks"_s}));

    // The second store reads the same folder, so the policy must be on disk first.
    policies.flush();
    ScriptedSecretStore keyring;
    // The copied secrets let this keyring open the same data once it's unlocked, while its lock
    // doesn't affect the first store.
    keyring.secrets = secrets.secrets;
    keyring.isLocked = true;
    KeychainManager lockedKeychain(keyring);
    ActionPolicyStore unread(folder.path(), lockedKeychain);
    WorkflowsTabView tab(workflows, unread, settings);
    tab.show();
    tab.reloadData();
    EXPECT_TRUE(showsStatus(tab, {u"Quorin can't read your policies"_s}));
    keyring.unlock();
    // Nothing calls `reloadData` here, so the tab has to notice by itself that the policies became
    // readable.
    EXPECT_TRUE(showsStatus(tab, {u"One of your policies blocks"_s}));
}
