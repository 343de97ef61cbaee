#pragma once

#include "actions/ActionProvider.h"
#include "actions/audit/ActionAuditEntry.h"
#include "actions/policy/PolicyEngine.h"

class ActionAuditLog;
class ActionPolicyStore;
class CloudAuditLogger;

/// Every action goes through this class. It checks the provider, its availability, and the policies, asks the user if
/// necessary, lets the provider act, logs the result, and emits a signal.
class ActionCoordinator : public QObject
{
    Q_OBJECT

public:
    /// The coordinator only opens its stores, and with them the keyring, when something is proposed.
    static ActionCoordinator& shared();

    ActionCoordinator(ActionPolicyStore& policies, ActionAuditLog& audit, CloudAuditLogger& auditFile);

    /// At most one provider of each type. A proposal keeps the provider that it started with.
    QMap<ActionProviderType, std::shared_ptr<ActionProvider>> providers;
    /// How long the user has to approve an action or a workflow.
    static constexpr std::chrono::milliseconds defaultApprovalTimeout = 300s;
    std::chrono::milliseconds approvalTimeout = defaultApprovalTimeout;

    /// Never throws, and always adds exactly one entry to the audit log. Several proposals can be open at the same
    /// time.
    Task<ActionResult> propose(ActionRequest proposed);

    /// Whether the current policies forbid something that is done without a proposal. See `PolicyEngine::forbids`.
    /// Throws an Error if the policies can't be read.
    Task<bool> forbids(ActionRequest request, QStringList people = {});

    /// Call this before the user logs out. Waits until all actions that the user relies on have finished, up to this
    /// limit.
    Task<> whenChangesEnded(std::chrono::milliseconds limit = 20s) const;
    /// Call this when Quorin quits. Rejects open questions, and gives running actions `gracePeriod` to finish.
    /// Afterward, every proposal is in the audit log.
    Task<> endProposals(std::chrono::milliseconds gracePeriod = 20s);
    /// Whether Quorin is quitting. If so, new proposals fail, and are listed as unfinished.
    bool isEnding() const { return m_ending.stop_requested(); }
    /// Describes the changes that the user has asked for, but that haven't been made because Quorin is quitting.
    QStringList unfinishedActions() const;

Q_SIGNALS:
    /// A provider is about to carry out an action.
    void actionStarted();
    /// A provider has returned this result, which may be a failure. `request` is exactly what the provider got.
    void actionExecuted(const ActionRequest& request, const ActionResult& result);
    void proposalEnded();
    /// Something was refused because the user doesn't have any policies for this provider.
    void policyMissing(ActionProviderType provider);
    /// Forwarded from the setup wizard. Don't create the wizard just to listen to it, because it opens the keyring.
    void setupFinished();

private:
    /// An open proposal is its audit entry, which is filled in step by step.
    struct OpenProposal : ActionAuditEntry
    {
        QStringList recipients = {};
        bool waitsForUser = false;
    };
    using Proposal = std::shared_ptr<OpenProposal>;

    ActionCoordinator();

    /// Whether the user expects this action to finish: it changes something, and doesn't wait for their approval.
    static bool mustFinish(const OpenProposal& proposal);
    Task<> whenProposalsEnded(bool (*matches)(const OpenProposal&), std::chrono::milliseconds limit) const;
    /// Whether the same change was proposed before, and wasn't done yet when the user asked for this one. People repeat
    /// a request if nothing seems to happen: the model is slow, or they haven't noticed the approval window. Emails to
    /// the same people count as the same, because a model words them differently each time.
    bool mayBeRepeated(const Proposal& proposal) const;
    Task<QList<ActionPolicy>> policies();
    ActionResult refuse(const Proposal& proposal, AuditDecision decision, ActionStatus status,
                        const std::optional<QString>& error = {});
    void record(const Proposal& proposal, AuditDecision decision, const std::optional<QString>& error);

    ActionPolicyStore* m_policies = nullptr; ///< null means the shared one
    ActionAuditLog* m_audit = nullptr;       ///< null means the shared one
    CloudAuditLogger& m_auditFile;
    QList<Proposal> m_openProposals;
    QList<Proposal> m_latestChanges; ///< those that have been made
    QStringList m_failedWhileEnding;
    std::stop_source m_ending;
    std::stop_source m_gracePeriodOver;
};
