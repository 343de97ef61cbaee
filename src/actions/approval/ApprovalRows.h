#pragma once

#include "actions/ActionRequest.h"

/// A parameter that a provider reads for an action, and how the approval window shows it.
struct ApprovalRow
{
    enum class Control {
        field,
        area,
        date,
        selection, ///< a field that names an event, a mail or several, by a number or words
        target,    ///< says what that is; it can't be edited
    };
    /// Some rows are only for a request that names no mail by its number.
    enum class Shown { always, whenGiven, withoutNumber, withoutNumberWhenGiven };

    ActionProviderType provider;
    std::optional<ActionType> action; ///< none: every action of the provider that has no rows of its own
    QStringView parameter;
    const char* label;
    Control control = Control::field;
    Shown shown = Shown::always;
    const char* placeholder = nullptr;
    /// What the provider reads when this one is empty, such as other names under which models give the value.
    std::array<QStringView, 3> aliases = {};
};

/// The rows of a request from top to bottom: those of its action, and every other one whose parameter it holds.
QList<ApprovalRow> approvalRows(const ActionRequest& request);
