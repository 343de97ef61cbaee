#pragma once

#include "actions/policy/ActionPolicy.h"

/// A set of predefined policies.
struct PolicyTemplate
{
    const char* title;
    QList<ActionPolicy> (*newPolicies)();
};

/// In the order of the menu.
std::span<const PolicyTemplate> policyTemplates();
