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
    /// Some rows are only shown if the request doesn't refer to an email by its number.
    enum class Shown { always, whenGiven, withoutNumber, withoutNumberWhenGiven };

    ActionProviderType provider;
    std::optional<ActionType> action; ///< nothing means every action of this provider that doesn't have its own rows
    QStringView parameter;
    const char* label;
    Control control = Control::field;
    Shown shown = Shown::always;
    const char* placeholder = nullptr;
    /// What the provider uses if this parameter is empty, such as other names that models use for it.
    std::array<QStringView, 3> aliases = {};
};

/// Returns the rows for a request from top to bottom: the rows for its action, and any others whose parameters are set.
QList<ApprovalRow> approvalRows(const ActionRequest& request);
