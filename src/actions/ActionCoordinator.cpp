#include "actions/ActionCoordinator.h"

#include "actions/approval/ActionApprovalWindowController.h"
#include "actions/audit/ActionAuditLog.h"
#include "actions/OpenQuestion.h"
#include "actions/policy/ActionPolicyStore.h"
#include "base/Error.h"
#include "config/CloudAuditLogger.h"

#include <QDeadlineTimer>

namespace {
void note(ActionAuditEntry& entry, const std::optional<ActionPolicy>& policy)
{
    if (policy) {
        entry.matchedPolicyId = policy->id;
        entry.matchedPolicyName = policy->name;
    }
}

/// Whether the user is asked although a policy would do it at once.
bool needsApproval(const ActionRequest& request, const ActionTarget& target)
{
    const bool onlyReads = request.actionType == ActionType::read || target.onlyReads;
    const bool isDoubtful = request.followsOutsideText || request.isRepeated || request.isOneOfSeveral;
    return target.mayDestroy || (isDoubtful && !onlyReads);
}

void throwIfEnding(const std::stop_token& stop)
{
    if (stop.stop_requested())
        throw Error(qtTrId("action.programEnded"));
}
} // namespace

ActionCoordinator& ActionCoordinator::shared()
{
    static auto* const instance = new ActionCoordinator;
    return *instance;
}

ActionCoordinator::ActionCoordinator() : m_auditFile(CloudAuditLogger::shared()) {}

ActionCoordinator::ActionCoordinator(ActionPolicyStore& policies, ActionAuditLog& audit, CloudAuditLogger& auditFile)
    : m_policies(&policies), m_audit(&audit), m_auditFile(auditFile)
{
}

Task<ActionResult> ActionCoordinator::propose(ActionRequest proposed)
{
    using enum AuditDecision;
    const std::stop_token stop = m_ending.get_token();
    const Proposal proposal = m_open.emplaceBack(new ActionAuditEntry{.request = std::move(proposed)});
    ActionRequest& request = proposal->request;
    const auto take = [&request](ActionTarget target) {
        request.parameters.insert(target.parameters);
        return target;
    };

    try {
        const std::shared_ptr<ActionProvider> provider = providers.value(request.provider);
        if (!provider)
            throw Error(qtTrId("action.switchedOff").arg(displayName(request.provider)));
        if (const std::optional<QString> problem = co_await provider->checkAvailability(stop))
            throw Error(*problem);
        ActionTarget target = take(co_await provider->settle(request, stop));

        const auto [policy, allowed] = PolicyEngine::evaluate(request, target.recipients, co_await policies());
        const bool isAsked = allowed == ApprovalMode::automatic && needsApproval(request, target);
        const ApprovalMode approval = isAsked ? ApprovalMode::confirm : allowed;
        note(*proposal, policy);
        if (approval == ApprovalMode::block)
            co_return refuse(proposal, policy ? policyBlocked : defaultDenied, ActionStatus::blocked);
        request.parameters.insert(co_await provider->askForRest(request, stop));

        if (approval == ApprovalMode::confirm) {
            const QDeadlineTimer deadline(approvalLimit, Qt::PreciseTimer);
            const auto approved = co_await ActionApprovalWindowController::present({request, target}, *policy, provider,
                                                                                   approvalLimit, stop);
            throwIfEnding(stop);
            if (!approved) {
                const auto why =
                    deadline.hasExpired() ? std::optional(qtTrId("action.result.unanswered")) : std::nullopt;
                co_return refuse(proposal, userRejected, ActionStatus::rejected, why);
            }
            // An item stays the one that the window showed; addresses that the user may have typed are read anew.
            const bool isRetyped = approved->request != request && !approved->target.item.has_value();
            request = approved->request;
            target = isRetyped ? take(co_await provider->settle(request, stop)) : approved->target;

            // The user's word is enough where no policy speaks, but an edit doesn't get round one that blocks.
            const PolicyEngine::Decision edited =
                PolicyEngine::evaluate(request, target.recipients, co_await policies());
            if (edited.policy && edited.approval == ApprovalMode::block) {
                note(*proposal, edited.policy);
                co_return refuse(proposal, policyBlocked, ActionStatus::blocked);
            }
        }

        throwIfEnding(stop);
        const ActionResult result = co_await provider->execute(request, target, stop);
        const AuditDecision approved = approval == ApprovalMode::confirm ? userApproved : autoApproved;
        record(proposal, result.status == ActionStatus::executed ? approved : executionFailed, result.error);
        Q_EMIT actionExecuted(request, result);
        co_return result;
    } catch (const OpenQuestion& question) {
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

Task<QList<ActionPolicy>> ActionCoordinator::policies()
{
    ActionPolicyStore& store = m_policies ? *m_policies : ActionPolicyStore::shared();
    co_await store.whenLoaded(5s, m_ending.get_token());
    // What was saved meanwhile doesn't count: a policy that blocks may be among those that can't be read.
    if (!store.isLoaded())
        throw Error(qtTrId("action.policiesUnreadable"));
    QList<ActionPolicy> policies = store.cachedPolicies();
    if (store.isIncomplete()) { // so may be one that is damaged: nothing is done unasked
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
    return {.requestId = proposal->request.id, .status = status, .policyId = proposal->matchedPolicyId, .error = error};
}

void ActionCoordinator::record(const Proposal& proposal, AuditDecision decision, const std::optional<QString>& error)
{
    if (!m_open.removeOne(proposal))
        return;
    proposal->timestamp = QDateTime::currentDateTimeUtc();
    proposal->decision = decision;
    proposal->errorMessage = error;
    (m_audit ? *m_audit : ActionAuditLog::shared()).log(*proposal);
    m_auditFile.append(proposal->auditFileBlock());
    if (m_open.isEmpty())
        Q_EMIT lastProposalEnded();
}

Task<> ActionCoordinator::endProposals()
{
    m_ending.request_stop();
    if (!m_open.isEmpty())
        co_await happened(this, &ActionCoordinator::lastProposalEnded, 2s);
    for (const Proposal& proposal : QList(m_open))
        record(proposal, AuditDecision::executionFailed, qtTrId("action.programEnded"));
}
