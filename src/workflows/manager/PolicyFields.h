#pragma once

#include "actions/policy/ActionPolicy.h"

#include <functional>

class QWidget;

/// A control in the policy editor, and the function that copies its value into a policy.
struct PolicyInput
{
    QWidget* control;
    std::function<void(ActionPolicy&)> yield;
    std::function<void(const ActionPolicy&)> follow = {}; ///< updates the control after another one has changed
};

/// A row in the policy editor.
struct PolicyField
{
    const char* label;
    PolicyInput (*newInput)(const ActionPolicy& filledFrom);
};

/// From top to bottom.
std::span<const PolicyField> policyFields();
