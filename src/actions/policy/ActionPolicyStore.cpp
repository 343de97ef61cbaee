/*
 * Keeps the policies in a sealed table and merges the organization's rules into it. The merge is
 * tried on construction and again whenever the table changes, because the stored policies may not
 * be readable at first. Once it has run, its input is gone and later changes have no effect on it.
 * Searching only looks at the records that the table already holds.
 */
#include "actions/policy/ActionPolicyStore.h"

#include "base/AppPaths.h"
#include "base/ReferenceDate.h"
#include "base/text/Text.h"
#include "config/EnterpriseConfigManager.h"

using namespace Qt::StringLiterals;

namespace {
const SealedTableFormat format{.file = u"action_policies.db"_s,
                               .table = u"action_policies"_s,
                               .dates = {u"created_at"_s, u"updated_at"_s},
                               .keychainKeyName = u"ActionPolicyEncryptionKey"_s,
                               .encryptFailureLabel = u"[Quorin] Policy encryption failed"_s,
                               .decryptFailureLabel = u"[Quorin] Policy decryption failed"_s,
                               .databaseName = u"action policies"_s,
                               .recordName = u"action policy"_s};

/// Fills in fields that aren't part of the rule itself, so that administrators can leave them out.
ActionPolicy managedPolicyFrom(QJsonObject json)
{
    const double now = ReferenceDate::seconds(QDateTime::currentDateTimeUtc());
    // A date that's missing or isn't a number becomes the current time. The update time below is
    // replaced in any case.
    if (!json[u"createdAt"].isDouble())
        json[u"createdAt"] = now;
    json[u"updatedAt"] = now;
    // Only an explicit `false` turns the policy off. A missing value or one of another type counts
    // as `true`.
    json[u"isActive"] = json[u"isActive"].toBool(true);
    json[u"isEnterpriseLocked"] = true;
    return ActionPolicy::fromJson(json);
}
} // namespace

ActionPolicyStore& ActionPolicyStore::shared()
{
    static auto* const instance = [] {
        // Without an enterprise state, the default configuration is used. Unreadable rules are
        // passed on as no value, which differs from an empty list: an empty list withdraws earlier
        // policies.
        const EnterpriseConfig rules = EnterpriseConfigManager::shared().enterpriseState().value_or(EnterpriseConfig());
        return new ActionPolicyStore(AppPaths::supportDirectory(), KeychainManager::shared(),
                                     rules.isUnreadable ? std::nullopt : std::optional(rules.actionPolicies));
    }();
    return *instance;
}

ActionPolicyStore::ActionPolicyStore(const QString& folder, KeychainManager& keychain,
                                     const std::optional<QJsonArray>& managedPolicies)
    : SwitchableStore(format, folder, keychain), m_managedPolicies(managedPolicies)
{
    connect(this, &SealedTable::changed, this, &ActionPolicyStore::applyManagedPolicies);
    applyManagedPolicies();
}

void ActionPolicyStore::applyManagedPolicies()
{
    if (!isLoaded() || !m_managedPolicies)
        return;
    // Empties the member before the rules are applied. If saving them emits `changed`, this method
    // runs again and returns at the check above instead of applying them twice.
    applyManaged(*std::exchange(m_managedPolicies, std::nullopt), managedPolicyFrom,
                 u"Can't read the organization's policy %1, so it doesn't apply"_s);
}

QList<ActionPolicy> ActionPolicyStore::search(const QString& query) const
{
    QList<ActionPolicy> matchingPolicies = records();
    matchingPolicies.removeIf([&](const ActionPolicy& policy) {
        return !containsIgnoringCase(policy.name, query) && !containsIgnoringCase(displayName(policy.provider), query);
    });
    return matchingPolicies;
}
