#pragma once

#include "actions/policy/ActionPolicy.h"

/// A set of predefined policies.
struct PolicyTemplate
{
    const char* title;
    QList<ActionPolicy> (*newPolicies)();
};

/// All templates, in the order of the menu.
std::span<const PolicyTemplate> policyTemplates();
