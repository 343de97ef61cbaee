/*
 * Decides which policy governs a request, and explains why none does. A policy must first cover
 * the kind of action, and then have no obstacle in its recipients, content or hours. Evaluation
 * picks the best policy without obstacles, while the search for a near miss uses the same two
 * checks to find one that only just fails. Nothing is stored between calls except compiled
 * expressions. Blocking policies match more broadly than those that allow something, so doubtful
 * cases end in a refusal.
 */
#include "actions/policy/PolicyEngine.h"

#include "base/Log.h"
#include "platform/MailAddress.h"

#include <algorithm>
#include <QRegularExpression>

using namespace Qt::StringLiterals;
using std::ranges::all_of;
using std::ranges::any_of;

namespace {
constexpr auto anyCase = Qt::CaseInsensitive;

bool coversAction(const ActionPolicy& policy, ActionType action)
{
    using enum ActionType;
    const QList<ActionType>& coveredActions = policy.allowedActions;
    // Permission to send includes replying, and permission to modify or remove includes creating
    // rules. This doesn't work in reverse: a policy for `reply` doesn't cover `send`. Blocking
    // policies are widened in the same way.
    return coveredActions.contains(action) || (action == reply && coveredActions.contains(send)) ||
           (action == createRule && (coveredActions.contains(modify) || coveredActions.contains(remove)));
}

QStringList comparable(QStringList addresses)
{
    // Recipients and policy entries both go through this conversion, so that they're compared in
    // the same form.
    std::ranges::transform(addresses, addresses.begin(), MailAddress::comparable);
    return addresses;
}

/// A complete address only matches itself. Any other entry, such as a first name, matches all addresses that contain
/// it.
bool isContact(const QString& recipient, const QString& entry)
{
    const qsizetype at = entry.indexOf(u'@');
    const bool isComplete = at > 0 && at < entry.size() - 1;
    return isComplete ? recipient.compare(entry, anyCase) == 0 : recipient.contains(entry, anyCase);
}

/// "example.com" matches "a@example.com" and "a@mail.example.com", but not "a@notexample.com".
bool isInDomain(const QString& recipient, const QString& entry)
{
    if (!recipient.endsWith(entry, anyCase))
        return false;
    const auto isBoundary = [](QChar character) { return character == u'@' || character == u'.'; };
    const qsizetype precedingIndex = recipient.size() - entry.size() - 1;
    // Every text ends with an empty one, so empty entries must be ruled out, and before `front()`
    // is called. An entry such as "@example.com" brings its own boundary, so the character before
    // it doesn't matter.
    return !entry.isEmpty() &&
           (isBoundary(entry.front()) || (precedingIndex >= 0 && isBoundary(recipient[precedingIndex])));
}

/// To allow something, a policy must match all recipients exactly. To block it, a single one that resembles an entry is
/// enough.
bool matchesScope(const ActionPolicy& policy, const QStringList& addresses)
{
    if (policy.scopeContacts.isEmpty() && policy.scopeDomains.isEmpty())
        return true;
    const QStringList recipients = comparable(addresses);
    const QStringList contacts = comparable(policy.scopeContacts);
    const QStringList domains = comparable(policy.scopeDomains);
    if (policy.approvalMode == ApprovalMode::block)
        return any_of(recipients, [&](const QString& to) {
            return any_of(contacts, [&](const QString& entry) { return to.contains(entry, anyCase); }) ||
                   any_of(domains, [&](const QString& entry) { return to.endsWith(entry, anyCase); });
        });
    // `all_of` is true for an empty list, so without the first check a policy limited to certain
    // people would allow a request whose recipients are unknown. Each recipient can match through
    // either list, for example one as a contact and another by domain.
    return !recipients.isEmpty() && all_of(recipients, [&](const QString& to) {
        return any_of(contacts, [&](const QString& entry) { return isContact(to, entry); }) ||
               any_of(domains, [&](const QString& entry) { return isInDomain(to, entry); });
    });
}

bool matchesMCPScope(const ActionPolicy& policy, const ActionParameters& parameters)
{
    const auto covers = [&](const QStringList& names, const QString& key) {
        return names.isEmpty() || names.contains(parameters.value(key), anyCase);
    };
    // Server and tool are restricted independently. If both lists are filled, both have to match.
    return covers(policy.scopeDomains, u"mcpServerName"_s) && covers(policy.scopeMCPTools, u"mcpToolName"_s);
}

/// Caches the compiled expressions. If a pattern isn't a valid regular expression, it's searched for as plain text.
const QRegularExpression& expressionFor(const QString& pattern)
{
    // Shared by all calls and not locked, so this must stay on one thread. The returned reference
    // points into the hash, where a later insertion can move the entries, so use it before asking
    // for another pattern.
    static QHash<QString, QRegularExpression> compiled;
    auto found = compiled.find(pattern);
    if (found == compiled.end()) {
        QRegularExpression expression(pattern, QRegularExpression::CaseInsensitiveOption |
                                                   QRegularExpression::UseUnicodePropertiesOption);
        // A pattern such as "(" doesn't compile. Escaping it keeps the rule effective, and the
        // options set above still apply to the new pattern.
        if (!expression.isValid())
            expression.setPattern(QRegularExpression::escape(pattern));
        found = compiled.insert(pattern, expression);
    }
    return *found;
}

bool containsBlockedContent(const ActionPolicy& policy, const ActionParameters& parameters)
{
    // Every pattern is tried on every parameter value, whatever the parameter is called. One hit
    // is enough.
    return any_of(policy.blockedContentPatterns, [&](const QString& pattern) {
        return any_of(parameters, [&](const QString& value) {
            const QRegularExpressionMatch match = expressionFor(pattern).match(value);
            return match.hasMatch() || !match.isValid(); // an invalid match means that the search was too complex
        });
    });
}

/// Whether the policy covers this kind of action at all.
bool coversRequest(const ActionPolicy& policy, const ActionRequest& request)
{
    // The scope of an `mcp` policy counts as part of the kind of action. A policy for another
    // server or tool is therefore never reported as a near miss.
    return policy.isActive && policy.provider == request.provider && coversAction(policy, request.actionType) &&
           (request.provider != ActionProviderType::mcp || matchesMCPScope(policy, request.parameters));
}

/// The most serious obstacle comes first. The time of day is the least serious, because it changes on its own.
QList<PolicyEngine::Obstacle> obstacles(const ActionPolicy& policy, const ActionRequest& request,
                                        const QStringList& recipients, const QDateTime& localTime)
{
    using Obstacle = PolicyEngine::Obstacle;
    QList<Obstacle> obstacles;
    // For `mcp`, the domains are names of servers, which have already been checked, so comparing
    // them with recipients would make no sense.
    if (request.provider != ActionProviderType::mcp && !matchesScope(policy, recipients))
        obstacles << Obstacle::recipients;
    // Blocked content keeps a policy from allowing a request. A blocking policy skips this check,
    // because otherwise a match would stop it from applying and so weaken it.
    if (policy.approvalMode != ApprovalMode::block && containsBlockedContent(policy, request.parameters))
        obstacles << Obstacle::content;
    if (policy.scopeTimeWindow && !policy.scopeTimeWindow->contains(localTime))
        obstacles << Obstacle::hours;
    return obstacles;
}

bool appliesTo(const ActionPolicy& policy, const ActionRequest& request, const QStringList& recipients,
               const QDateTime& localTime)
{
    return coversRequest(policy, request) && obstacles(policy, request, recipients, localTime).isEmpty();
}

const ActionPolicy* matching(const ActionRequest& request, const QStringList& recipients,
                             const QList<ActionPolicy>& policies, const QDateTime& localTime)
{
    const ActionPolicy* match = nullptr;
    for (const ActionPolicy& policy : policies) {
        // The strict comparison keeps the earlier policy if numbers are equal. With priorities 50,
        // 20 and 20, all applicable, the second one wins. Comparing the numbers first also avoids
        // searching the content for policies that can't win.
        if ((!match || policy.priority < match->priority) && appliesTo(policy, request, recipients, localTime))
            match = &policy;
    }
    return match;
}
} // namespace

PolicyEngine::Decision PolicyEngine::evaluate(const ActionRequest& request, const QStringList& recipients,
                                              const QList<ActionPolicy>& policies, const QDateTime& localTime)
{
    const ActionPolicy* const match = matching(request, recipients, policies, localTime);
    // Copies the policy, because `match` points into the caller's list. Without a match, the
    // default decision blocks the request.
    const Decision decision = match ? Decision{*match, match->approvalMode} : Decision{};
    // Logs how many parameters there are, but not their values, which can contain the text of
    // messages.
    logLine(u"[Quorin-Policy] Evaluating request: provider=%1, actionType=%2, params=%3, policies=%4: %5"_s.arg(
        rawValue(request.provider), rawValue(request.actionType), QString::number(request.parameters.size()),
        QString::number(policies.size()), match ? rawValue(decision.approval) : u"no match"_s));
    return decision;
}

std::optional<PolicyEngine::NearMiss> PolicyEngine::nearMiss(const ActionRequest& request,
                                                             const QStringList& recipients,
                                                             const QList<ActionPolicy>& policies,
                                                             const QDateTime& localTime)
{
    std::optional<NearMiss> nearest;
    qsizetype fewestObstacles = 0;
    for (const ActionPolicy& policy : policies) {
        // Removing the obstacles of a blocking policy wouldn't allow anything, so it can't be a
        // near miss.
        if (policy.approvalMode == ApprovalMode::block || !coversRequest(policy, request))
            continue;
        const QList<Obstacle> policyObstacles = obstacles(policy, request, recipients, localTime);
        // A policy without obstacles applies already and isn't a miss. Among the others, the
        // fewest obstacles win, and the earlier policy wins a tie. If the first has wrong
        // recipients and hours, and the second only wrong hours, the result is the second with
        // `hours`.
        if (!policyObstacles.isEmpty() && (!nearest || policyObstacles.size() < fewestObstacles)) {
            nearest = {policy, policyObstacles.first()};
            fewestObstacles = policyObstacles.size();
        }
    }
    return nearest;
}

bool PolicyEngine::forbids(const ActionRequest& request, const QStringList& people, const QList<ActionPolicy>& policies)
{
    const auto blocks = [&](const QStringList& recipients) {
        const ActionPolicy* const match = matching(request, recipients, policies, QDateTime::currentDateTime());
        return match && match->approvalMode == ApprovalMode::block;
    };
    // The first call has no recipients, so outside `mcp` only policies without a scope can match,
    // which finds general blocks. The second call also considers rules for these people. Both use
    // the current time, so a block outside its hours doesn't count.
    return blocks({}) || blocks(people);
}
