#pragma once

#include "actions/policy/ActionPolicy.h"

class ActionPolicyStore;
class Settings;

enum class SafetyLevel { conservative, moderate, custom };

/// What the user has chosen in the setup wizard.
struct AutomationSetup
{
    QList<ActionProviderType> providers = {};
    SafetyLevel safetyLevel = SafetyLevel::conservative;
    QString domains = {}; ///< as typed, with commas between them
    bool isWorkHoursOnly = false;
    bool isWeekdaysOnly = false;

    QList<ActionPolicy> starterPolicies() const;

    /// Saves the starter policies in place of those of an earlier run, and switches automation on.
    void apply(ActionPolicyStore& policies, Settings& settings) const;
};
