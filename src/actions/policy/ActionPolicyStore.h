#pragma once

#include "actions/policy/ActionPolicy.h"
#include "storage/SwitchableStore.h"

#include <QJsonArray>

/// The policies, newest first. They're never deleted, only turned off.
class ActionPolicyStore : public SwitchableStore<ActionPolicy, &ActionPolicy::isActive>
{
public:
    /// Includes the organization's policies.
    static ActionPolicyStore& shared();

    /// Once the stored policies can be read, saves and locks `managedPolicies`, which are the organization's. Policies
    /// that the organization has withdrawn are turned off and unlocked. Without a value, nothing changes: the rules
    /// can't be read, so nobody knows what has been withdrawn.
    ActionPolicyStore(const QString& folder, KeychainManager& keychain,
                      const std::optional<QJsonArray>& managedPolicies = QJsonArray());

    QList<ActionPolicy> cachedPolicies() const { return records(); }
    /// Finds policies whose name or provider contains the text. Ignores case.
    QList<ActionPolicy> search(const QString& query) const;
    void setActive(const QUuid& id, bool isActive) { setSwitch(id, isActive); }

private:
    void applyManagedPolicies();

    std::optional<QJsonArray> m_managedPolicies; ///< reset once the policies have been saved
};
