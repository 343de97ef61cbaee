#pragma once

#include "actions/policy/ActionPolicy.h"

/// A set of ready-made policies.
struct PolicyTemplate
{
    const char* title;
    QList<ActionPolicy> (*newPolicies)();
};

/// In the order of their menu.
std::span<const PolicyTemplate> policyTemplates();
