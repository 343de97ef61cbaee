/*
 * Creates the predefined policies behind the templates menu. Each template pairs a title with a
 * function that builds new policies on every call. Nothing is stored here: the caller saves the
 * policies and may lower their priorities first.
 */
#include "workflows/manager/PolicyTemplates.h"

using namespace Qt::StringLiterals;
using enum ApprovalMode;

namespace {
ActionPolicy policy(const QString& name, ActionProviderType provider, const QList<ActionType>& actions,
                    ApprovalMode mode, int priority)
{
    return {.name = name, .provider = provider, .allowedActions = actions, .approvalMode = mode, .priority = priority};
}

QList<ActionPolicy> forEachProvider(const QString& name, const QList<ActionType>& actions, ApprovalMode mode,
                                    int priority)
{
    // A policy has a single provider, so a set for all providers needs one policy for each, with
    // the provider's name after the dash.
    QList<ActionPolicy> policies;
    for (const auto& provider : actionTerms<ActionProviderType>())
        policies << policy(u"%1 — %2"_s.arg(name, displayName(provider.value)), provider.value, actions, mode,
                           priority);
    return policies;
}

QList<ActionPolicy> workEmail()
{
    using enum ActionType;
    ActionPolicy sendingPolicy =
        policy(u"Work Email — Send"_s, ActionProviderType::email, {send, draft, modify}, confirm, 20);
    sendingPolicy.scopeDomains = {u"example.com"_s};
    // Reading doesn't have a recipient, so with a domain, this policy would never match.
    return {policy(u"Work Email — Read"_s, ActionProviderType::email, {read}, automatic, 10), sendingPolicy};
}

// The lambdas capture nothing, so they convert to plain function pointers. Lower priorities are
// checked first: the blocking policies at 1 come before the read-only ones at 10, and those before
// the ones at 50.
constexpr PolicyTemplate templates[] = {
    {QT_TRID_NOOP("policyManager.template.conservative"),
     [] { return forEachProvider(u"Conservative"_s, allActionTypes(), confirm, 50); }},
    {QT_TRID_NOOP("policyManager.template.workEmail"), workEmail},
    {QT_TRID_NOOP("policyManager.template.personalMessages"),
     [] { return QList{policy(u"Personal Messages"_s, ActionProviderType::messages, allActionTypes(), confirm, 50)}; }},
    {QT_TRID_NOOP("policyManager.template.readOnly"),
     [] { return forEachProvider(u"Read Only"_s, {ActionType::read}, automatic, 10); }},
    {QT_TRID_NOOP("policyManager.template.blockEverything"),
     [] { return forEachProvider(u"Block All"_s, allActionTypes(), block, 1); }},
};
} // namespace

std::span<const PolicyTemplate> policyTemplates()
{
    return templates;
}
