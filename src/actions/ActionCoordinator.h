#pragma once

#include "actions/ActionProvider.h"
#include "actions/audit/ActionAuditEntry.h"
#include "actions/policy/PolicyEngine.h"

class ActionAuditLog;
class ActionPolicyStore;
class CloudAuditLogger;

/// The one road of every action: provider, availability, policy, question, execution, audit, signal.
class ActionCoordinator : public QObject
{
    Q_OBJECT

public:
    /// Opens its stores, and with them the keyring, only when something is proposed.
    static ActionCoordinator& shared();

    ActionCoordinator(ActionPolicyStore& policies, ActionAuditLog& audit, CloudAuditLogger& auditFile);

    /// At most one of a type. A proposal keeps the one that it began with.
    QMap<ActionProviderType, std::shared_ptr<ActionProvider>> providers;
    /// How long the user has to approve an action or a workflow.
    static constexpr std::chrono::milliseconds usualApprovalLimit = 300s;
    std::chrono::milliseconds approvalLimit = usualApprovalLimit;

    /// Never throws, and leaves exactly one entry in the audit log. Several proposals may be open at once.
    Task<ActionResult> propose(ActionRequest proposed);

    /// For what is done without a proposal: `PolicyEngine::forbids`. Throws an Error while the policies can't be read.
    Task<bool> forbids(ActionRequest request, QStringList people = {});

    /// Before a logout: until nothing is under way that the user counts on, at most so long.
    Task<> whenOrdersEnded(std::chrono::milliseconds limit = 20s) const;
    /// For the shut-down: rejects the open questions and gives what has begun `lastMoment` to end by itself. Every
    /// proposal has its entry then.
    Task<> endProposals(std::chrono::milliseconds lastMoment = 20s);
    /// Whether every further proposal fails, and counts as unfinished.
    bool isEnding() const { return m_ending.stop_requested(); }
    /// What the user has ordered and the end of the program may leave undone or has made fail, a line each.
    QStringList unfinished() const;

Q_SIGNALS:
    /// A provider has returned this result, which may be a failure. The request is the one that it was given.
    void actionExecuted(const ActionRequest& request, const ActionResult& result);
    void proposalEnded();
    /// Something was refused because the user has made no policy at all for the provider.
    void policyMissing(ActionProviderType provider);
    /// Passed on from the setup wizard, which can't be made for a listener's sake: it opens the keyring.
    void setupFinished();

private:
    /// An open proposal is its audit entry, filled in on the way.
    struct OpenProposal : ActionAuditEntry
    {
        bool waitsForUser = false;
    };
    using Proposal = std::shared_ptr<OpenProposal>;

    ActionCoordinator();

    /// Whether the user counts on it without a further word.
    static bool isOrder(const OpenProposal& proposal);
    Task<> whenEnded(bool (*isMeant)(const OpenProposal&), std::chrono::milliseconds limit) const;
    Task<QList<ActionPolicy>> policies();
    ActionResult refuse(const Proposal& proposal, AuditDecision decision, ActionStatus status,
                        const std::optional<QString>& error = {});
    void record(const Proposal& proposal, AuditDecision decision, const std::optional<QString>& error);

    ActionPolicyStore* m_policies = nullptr; ///< null: the shared one
    ActionAuditLog* m_audit = nullptr;       ///< null: the shared one
    CloudAuditLogger& m_auditFile;
    QList<Proposal> m_open;
    QStringList m_failedAtEnd;
    std::stop_source m_ending;
    std::stop_source m_lastMomentOver;
};
