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
    std::optional<ActionType> action; ///< empty if the row is for every action that has no rows of its own
    QStringView parameter;
    const char* label;
    Control control = Control::field;
    Shown shown = Shown::always;
    const char* placeholder = nullptr;
    /// Other parameters to use if this one is empty, for example because a model calls it something else.
    std::array<QStringView, 3> aliases = {};
};

/// Returns the rows for a request from top to bottom: the rows for its action, and any others whose parameters are set.
QList<ApprovalRow> approvalRows(const ActionRequest& request);
