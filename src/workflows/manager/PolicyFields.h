#pragma once

#include "actions/policy/ActionPolicy.h"

#include <functional>

class QWidget;

/// A control in the policy editor, and the function that copies its value into a policy.
struct PolicyInput
{
    QWidget* control;
    std::function<void(ActionPolicy&)> writeTo;
    std::function<void(const ActionPolicy&)> update = {}; ///< updates the control after another one has changed
};

/// A row in the policy editor.
struct PolicyField
{
    const char* label;
    PolicyInput (*newInput)(const ActionPolicy& initialValues);
};

/// All fields, from top to bottom.
std::span<const PolicyField> policyFields();
