/*
 * Defines the columns of the tables for policies, audit entries and workflows. Each table has a
 * constant array that pairs a column's layout with the function that makes its cell from a record.
 * `newTable` passes the layouts to a `RecordTable`, along with a callback that finds the record by
 * row and the function by column. The callback reads the caller's list at each call and keeps no
 * copy.
 */
#include "workflows/manager/Columns.h"

#include "base/EnumTable.h"

#include <QLocale>

using namespace Qt::StringLiterals;
using Color = Theme::Color;

namespace {
// A plain function pointer allows the arrays below to be constexpr. The place in the array is the
// column number.
template <typename Record> struct Column
{
    TableColumn layout;
    TableCell (*cell)(const Record& record);
};

// The span doesn't own the columns, so they have to live as long as the table. The arrays below
// are static and do.
template <typename Record> RecordTable* newTable(std::span<const Column<Record>> columns, const QList<Record>& records)
{
    QList<TableColumn> layouts;
    for (const Column<Record>& column : columns)
        layouts.append(column.layout);
    return new RecordTable(layouts, [columns, &records](int row, int column) {
        // The list can be shorter than the table still assumes, and such a row gets an empty cell.
        return row < records.size() ? columns[column].cell(records[row]) : TableCell{};
    });
}

// `approval` looks up the color by the number of the mode, so a new mode needs an entry here.
constexpr auto approvalColors = enumTable<ApprovalMode, DynamicColor>({
    {ApprovalMode::automatic, Color::success},
    {ApprovalMode::confirm, Color::warning},
    {ApprovalMode::block, Color::danger},
});
// Looked up by `decision` in the same way. Refusals by a policy or by default are red, while a
// refusal by the user is only a warning.
constexpr auto decisionColors = enumTable<AuditDecision, DynamicColor>({
    {AuditDecision::autoApproved, Color::success},
    {AuditDecision::userApproved, Color::success},
    {AuditDecision::userRejected, Color::warning},
    {AuditDecision::policyBlocked, Color::danger},
    {AuditDecision::defaultDenied, Color::danger},
    {AuditDecision::executionFailed, Color::secondaryText},
});

TableCell name(const ActionPolicy& policy)
{
    return {policy.name, policy.isActive ? Color::text : Color::secondaryText};
}

TableCell provider(const ActionPolicy& policy)
{
    return {displayName(policy.provider), Color::secondaryText};
}

TableCell actions(const ActionPolicy& policy)
{
    QStringList names;
    // The name of an action depends on the provider, so both are passed.
    for (const ActionType action : policy.allowedActions)
        names << displayName(policy.provider, action);
    return {names.join(u", "), policy.isActive ? Color::text : Color::secondaryText};
}

TableCell scope(const ActionPolicy& policy)
{
    // Contacts are only counted, but domains are listed. With two contacts and two domains, the
    // cell has the count, a semicolon, and the domains separated by a comma. A policy with neither
    // applies to any scope.
    QStringList parts;
    if (!policy.scopeContacts.isEmpty())
        parts << qtTrId("policyManager.contactCount").arg(policy.scopeContacts.size());
    if (!policy.scopeDomains.isEmpty())
        parts << policy.scopeDomains.join(u", ");
    return {parts.isEmpty() ? qtTrId("policyManager.anyScope") : parts.join(u"; "), Color::secondaryText};
}

/// Gray if the policy isn't active.
TableCell approval(const ActionPolicy& policy)
{
    return {.text = displayName(policy.approvalMode),
            .color = policy.isActive ? approvalColors[int(policy.approvalMode)] : Color::secondaryText,
            .isBold = true};
}

TableCell active(const ActionPolicy& policy)
{
    // A policy that's locked by the enterprise shows its state but can't be switched.
    return {.text = qtTrId("policyManager.activeOf").arg(policy.name),
            .isChecked = policy.isActive,
            .isEnabled = !policy.isEnterpriseLocked};
}

TableCell lock(const ActionPolicy& policy)
{
    // Other policies get an empty cell.
    if (!policy.isEnterpriseLocked)
        return {};
    return {.text = qtTrId("policyManager.enterpriseLocked"), .color = Color::secondaryText, .symbol = Symbol::lock};
}

// Several functions share a name, such as `provider`, and the record type of the array picks the
// right one. QT_TRID_NOOP only marks an ID for translation, so the text itself has to be looked up
// when the title is needed. The lock column has no title.
constexpr Column<ActionPolicy> policyColumns[] = {
    {{QT_TRID_NOOP("policyManager.name"), 136, 5}, name},
    {{QT_TRID_NOOP("policyManager.provider"), 88, 0}, provider},
    {{QT_TRID_NOOP("policyManager.actions"), 68, 3}, actions},
    {{QT_TRID_NOOP("policyManager.scope"), 56, 3}, scope},
    {{QT_TRID_NOOP("policyManager.approval"), 72, 0}, approval},
    {{QT_TRID_NOOP("policyManager.active"), 56, 0}, active},
    {{nullptr, 32, 0}, lock},
};

TableCell time(const ActionAuditEntry& entry)
{
    const QDateTime local = entry.timestamp.toLocalTime();
    // The cell leaves out the year, as in "Mar 5, 14:05:09". The tool tip has the full date in the
    // user's format.
    return {.text = QLocale().toString(local, u"MMM d, HH:mm:ss"), .toolTip = QLocale().toString(local.date())};
}

TableCell provider(const ActionAuditEntry& entry)
{
    return {displayName(entry.request.provider)};
}

TableCell action(const ActionAuditEntry& entry)
{
    return {displayName(entry.request.provider, entry.request.actionType)};
}

TableCell target(const ActionAuditEntry& entry)
{
    // A dash shows that the entry has no subject, so the cell doesn't look unloaded.
    return {entry.subject().isEmpty() ? u"—"_s : entry.subject()};
}

TableCell decision(const ActionAuditEntry& entry)
{
    // If the action led to an error, its message is in the tool tip.
    return {.text = displayName(entry.decision),
            .color = decisionColors[int(entry.decision)],
            .isBold = true,
            .toolTip = entry.errorMessage.value_or(QString())};
}

TableCell policy(const ActionAuditEntry& entry)
{
    // The name comes from the entry itself, so it can differ from the policy's present name.
    return {entry.matchedPolicyName.value_or(u"—"_s), Color::secondaryText};
}

// The functions here take an `ActionAuditEntry`, even where they share a name with those for
// policies.
constexpr Column<ActionAuditEntry> auditColumns[] = {
    {{QT_TRID_NOOP("policyManager.time"), 124, 0}, time},
    {{QT_TRID_NOOP("policyManager.provider"), 76, 1}, provider},
    {{QT_TRID_NOOP("policyManager.action"), 60, 1}, action},
    {{QT_TRID_NOOP("policyManager.target"), 60, 3}, target},
    {{QT_TRID_NOOP("policyManager.decision"), 116, 0}, decision},
    {{QT_TRID_NOOP("policyManager.policy"), 72, 4}, policy},
};

TableCell name(const WorkflowDefinition& workflow)
{
    // The description has no column of its own and appears only as the tool tip.
    return {.text = workflow.name,
            .color = workflow.isActive ? Color::text : Color::secondaryText,
            .toolTip = workflow.description};
}

TableCell trigger(const WorkflowDefinition& workflow)
{
    // The provider comes first, because the action's name alone may not say which app it belongs
    // to.
    return {displayName(workflow.trigger.providerType) + u' ' +
                displayName(workflow.trigger.providerType, workflow.trigger.actionType),
            Color::secondaryText};
}

TableCell steps(const WorkflowDefinition& workflow)
{
    // Only the number of steps is shown.
    return {QString::number(workflow.steps.size())};
}

TableCell active(const WorkflowDefinition& workflow)
{
    // Workflows have no enterprise lock, so `isEnabled` keeps its default.
    return {.text = qtTrId("policyManager.activeOf").arg(workflow.name), .isChecked = workflow.isActive};
}

constexpr Column<WorkflowDefinition> workflowColumns[] = {
    {{QT_TRID_NOOP("policyManager.name"), 180, 1}, name},
    {{QT_TRID_NOOP("policyManager.trigger"), 150, 0}, trigger},
    {{QT_TRID_NOOP("policyManager.steps"), 60, 0}, steps},
    {{QT_TRID_NOOP("policyManager.active"), 56, 0}, active},
};
} // namespace

RecordTable* newPolicyTable(const QList<ActionPolicy>& policies)
{
    // The record type has to be given, because the compiler can't deduce it from an array that is
    // converted to a span.
    return newTable<ActionPolicy>(policyColumns, policies);
}

RecordTable* newAuditTable(const QList<ActionAuditEntry>& entries)
{
    // `AuditLogTabView` replaces the contents of this same list for each page and then calls
    // `showRows`.
    return newTable<ActionAuditEntry>(auditColumns, entries);
}

RecordTable* newWorkflowTable(const QList<WorkflowDefinition>& workflows)
{
    return newTable<WorkflowDefinition>(workflowColumns, workflows);
}
