/*
 * Maps the values of the action enumerations to their raw names and text ids, and knows which
 * actions fit which provider. The templates in the header use a value as an index into its table,
 * so each table must follow the order of its enumeration. fromRawValue searches the same tables in
 * the other direction.
 */
#include "actions/ActionTerms.h"

#include "base/EnumTable.h"

template <> std::span<const ActionTerm<ActionType>> actionTerms()
{
    using enum ActionType;
    // Static, because the returned span refers to it after the function ends. The raw name of
    // remove is "delete", which can't be an enumerator because it's a C++ keyword.
    static constexpr ActionTerm<ActionType> terms[] = {
        {read, u"read", QT_TRID_NOOP("action.type.read")},
        {draft, u"draft", QT_TRID_NOOP("action.type.draft")},
        {send, u"send", QT_TRID_NOOP("action.type.send")},
        {remove, u"delete", QT_TRID_NOOP("action.type.delete")},
        {modify, u"modify", QT_TRID_NOOP("action.type.modify")},
        {react, u"react", QT_TRID_NOOP("action.type.react")},
        {reply, u"reply", QT_TRID_NOOP("action.type.reply")},
        {createRule, u"createRule", QT_TRID_NOOP("action.type.createRule")},
        {mcpTool, u"mcpTool", QT_TRID_NOOP("action.type.mcpTool")},
    };
    // Checks at compile time what the lookup by index relies on: reply has the value 6, so
    // terms[6] must be its row. A new value needs a row in the same place.
    static_assert(isInEnumOrder(terms, &ActionTerm<ActionType>::value));
    return terms;
}

template <> std::span<const ActionTerm<ActionProviderType>> actionTerms()
{
    using enum ActionProviderType;
    static constexpr ActionTerm<ActionProviderType> terms[] = {
        {email, u"email", QT_TRID_NOOP("action.provider.email")},
        {messages, u"messages", QT_TRID_NOOP("action.provider.messages")},
        {calendar, u"calendar", QT_TRID_NOOP("action.provider.calendar")},
        {mcp, u"mcp", QT_TRID_NOOP("action.provider.mcp")},
    };
    static_assert(isInEnumOrder(terms, &ActionTerm<ActionProviderType>::value));
    return terms;
}

template <> std::span<const ActionTerm<ApprovalMode>> actionTerms()
{
    using enum ApprovalMode;
    static constexpr ActionTerm<ApprovalMode> terms[] = {
        {automatic, u"auto", QT_TRID_NOOP("action.approval.auto")},
        {confirm, u"confirm", QT_TRID_NOOP("action.approval.confirm")},
        {block, u"block", QT_TRID_NOOP("action.approval.block")},
    };
    static_assert(isInEnumOrder(terms, &ActionTerm<ApprovalMode>::value));
    return terms;
}

template <> std::span<const ActionTerm<AuditDecision>> actionTerms()
{
    using enum AuditDecision;
    static constexpr ActionTerm<AuditDecision> terms[] = {
        {autoApproved, u"autoApproved", QT_TRID_NOOP("action.audit.autoApproved")},
        {userApproved, u"userApproved", QT_TRID_NOOP("action.audit.userApproved")},
        {userRejected, u"userRejected", QT_TRID_NOOP("action.audit.userRejected")},
        {policyBlocked, u"policyBlocked", QT_TRID_NOOP("action.audit.policyBlocked")},
        {defaultDenied, u"defaultDenied", QT_TRID_NOOP("action.audit.defaultDenied")},
        {executionFailed, u"executionFailed", QT_TRID_NOOP("action.audit.executionFailed")},
    };
    static_assert(isInEnumOrder(terms, &ActionTerm<AuditDecision>::value));
    return terms;
}

QString displayName(ActionProviderType provider, ActionType action)
{
    // Only the calendar's send gets a separate verb. Other pairs use the action's general name.
    const bool creates = provider == ActionProviderType::calendar && action == ActionType::send;
    return creates ? qtTrId("actionApproval.create") : displayName(action);
}

bool hasAction(ActionProviderType provider, ActionType action)
{
    using enum ActionType;
    switch (provider) {
    case ActionProviderType::email:
        // Names the exceptions, so a new action type counts as supported by email unless it's
        // added here. The other providers name what they support.
        return action != react && action != mcpTool;
    case ActionProviderType::messages:
        return action == read;
    case ActionProviderType::calendar:
        return action == read || action == send || action == modify || action == remove;
    case ActionProviderType::mcp:
        return action == mcpTool;
    }
    // Reached only by a value outside the enumeration, because the switch covers all four.
    return false;
}
