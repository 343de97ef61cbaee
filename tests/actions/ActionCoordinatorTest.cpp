/*
 * Runs an action coordinator against policy and audit stores in a temporary folder, with a
 * scripted provider in place of a mail account. A typical test saves a policy, proposes the shared
 * request, answers the alert if one opens, and awaits the result. The expected outcome is then
 * looked up in the audit log by the request's id. That id is shared state: expectEnd() renews it,
 * so a test that awaits a proposal on its own must renew it before it calls expectEnd().
 */
#include "actions/ActionCoordinator.h"

#include "actions/ActionServices.h"
#include "actions/audit/ActionAuditLog.h"
#include "actions/policy/ActionPolicyStore.h"
#include "actions/ScriptedProvider.h"
#include "base/Files.h"
#include "base/text/UuidText.h"
#include "config/CloudAuditLogger.h"
#include "panel/Controls.h"
#include "support/Await.h"
#include "support/ScriptedSecretStore.h"
#include "support/ShownAlert.h"

#include <QLineEdit>
#include <QTemporaryDir>

using namespace Qt::StringLiterals;
using enum AuditDecision;

namespace {
// The order of the fields matters, as they are constructed from top to bottom: the keychain needs
// the secrets, the stores need the folder and the keychain, and the coordinator needs the stores.
struct ActionCoordinatorTest : testing::Test
{
    ScriptedSecretStore secrets;
    KeychainManager keychain{secrets};
    QTemporaryDir folder;
    ActionPolicyStore policies{folder.path(), keychain};
    ActionAuditLog audit{folder.path(), keychain};
    CloudAuditLogger auditFile{folder.path(), true};
    ActionCoordinator coordinator{policies, audit, auditFile};
    // Shared with the coordinator, so a test can change its behavior between proposals and still
    // read what was executed after the coordinator's map has been cleared.
    std::shared_ptr<ScriptedProvider> provider = std::make_shared<ScriptedProvider>();
    ActionRequest request{.provider = ActionProviderType::email,
                          .actionType = ActionType::send,
                          .parameters = {{u"to"_s, u"anna@example.com"_s}}};
    int signalCount = 0;

    ActionCoordinatorTest()
    {
        coordinator.providers.insert(ActionProviderType::email, provider);
        QObject::connect(&coordinator, &ActionCoordinator::actionExecuted, [this] { ++signalCount; });
    }

    // Names the policy after its mode, so that expectEnd() can tell by "auto", "confirm" or
    // "block" which one matched. Without domains it applies to any recipient.
    void rule(ApprovalMode mode, const QStringList& domains = {})
    {
        policies.save({.name = rawValue(mode),
                       .provider = ActionProviderType::email,
                       .allowedActions = {ActionType::send},
                       .approvalMode = mode,
                       .scopeDomains = domains});
    }

    /// Expects the proposal to end with this message to the user and one more entry in the audit log.
    void expectEnd(Task<ActionResult> proposal, const char* message, AuditDecision decision, const char* policy,
                   const char* error)
    {
        SCOPED_TRACE(message);
        EXPECT_EQ(await(std::move(proposal)).displayMessage().toStdString(), message);
        QList<ActionAuditEntry> entries = await(audit.loadAll());
        // Entries of earlier proposals stay in the same log, so only those with the current id
        // count. Exactly one must remain, which catches both a missing and a repeated entry.
        entries.removeIf([this](const ActionAuditEntry& entry) { return entry.request.id != request.id; });
        ASSERT_EQ(entries.size(), 1);
        EXPECT_EQ(entries.first().decision, decision);
        // An entry without a policy or an error compares as empty text, so callers pass "" for
        // none.
        EXPECT_EQ(entries.first().matchedPolicyName.value_or(QString()).toStdString(), policy);
        EXPECT_EQ(entries.first().errorMessage.value_or(QString()).toStdString(), error);
        // The next proposal needs its own id to be found in the log. It also needs a later
        // creation time, or the coordinator would take it for a request made before the last
        // execution and ask for approval.
        request.id = QUuid::createUuid();
        request.createdAt = QDateTime::currentDateTimeUtc();
    }

    // The proposal runs up to its first wait before this returns, so a test can look at the alert
    // without awaiting anything.
    Task<ActionResult> propose() { return coordinator.propose(request); }
    // Stands for a slow action: it ends when the gate gets another name or when the patience runs
    // out, and reports success in both cases. An object name serves as the signal because a plain
    // QObject already has it.
    static Task<ActionResult> afterOpening(QObject* gate, ActionRequest)
    {
        co_await happened(gate, &QObject::objectNameChanged, patience);
        co_return ActionResult::executed();
    }
    // Edits a parameter as the user would. An alert must be open, and its line edits carry the
    // parameter keys as object names.
    static void type(const QString& key, const QString& text)
    {
        shownAlert()->findChild<QLineEdit*>(key)->setText(text);
    }
};
} // namespace

TEST_F(ActionCoordinatorTest, ReportsActionsThatCannotRun)
{
    int missingPolicies = 0;
    QObject::connect(&coordinator, &ActionCoordinator::policyMissing, [&] { ++missingPolicies; });
    const QString notAllowed = await(propose()).displayMessage();
    EXPECT_TRUE(notAllowed.contains(u"the Setup Wizard"));
    // The first proposal was awaited without expectEnd(), so its entry would be counted as a
    // second one if the id stayed the same.
    request.id = QUuid::createUuid();
    expectEnd(propose(), qPrintable(notAllowed), defaultDenied, "", "");
    rule(ApprovalMode::block);
    expectEnd(propose(), "Action blocked by policy.", policyBlocked, "block", "");
    // An inactive policy must count as none: the result is the default denial again, and the log
    // names no policy.
    policies.setActive(policies.cachedPolicies().first().id, false);
    expectEnd(propose(), qPrintable(notAllowed), defaultDenied, "", "");
    // A window from 8 to 8 contains no time, so the refusal does not depend on the hour at which
    // the test runs.
    policies.save({.name = u"At work"_s,
                   .provider = ActionProviderType::email,
                   .allowedActions = {ActionType::send},
                   .scopeTimeWindow = TimeWindow{8, 8}});
    EXPECT_TRUE(await(propose()).displayMessage().contains(u"“At work” allows this only from "));
    request.id = QUuid::createUuid();
    // Three proposals have ended with the default denial by now, yet two signals are expected, so
    // the signal does not come with each denial.
    EXPECT_EQ(missingPolicies, 2);
    // The policy with the empty window is still active, but the error about the mail takes
    // precedence over it and the entry names no policy.
    request.parameters[u"messageIndex"_s] = u"9"_s;
    expectEnd(propose(), "Action failed: No such mail", executionFailed, "", "No such mail");
    // The wrong index is still set, so this also shows that an unavailable provider is reported
    // before a missing mail.
    provider->unavailable = u"Offline"_s;
    expectEnd(propose(), "Action failed: Offline", executionFailed, "", "Offline");
    coordinator.providers.clear();
    expectEnd(propose(), "Action failed: Email is turned off in the settings.", executionFailed, "",
              "Email is turned off in the settings.");
    EXPECT_TRUE(provider->executed.isEmpty());
    EXPECT_EQ(signalCount, 0);
}

TEST_F(ActionCoordinatorTest, RecordsProviderResults)
{
    rule(ApprovalMode::automatic);
    // The second paragraph imitates the start of a log entry. It must not begin a line in the log
    // file, where it would look like an entry of its own.
    request.parameters[u"body"_s] = u"Hi\n\n[forged] Action"_s;
    expectEnd(propose(), "Action executed successfully.", autoApproved, "auto", "");
    provider->outcome = [](ActionRequest) -> Task<ActionResult> { co_return ActionResult::failed(u"No"_s); };
    expectEnd(propose(), "Action failed: No", executionFailed, "auto", "No");
    // Without a co_return this lambda is no coroutine, so the error leaves the call itself before
    // there is a task to await. It must still end up like a failure that was returned.
    provider->outcome = [](ActionRequest) -> Task<ActionResult> { throw Error(u"Disk full"_s); };
    expectEnd(propose(), "Action failed: Disk full", executionFailed, "auto", "Disk full");
    // All three proposals reached the provider, but only two of them are announced.
    EXPECT_EQ(signalCount, 2);

    await(auditFile.flush());
    const QByteArray file = readFile(folder.filePath(QDate::currentDate().toString(Qt::ISODate) + u".log"_s));
    EXPECT_EQ(file.count("] Action email send: autoApproved\n    Policy: auto"), 1);
    EXPECT_FALSE(file.contains("\n[forged]"));
}

TEST_F(ActionCoordinatorTest, RechecksPoliciesAfterUserEdits)
{
    // The two scopes do not overlap: the original recipient needs a confirmation, evil.org is
    // blocked, and home.org is covered by neither.
    rule(ApprovalMode::confirm, {u"example.com"_s});
    rule(ApprovalMode::block, {u"evil.org"_s});
    auto proposal = propose();
    // Closing the alert without a choice counts as a rejection.
    shownAlert()->close();
    expectEnd(std::move(proposal), "Action rejected.", userRejected, "confirm", "");

    proposal = propose();
    // The first check saw example.com only. If the policies were not checked again after the edit,
    // an approval would get around the blocking one.
    type(u"to"_s, u"spy@evil.org"_s);
    press(u"Approve"_s);
    expectEnd(std::move(proposal), "Action blocked by policy.", policyBlocked, "block", "");
    EXPECT_TRUE(provider->executed.isEmpty());

    proposal = propose();
    // No policy covers the new domain, so the one that asked for the confirmation stays in charge
    // and the user's approval is enough.
    type(u"to"_s, u"carl@home.org"_s);
    press(u"Approve"_s);
    expectEnd(std::move(proposal), "Action executed successfully.", userApproved, "confirm", "");
    EXPECT_EQ(provider->executed.value(0).second, QStringList{u"carl@home.org"_s});
    // The log must contain the edited recipient, not the proposed one, so a search for the new
    // address finds this entry.
    EXPECT_EQ(await(audit.loadFiltered({u"carl@home.org"_s}, 1, 0)).totalCount, 1);
}

TEST_F(ActionCoordinatorTest, OverridesAutoApprovalForRiskyChanges)
{
    rule(ApprovalMode::automatic);
    policies.save({.provider = ActionProviderType::email,
                   .allowedActions = {ActionType::read},
                   .approvalMode = ApprovalMode::automatic});
    const QString doubt = u"This may be a mistake."_s;
    // A doubt can come with the request or from the provider when it looks up the target. Each
    // alone must open an alert that shows it, although the policy approves automatically.
    for (const bool isFromProvider : {false, true}) {
        request.doubts = isFromProvider ? QStringList() : QStringList{doubt};
        provider->newTarget.doubts = isFromProvider ? QStringList{doubt} : QStringList();
        auto proposal = propose();
        ASSERT_TRUE(shownAlert());
        EXPECT_TRUE(shows(*shownAlert(), doubt));
        press(u"Reject"_s);
        EXPECT_EQ(await(std::move(proposal)).status, ActionStatus::rejected);
    }
    provider->newTarget = {};
    request.doubts = {doubt};
    // Reading changes nothing, so the same doubt does not hold it up.
    request.actionType = ActionType::read;
    EXPECT_EQ(await(propose()).status, ActionStatus::executed);
}

TEST_F(ActionCoordinatorTest, RequiresApprovalIfTheSameActionIsOpen)
{
    rule(ApprovalMode::automatic);
    // The doubt keeps the first proposal waiting in its alert while the others are made.
    request.doubts = {u"This may be a mistake."_s};
    auto first = propose();
    request = {.provider = request.provider, .actionType = request.actionType, .parameters = request.parameters};
    // Another body does not make it another email: the recipient is the same, so the user has to
    // decide.
    request.parameters[u"body"_s] = u"The same in other words"_s;
    auto repeated = propose();
    EXPECT_FALSE(repeated.isReady());
    request = {.provider = request.provider, .actionType = request.actionType};
    EXPECT_EQ(await(propose()).status, ActionStatus::executed) << "this is another email";
    // Two alerts are open, one for each waiting proposal. Their order does not matter because both
    // get the same answer.
    press(u"Reject"_s);
    press(u"Reject"_s);
    EXPECT_EQ(await(std::move(first)).status, ActionStatus::rejected);
    EXPECT_EQ(await(std::move(repeated)).status, ActionStatus::rejected);
}

TEST_F(ActionCoordinatorTest, RequiresApprovalIfTheSameWasDoneSinceTheUserAsked)
{
    rule(ApprovalMode::automatic);
    const ActionRequest original = request;
    EXPECT_EQ(await(propose()).status, ActionStatus::executed);
    // The model was slow, so the user asked again in another chat.
    request = {.provider = original.provider,
               .actionType = original.actionType,
               .parameters = original.parameters,
               .createdAt = original.createdAt.addSecs(-1)};
    auto repeated = propose();
    EXPECT_FALSE(repeated.isReady());
    press(u"Reject"_s);
    EXPECT_EQ(await(std::move(repeated)).status, ActionStatus::rejected);
    // The creation time is now the present and lies after the execution, so this counts as a
    // deliberate repetition.
    request = {.provider = original.provider, .actionType = original.actionType, .parameters = original.parameters};
    EXPECT_EQ(await(propose()).status, ActionStatus::executed) << "the user knows about the first one";
}

TEST_F(ActionCoordinatorTest, RequiresApprovalIfAPolicyIsDamaged)
{
    rule(ApprovalMode::automatic);
    rule(ApprovalMode::block, {u"example.com"_s});
    // A single byte cannot be decrypted. The row has to be that of the blocking policy, because
    // the automatic one is expected to match below.
    SqliteDatabase(folder.filePath(u"action_policies.db"_s))
        .execute(u"UPDATE action_policies SET encrypted_data = x'00' WHERE id = ?"_s,
                 {uuidText(policies.records().first().id)});
    ActionPolicyStore damaged(folder.path(), keychain);
    ActionCoordinator careful(damaged, audit, auditFile);
    careful.providers = coordinator.providers;

    // The unreadable policy might have forbidden this, so the automatic one must not decide alone.
    // Once the damaged record is discarded, it may again.
    auto proposal = careful.propose(request);
    ASSERT_TRUE(shownAlert());
    shownAlert()->close();
    expectEnd(std::move(proposal), "Action rejected.", userRejected, "auto", "");
    damaged.discardMissing();
    expectEnd(careful.propose(request), "Action executed successfully.", autoApproved, "auto", "");
}

TEST_F(ActionCoordinatorTest, ActsOnTheApprovedItem)
{
    rule(ApprovalMode::confirm);
    request.actionType = ActionType::reply;
    request.parameters = {{u"messageIndex"_s, u"1"_s}};
    auto proposal = propose();
    // Index 1 now means another mail than the one shown in the alert. The reply must still go to
    // Anna, whom the user approved.
    provider->listed.prepend(u"new@example.com"_s);
    press(u"Approve"_s);
    await(std::move(proposal));
    EXPECT_EQ(provider->executed.value(0).second, QStringList{u"anna@example.com"_s});

    proposal = propose();
    // There is no ninth mail, so approval is impossible until the index is valid again. After the
    // insertion above, Anna is at 2 and Bob at 3.
    type(u"messageIndex"_s, u"9"_s);
    EXPECT_FALSE(shownButton(u"Approve"_s)->isEnabled());
    type(u"messageIndex"_s, u"3"_s);
    press(u"Approve"_s);
    await(std::move(proposal));
    EXPECT_EQ(provider->executed.value(1).second, QStringList{u"bob@example.com"_s});
}

TEST_F(ActionCoordinatorTest, LogsUnfinishedActionsOnceOnExit)
{
    rule(ApprovalMode::automatic);
    QObject gate;
    provider->outcome = std::bind_front(afterOpening, &gate);
    QStringList savedActions; // stored in case Quorin crashes
    // The list must already contain the action when the signal arrives, or a crash during the
    // action would leave no trace of it. The gate as context ends the connection before the local
    // list is used after its lifetime.
    QObject::connect(&coordinator, &ActionCoordinator::actionStarted, &gate,
                     [&] { savedActions = coordinator.unfinishedActions(); });
    auto hanging = propose();
    EXPECT_EQ(savedActions, QStringList{u"Email Send: anna@example.com"_s});
    rule(ApprovalMode::confirm);
    auto asking = propose();
    // The second proposal still waits for the user. It has not started, so it is not listed.
    EXPECT_EQ(coordinator.unfinishedActions(), QStringList{u"Email Send: anna@example.com"_s});
    // The gate is closed, so this returns only because the wait is limited.
    await(coordinator.whenChangesEnded(10ms));

    await(coordinator.endProposals(10ms));
    EXPECT_EQ(await(audit.loadAll()).size(), 2);
    EXPECT_EQ(coordinator.unfinishedActions().size(), 1);
    EXPECT_EQ(await(std::move(asking)).displayMessage(),
              u"Action failed: Quorin quit before the action was finished."_s);
    // The action ends after it was logged as unfinished. Its late success must not add a third
    // entry.
    gate.setObjectName(u"open"_s);
    await(std::move(hanging));
    EXPECT_EQ(await(audit.loadAll()).size(), 2);
}

TEST_F(ActionCoordinatorTest, FinishesRunningActionsBeforeExit)
{
    rule(ApprovalMode::automatic);
    QObject gate;
    provider->outcome = std::bind_front(afterOpening, &gate);
    auto sending = propose();
    // Unlike in the test above, the limit is long enough for the running action to end normally.
    auto ending = coordinator.endProposals(patience);
    // For example, the next step of a workflow must not begin anymore.
    EXPECT_EQ(await(propose()).status, ActionStatus::failed);
    // One is still running and the other was just refused. Only the refused one is left after the
    // gate opens.
    EXPECT_EQ(coordinator.unfinishedActions().size(), 2);
    gate.setObjectName(u"open"_s);
    await(std::move(ending));
    EXPECT_EQ(await(std::move(sending)).status, ActionStatus::executed);
    EXPECT_EQ(coordinator.unfinishedActions().size(), 1);
}

TEST_F(ActionCoordinatorTest, BlocksActionsWhilePoliciesAreLocked)
{
    rule(ApprovalMode::block);
    secrets.isLocked = true;
    // A new manager has to ask the locked store for the key, whereas the fixture's keychain has
    // already been used for saving.
    KeychainManager lockedKeychain(secrets);
    ActionPolicyStore locked(folder.path(), lockedKeychain);
    // The stored policy that blocks this cannot be read yet, so a permissive one saved in the
    // meantime must not let the action run.
    locked.save({.allowedActions = {ActionType::send}, .approvalMode = ApprovalMode::automatic});
    ActionCoordinator other(locked, audit, auditFile);
    other.providers = coordinator.providers;

    EXPECT_TRUE(await(other.propose(request)).displayMessage().contains(u"keyring"));
    EXPECT_TRUE(provider->executed.isEmpty());
    EXPECT_EQ(await(audit.loadAll()).size(), 1);
}

TEST_F(ActionCoordinatorTest, TogglesProvidersIndependently)
{
    Settings settings(folder.filePath(u"settings.json"_s), keychain);
    registerActionProviders(coordinator, settings);
    const auto calendar = [this] { return coordinator.providers.value(ActionProviderType::calendar); };
    settings.automationCalendarEnabled.set(true);
    // The calendar's own switch has no effect until automation as a whole is on.
    EXPECT_FALSE(calendar());
    settings.automationEnabled.set(true);
    const std::shared_ptr<ActionProvider> first = calendar();
    EXPECT_TRUE(first);
    // Neither an unrelated setting nor setting the same value again may replace the provider, so
    // the pointer must stay equal.
    settings.screenContextEnabled.set(true);
    settings.automationCalendarEnabled.set(true);
    EXPECT_EQ(calendar(), first);
    settings.automationEnabled.set(false);
    EXPECT_FALSE(calendar());
}
