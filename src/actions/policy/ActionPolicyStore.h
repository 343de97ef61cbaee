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

    /// When the stored policies can be read, the `imposed` ones are saved and locked. Policies that the organization
    /// has withdrawn are turned off and unlocked.
    ActionPolicyStore(const QString& folder, KeychainManager& keychain, const QJsonArray& imposed = {});

    QList<ActionPolicy> cachedPolicies() const { return records(); }
    /// Finds policies whose name or provider contains the text. Ignores case.
    QList<ActionPolicy> search(const QString& query) const;
    void setActive(const QUuid& id, bool isActive) { setSwitch(id, isActive); }

private:
    void applyManagedOnce();

    std::optional<QJsonArray> m_imposed; ///< reset once the policies have been saved
};
