#pragma once

#include <optional>
#include <QString>
#include <span>

// The enumerations of the action system. Each has a table, in the order in which lists and menus show its values.

enum class ActionType { read, draft, send, remove, modify, react, reply, createRule, mcpTool };
enum class ActionProviderType { email, messages, calendar, mcp };
enum class ApprovalMode { automatic, confirm, block };
enum class AuditDecision { autoApproved, userApproved, userRejected, policyBlocked, defaultDenied, executionFailed };

template <typename Enum> struct ActionTerm
{
    Enum value;
    QStringView rawValue; ///< the name in models' answers, records, and the log
    const char* textId;
};

template <typename Enum> std::span<const ActionTerm<Enum>> actionTerms();
template <> std::span<const ActionTerm<ActionType>> actionTerms();
template <> std::span<const ActionTerm<ActionProviderType>> actionTerms();
template <> std::span<const ActionTerm<ApprovalMode>> actionTerms();
template <> std::span<const ActionTerm<AuditDecision>> actionTerms();

template <typename Enum>
concept ActionEnum = std::is_same_v<Enum, ActionType> || std::is_same_v<Enum, ActionProviderType> ||
                     std::is_same_v<Enum, ApprovalMode> || std::is_same_v<Enum, AuditDecision>;

template <ActionEnum Enum> QString rawValue(Enum value)
{
    return actionTerms<Enum>()[size_t(value)].rawValue.toString();
}

template <ActionEnum Enum> QString displayName(Enum value)
{
    return qtTrId(actionTerms<Enum>()[size_t(value)].textId);
}

/// A verb that fits the provider: an event is created, not sent.
QString displayName(ActionProviderType provider, ActionType action);

/// Whether the provider supports this action. Policies don't offer any others.
bool hasAction(ActionProviderType provider, ActionType action);

/// Finds the value with exactly this raw value. Case matters.
template <ActionEnum Enum> std::optional<Enum> fromRawValue(const QString& text)
{
    for (const ActionTerm<Enum>& term : actionTerms<Enum>()) {
        if (term.rawValue == text)
            return term.value;
    }
    return std::nullopt;
}
