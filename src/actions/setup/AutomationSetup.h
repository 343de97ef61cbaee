#pragma once

#include "actions/policy/ActionPolicy.h"

class ActionPolicyStore;
class Settings;

enum class SafetyLevel { conservative, moderate, custom };

/// The user's choices in the setup wizard.
struct AutomationSetup
{
    QList<ActionProviderType> providers = {};
    SafetyLevel safetyLevel = SafetyLevel::conservative;
    QString domains = {}; ///< as typed, separated by commas
    bool isWorkHoursOnly = false;
    bool isWeekdaysOnly = false;

    QList<ActionPolicy> starterPolicies() const;

    /// Replaces the policies from an earlier run with new ones, and turns on automation.
    void apply(ActionPolicyStore& policies, Settings& settings) const;
};
