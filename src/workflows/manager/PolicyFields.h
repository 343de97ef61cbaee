#pragma once

#include "actions/policy/ActionPolicy.h"

#include <functional>

class QWidget;

/// A control of the policy editor, and what writes its value into a policy.
struct PolicyInput
{
    QWidget* control;
    std::function<void(ActionPolicy&)> yield;
    std::function<void(const ActionPolicy&)> follow = {}; ///< shows what changes with another choice elsewhere
};

/// A row of the policy editor.
struct PolicyField
{
    const char* label;
    PolicyInput (*newInput)(const ActionPolicy& filledFrom);
};

/// From top to bottom.
std::span<const PolicyField> policyFields();
