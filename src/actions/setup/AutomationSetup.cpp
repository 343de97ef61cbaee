/*
 * Turns the choices from the wizard into policies and puts them into force. Policies from an
 * earlier run are recognized by the prefix of their name and turned off before the new ones are
 * saved. After that, the services are switched on or off to match the choices, and finally
 * automation itself is turned on.
 */
#include "actions/setup/AutomationSetup.h"

#include "actions/ActionServices.h"
#include "actions/policy/ActionPolicyStore.h"

using namespace Qt::StringLiterals;

namespace {
/// Don't translate this: it identifies the policies that a later run replaces.
const QString namePrefix = u"Setup — "_s;
} // namespace

QList<ActionPolicy> AutomationSetup::starterPolicies() const
{
    using enum ActionType;
    std::optional<TimeWindow> hours;
    // Work hours on weekdays give {9, 17, true}, and weekdays alone give {0, 24, true}. With
    // neither, the policies have no window and apply at any time.
    if (isWorkHoursOnly || isWeekdaysOnly)
        hours = isWorkHoursOnly ? TimeWindow{9, 17, isWeekdaysOnly} : TimeWindow{0, 24, true};

    QList<ActionPolicy> policies;
    for (const ActionProviderType provider : providers) {
        const auto add = [&](const QString& suffix, const QList<ActionType>& actions, ApprovalMode mode, int priority,
                             const QStringList& scope = {}) {
            policies.append({.name = namePrefix + displayName(provider) + suffix,
                             .provider = provider,
                             .allowedActions = actions,
                             .approvalMode = mode,
                             .scopeDomains = scope,
                             .scopeTimeWindow = hours,
                             .priority = priority});
        };
        // Actions that only affect the user's own data don't have recipients, so a policy with domains would refuse all
        // of them.
        const QStringList scope = provider == ActionProviderType::calendar ? QStringList() : listEntries(domains);
        // `custom` has no branch, so it creates no policies. In the other levels, the policies
        // with the suffix "Own" leave out the domains, so that actions without recipients can
        // still be confirmed.
        if (safetyLevel == SafetyLevel::conservative) {
            add({}, allActionTypes(), ApprovalMode::confirm, 50, scope);
            if (!scope.isEmpty())
                add(u" Own"_s, {read, modify, remove, createRule}, ApprovalMode::confirm, 50);
        } else if (safetyLevel == SafetyLevel::moderate) {
            // Reading has no recipients, so the domains aren't passed on here.
            add(u" Read"_s, {read}, ApprovalMode::automatic, 10);
            add(u" Write"_s, {send, reply, draft, modify, remove, react}, ApprovalMode::confirm, 20, scope);
            if (!scope.isEmpty() && provider == ActionProviderType::email)
                add(u" Own"_s, {modify, remove, createRule}, ApprovalMode::confirm, 20);
        }
    }
    return policies;
}

void AutomationSetup::apply(ActionPolicyStore& policies, Settings& settings) const
{
    // The list is returned by value, so turning policies off doesn't disturb the loop. With
    // `custom`, everything stays as it is. Policies of providers that weren't chosen also stay
    // active, but their services are turned off below.
    for (const ActionPolicy& oldPolicy : policies.cachedPolicies()) {
        if (safetyLevel != SafetyLevel::custom && oldPolicy.isActive && !oldPolicy.isEnterpriseLocked &&
            oldPolicy.name.startsWith(namePrefix) && providers.contains(oldPolicy.provider))
            policies.setActive(oldPolicy.id, false);
    }
    for (const ActionPolicy& policy : starterPolicies())
        policies.save(policy);

    for (const ActionService& service : actionServices())
        (settings.*service.isEnabled).set(providers.contains(service.type));
    settings.automationEnabled.set(true);
}
