/*
 * Takes a proposed action through all its stages: finding its provider and target, checking the
 * policies, asking the user if necessary, carrying it out and recording the outcome. A proposal
 * stays in m_openProposals from its start until record() removes it, and the signal sent then
 * wakes whoever waits for open proposals. The program's end has two stages: m_ending stops reading
 * and questions to the user, and m_gracePeriodOver later stops changes too. Call endProposals()
 * before the program quits, since it triggers both in this order and records what is left.
 */
#include "actions/ActionCoordinator.h"

#include "actions/approval/ActionApprovalWindowController.h"
#include "actions/audit/ActionAuditLog.h"
#include "actions/OpenQuestion.h"
#include "actions/policy/ActionPolicyStore.h"
#include "base/Error.h"
#include "config/CloudAuditLogger.h"

#include <QDeadlineTimer>
#include <QLocale>

using namespace Qt::StringLiterals;

namespace {
constexpr qsizetype maxLatestChanges = 20; // more than anybody asks for while a model is thinking

void setPolicy(ActionAuditEntry& entry, const std::optional<ActionPolicy>& policy)
{
    if (policy) {
        entry.matchedPolicyId = policy->id;
        entry.matchedPolicyName = policy->name;
    }
}

/// Whether to ask the user even though a policy allows the action automatically.
bool needsApproval(const ActionRequest& request, const ActionTarget& target)
{
    // Doubts about the target always need the user. Doubts about the request matter only if the
    // action changes something: a doubtful search runs, but an email that may be a repetition
    // waits for approval.
    const bool onlyReads = request.actionType == ActionType::read || target.onlyReads;
    return !target.doubts.isEmpty() || (!request.doubts.isEmpty() && !onlyReads);
}

QString textOf(const TimeWindow& window)
{
    // A window may end at hour 24, which isn't a valid QTime, so it's shown as midnight. From 0 to
    // 24 there are no hours to name, and the text is empty unless the window is limited to
    // weekdays.
    const auto text = [](int hour) { return QLocale().toString(QTime(hour % 24, 0), QLocale::ShortFormat); };
    const bool isAllDay = window.startHour == 0 && window.endHour == 24;
    const QString hours =
        isAllDay ? QString() : qtTrId("action.hours").arg(text(window.startHour), text(window.endHour));
    if (!window.weekdaysOnly)
        return hours;
    return isAllDay ? qtTrId("action.weekdays") : hours + u", "_s + qtTrId("action.weekdays");
}

/// Returns nothing if the user hasn't allowed such actions at all, because the result already says so.
std::optional<QString> denialReason(const ActionRequest& request, const QStringList& recipients,
                                    const QList<ActionPolicy>& policies)
{
    const auto nearMiss = PolicyEngine::nearMiss(request, recipients, policies);
    if (!nearMiss)
        return {};
    const auto& [policy, obstacle] = *nearMiss;
    switch (obstacle) {
    case PolicyEngine::Obstacle::recipients:
        return qtTrId("action.refused.recipients").arg(policy.name);
    case PolicyEngine::Obstacle::content:
        return qtTrId("action.refused.content").arg(policy.name);
    case PolicyEngine::Obstacle::hours:
        // This relies on PolicyEngine naming the hours as the obstacle only for a policy that has
        // a time window.
        return qtTrId("action.refused.hours").arg(policy.name, textOf(*policy.scopeTimeWindow));
    }
    Q_UNREACHABLE();
}

void throwIfEnding(const std::stop_token& stop)
{
    if (stop.stop_requested())
        throw Error(qtTrId("action.programEnded"));
}

QString describe(const ActionAuditEntry& entry)
{
    const ActionRequest& request = entry.request;
    const QString action = displayName(request.provider) + u' ' + displayName(request.provider, request.actionType);
    return entry.subject().isEmpty() ? action : action + u": "_s + entry.subject();
}
} // namespace

ActionCoordinator& ActionCoordinator::shared()
{
    static auto* const instance = new ActionCoordinator;
    return *instance;
}

// Leaves the policy store and the audit log unset, so policies() and record() look up the shared
// ones when they need them.
ActionCoordinator::ActionCoordinator() : m_auditFile(CloudAuditLogger::shared()) {}

ActionCoordinator::ActionCoordinator(ActionPolicyStore& policies, ActionAuditLog& audit, CloudAuditLogger& auditFile)
    : m_policies(&policies), m_audit(&audit), m_auditFile(auditFile)
{
}

// Errors from the provider or the policies come back as a failed result instead of an exception.
// Whichever way the proposal ends, record() has closed it before the result is returned.
Task<ActionResult> ActionCoordinator::propose(ActionRequest proposed)
{
    using enum AuditDecision;
    const std::stop_token ending = m_ending.get_token();
    // Reading can be stopped immediately, because nobody is waiting for the result anymore.
    const std::stop_token stop = proposed.actionType == ActionType::read ? ending : m_gracePeriodOver.get_token();
    // Joins the list before the first co_await, so that other proposals and endProposals() can see
    // it. The pointer is copied, because a reference into the list could become invalid while this
    // coroutine is suspended.
    const Proposal proposal = m_openProposals.emplaceBack(new OpenProposal{{.request = std::move(proposed)}});
    // Refers to the request within the proposal, so the audit entry gets the resolved parameters
    // and the user's edits.
    ActionRequest& request = proposal->request;
    const auto applyParameters = [&request](ActionTarget target) {
        request.parameters.insert(target.parameters);
        return target;
    };

    try {
        throwIfEnding(ending);
        const std::shared_ptr<ActionProvider> provider = providers.value(request.provider);
        if (!provider)
            throw Error(qtTrId("action.switchedOff").arg(displayName(request.provider)));
        if (const std::optional<QString> problem = co_await provider->checkAvailability(stop))
            throw Error(*problem);
        ActionTarget target = applyParameters(co_await provider->resolve(request, stop));
        // mayBeRepeated() compares these recipients, so they must be set before it's called.
        proposal->recipients = target.recipients;
        if (mayBeRepeated(proposal))
            request.doubts << qtTrId("action.justDone");

        const QList<ActionPolicy> rules = co_await policies();
        const auto [policy, allowed] = PolicyEngine::evaluate(request, target.recipients, rules);
        // Doubts can only turn an automatic approval into a question. An action that is blocked
        // stays blocked.
        const bool needsUser = allowed == ApprovalMode::automatic && needsApproval(request, target);
        const ApprovalMode approval = needsUser ? ApprovalMode::confirm : allowed;
        setPolicy(*proposal, policy);
        if (approval == ApprovalMode::block) {
            // Without any policy for this provider, listeners learn that one is missing. A refusal
            // without a matching policy gets a reason if a policy nearly allowed the action, while
            // one by a blocking policy is identified by its ID.
            const bool hasRule = std::ranges::find(rules, request.provider, &ActionPolicy::provider) != rules.end();
            if (!hasRule)
                Q_EMIT policyMissing(request.provider);
            if (!policy)
                co_return refuse(proposal, defaultDenied, ActionStatus::blocked,
                                 denialReason(request, target.recipients, rules));
            co_return refuse(proposal, policyBlocked, ActionStatus::blocked);
        }
        // Comes after the refusals, so that nobody is asked for details of a blocked action, and
        // before the approval, so that the user sees the complete request.
        request.parameters.insert(co_await provider->askForMissingDetails(request, stop));

        if (approval == ApprovalMode::confirm) {
            // The window returns nothing both when the user declines and when time runs out. This
            // deadline tells the two apart.
            const QDeadlineTimer deadline(approvalTimeout, Qt::PreciseTimer);
            proposal->waitsForUser = true;
            const auto approved = co_await ActionApprovalWindowController::present({request, target}, *policy, provider,
                                                                                   approvalTimeout, ending);
            // Must come before waitsForUser is reset. While it's set, mustFinish() is false, so an
            // action that the user never approved isn't reported as a change that failed while the
            // program ended.
            throwIfEnding(ending);
            proposal->waitsForUser = false;
            if (!approved) {
                const auto reason =
                    deadline.hasExpired() ? std::optional(qtTrId("action.result.unanswered")) : std::nullopt;
                co_return refuse(proposal, userRejected, ActionStatus::rejected, reason);
            }
            // The user has seen this item in the window, so keep it. They may have typed new addresses, so check those
            // again.
            const bool mayHaveNewTarget = approved->request != request && !approved->target.item.has_value();
            // The comparison above needs the earlier request, so this can't move before it.
            request = approved->request;
            target = mayHaveNewTarget ? applyParameters(co_await provider->resolve(request, stop)) : approved->target;

            // The user's approval is enough if there's no policy. Editing the action must not get around a policy that
            // blocks it, though.
            const PolicyEngine::Decision newDecision =
                PolicyEngine::evaluate(request, target.recipients, co_await policies());
            if (newDecision.policy && newDecision.approval == ApprovalMode::block) {
                setPolicy(*proposal, newDecision.policy);
                co_return refuse(proposal, policyBlocked, ActionStatus::blocked);
            }
        }
        Q_EMIT actionStarted();

        ActionResult result = co_await provider->execute(request, target, stop);
        result.wasStarted = true;
        if (result.status == ActionStatus::executed)
            result.recipients = target.recipients;
        const AuditDecision decision = approval == ApprovalMode::confirm ? userApproved : autoApproved;
        // Recorded before the signal, so that listeners find the proposal closed and the change
        // among the latest ones.
        record(proposal, result.status == ActionStatus::executed ? decision : executionFailed, result.error);
        Q_EMIT actionExecuted(request, result);
        co_return result;
    } catch (const OpenQuestion& question) {
        // The provider needs an answer before it can go on. The audit log counts this as a
        // failure, but isQuestion lets the caller tell it from one.
        ActionResult result = refuse(proposal, executionFailed, ActionStatus::failed, question.message());
        result.isQuestion = true;
        result.listToRead = question.list();
        co_return result;
    } catch (const std::exception& error) {
        co_return refuse(proposal, executionFailed, ActionStatus::failed, QString::fromUtf8(error.what()));
    }
}

Task<bool> ActionCoordinator::forbids(ActionRequest request, QStringList people)
{
    co_return PolicyEngine::forbids(request, people, co_await policies());
}

// Looks for the same kind of change among the open proposals and among those completed since this
// request was created. If it was created at 10:00:00, an email sent at 10:00:05 counts, but one
// sent at 9:59:58 doesn't. One common recipient is enough, whatever its capitals. Without
// recipients, all parameters and lists must be equal.
bool ActionCoordinator::mayBeRepeated(const Proposal& proposal) const
{
    const ActionRequest& request = proposal->request;
    const auto isSame = [&](const Proposal& earlier) {
        const ActionRequest& other = earlier->request;
        if (earlier == proposal || other.provider != request.provider || other.actionType != request.actionType)
            return false;
        if (proposal->recipients.isEmpty())
            return other.parameters == request.parameters && other.lists == request.lists;
        return std::ranges::any_of(proposal->recipients, [&](const QString& address) {
            return earlier->recipients.contains(address, Qt::CaseInsensitive);
        });
    };
    const auto wasUnknown = [&](const Proposal& done) { return done->timestamp > request.createdAt && isSame(done); };
    return request.actionType != ActionType::read &&
           (std::ranges::any_of(m_openProposals, isSame) || std::ranges::any_of(m_latestChanges, wasUnknown));
}

Task<QList<ActionPolicy>> ActionCoordinator::policies()
{
    ActionPolicyStore& store = m_policies ? *m_policies : ActionPolicyStore::shared();
    co_await store.whenLoaded(5s, m_ending.get_token());
    // If the stored policies can't be read, one of them may block this action. Don't rely on newer ones alone.
    if (!store.isLoaded())
        throw Error(qtTrId("action.policiesUnreadable"));
    // This is a copy, so the stricter modes below don't reach the store.
    QList<ActionPolicy> policies = store.cachedPolicies();
    if (store.isIncomplete()) { // a policy that blocks this action may be damaged, so always ask
        for (ActionPolicy& policy : policies) {
            if (policy.approvalMode == ApprovalMode::automatic)
                policy.approvalMode = ApprovalMode::confirm;
        }
    }
    co_return policies;
}

ActionResult ActionCoordinator::refuse(const Proposal& proposal, AuditDecision decision, ActionStatus status,
                                       const std::optional<QString>& error)
{
    record(proposal, decision, error);
    return {.status = status, .policyId = proposal->matchedPolicyId, .error = error};
}

void ActionCoordinator::record(const Proposal& proposal, AuditDecision decision, const std::optional<QString>& error)
{
    // The first call wins. endProposals() may already have recorded a proposal whose coroutine
    // still finishes later, and this keeps it from being logged and announced twice.
    if (!m_openProposals.removeOne(proposal))
        return;
    proposal->timestamp = QDateTime::currentDateTimeUtc();
    proposal->decision = decision;
    proposal->errorMessage = error;
    // Keeps the newest 20 changes: with 20 stored, the new one makes 21 and the oldest is dropped.
    // With fewer, the minimum keeps last() from asking for more than there are.
    if (proposal->request.actionType != ActionType::read &&
        (decision == AuditDecision::autoApproved || decision == AuditDecision::userApproved))
        m_latestChanges = (m_latestChanges << proposal).last(std::min(m_latestChanges.size(), maxLatestChanges));
    if (m_ending.stop_requested() && decision == AuditDecision::executionFailed && mustFinish(*proposal))
        m_failedWhileEnding << describe(*proposal) + u'\n' + error.value_or(QString());
    (m_audit ? *m_audit : ActionAuditLog::shared()).log(*proposal);
    m_auditFile.append(proposal->auditFileBlock());
    Q_EMIT proposalEnded();
}

Task<> ActionCoordinator::whenProposalsEnded(bool (*matches)(const OpenProposal&),
                                             std::chrono::milliseconds limit) const
{
    const QDeadlineTimer deadline(limit);
    const auto isOpen = [matches](const Proposal& proposal) { return matches(*proposal); };
    // The signal comes for any proposal that ends, so the list is checked again each time. The
    // remaining time is rounded up: 0.4 ms becomes 1 ms, not 0.
    while (std::ranges::any_of(m_openProposals, isOpen) && !deadline.hasExpired())
        co_await happened(this, &ActionCoordinator::proposalEnded,
                          std::chrono::ceil<std::chrono::milliseconds>(deadline.remainingTimeAsDuration()));
}

Task<> ActionCoordinator::whenChangesEnded(std::chrono::milliseconds limit) const
{
    return whenProposalsEnded(mustFinish, limit);
}

// Changes get the grace period to finish, then two more seconds to react to being stopped.
// Whatever is still open after that is recorded as failed, so the wait has a limit even if a
// provider doesn't respond.
Task<> ActionCoordinator::endProposals(std::chrono::milliseconds gracePeriod)
{
    constexpr auto any = [](const OpenProposal&) { return true; };
    m_ending.request_stop();
    co_await whenProposalsEnded(any, gracePeriod);
    m_gracePeriodOver.request_stop();
    co_await whenProposalsEnded(any, 2s);
    // Goes through a copy, because record() removes proposals from the list.
    for (const Proposal& proposal : QList(m_openProposals))
        record(proposal, AuditDecision::executionFailed, qtTrId("action.programEnded"));
}

QStringList ActionCoordinator::unfinishedActions() const
{
    // An action is listed once: record() takes it out of the open proposals when it adds it to the
    // failed ones.
    QStringList lines = m_failedWhileEnding;
    for (const Proposal& proposal : m_openProposals) {
        if (mustFinish(*proposal))
            lines << describe(*proposal);
    }
    return lines;
}

bool ActionCoordinator::mustFinish(const OpenProposal& proposal)
{
    // A proposal that waits for the user hasn't changed anything yet, and reading never does, so
    // neither leaves anything half done.
    return !proposal.waitsForUser && proposal.request.actionType != ActionType::read;
}
