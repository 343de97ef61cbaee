#pragma once

#include "actions/policy/ActionPolicy.h"
#include "storage/SwitchableStore.h"

#include <QJsonArray>

/// The policies, the newest first. None is ever removed: it is switched off instead.
class ActionPolicyStore : public SwitchableStore<ActionPolicy, &ActionPolicy::isActive>
{
public:
    /// Has the organisation's policies.
    static ActionPolicyStore& shared();

    /// As soon as the rows can be read, the imposed policies are saved as locked ones, and those that the organisation
    /// has withdrawn are switched off and unlocked.
    ActionPolicyStore(const QString& folder, KeychainManager& keychain, const QJsonArray& imposed = {});

    QList<ActionPolicy> cachedPolicies() const { return records(); }
    /// Those whose name or provider holds the text, in any letter case.
    QList<ActionPolicy> search(const QString& query) const;
    void setActive(const QUuid& id, bool isActive) { setSwitch(id, isActive); }

private:
    void imposeOnce();

    std::optional<QJsonArray> m_imposed; ///< until they are saved
};
