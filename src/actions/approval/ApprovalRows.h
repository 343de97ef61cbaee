#pragma once

#include "actions/ActionRequest.h"

/// A parameter that a provider uses for an action, and how the approval window shows it.
struct ApprovalRow
{
    enum class Control {
        field,
        area,
        date,
        selection, ///< a field that selects one or more emails, or an event, by number or words
        target,    ///< read-only text that says what is selected
    };
    /// `withoutNumber`: if the request doesn't refer to an email by number. `whenGiven`: if the parameter is set.
    enum class Shown { always, whenGiven, withoutNumber, withoutNumberWhenGiven };

    ActionProviderType provider;
    std::optional<ActionType> action; ///< empty for the row of all actions that have no rows of their own
    QStringView parameter;
    const char* label;
    Control control = Control::field;
    Shown shown = Shown::always;
    const char* placeholder = nullptr;
    /// Parameters that the provider falls back on if this one is empty, such as other names that models give it.
    std::array<QStringView, 3> aliases = {};
};

/// Returns the rows for a request from top to bottom: the rows for its action, and any others whose parameters are set.
QList<ApprovalRow> approvalRows(const ActionRequest& request);
