/*
 * Compares an action's request and result with the workflows' triggers and collects the data for
 * the one that matches. `checkTriggers` goes through the workflows in order: for a request to read
 * email, `matchMail` tests the listed emails one at a time, and for other requests, `matchOutput`
 * tests the whole output. Both rely on `matchPatterns`, which counts the matching patterns and
 * sorts what they found. `m_processedEmails` is the only state kept between calls, so an email is
 * remembered only as long as the same matcher is used.
 */
#include "workflows/WorkflowTriggerMatcher.h"

#include "actions/mail/MailText.h"
#include "base/Log.h"

#include <algorithm>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {
using Patterns = QList<QRegularExpression>;

Patterns compilePatterns(const WorkflowTrigger& trigger)
{
    Patterns patterns;
    // The Unicode option makes `\b` and `\w` treat letters such as é as parts of words. Invalid
    // patterns stay in the list and are skipped during matching, so with `requireAll`, a single
    // one keeps the trigger from matching.
    for (const QString& pattern : trigger.contentPatterns)
        patterns.emplaceBack(pattern, QRegularExpression::CaseInsensitiveOption |
                                          QRegularExpression::UseUnicodePropertiesOption);
    return patterns;
}

/// Stores a match as a meeting link, a date, or a keyword, depending on what its pattern looks for.
void categorizeMatch(const QString& match, const QString& pattern, TriggerData& data)
{
    // The words are looked up in the pattern's source, not in the text that it matched, which is
    // why the dots are escaped here too. The first fitting category wins: `zoom\.us` contains
    // "zoom", so its match becomes the meeting link. A match that fits no category isn't stored
    // but still counts.
    static const std::pair<QString, QStringList> categories[] = {
        {TriggerKey::meetingLink, {u"zoom"_s, uR"(meet\.google)"_s, uR"(teams\.microsoft)"_s}},
        {TriggerKey::dateTime, {uR"(\d{4}-\d{2})"_s, u"date"_s}},
        {TriggerKey::keyword, {u"meeting"_s, u"schedule"_s, u"invite"_s}},
    };
    const auto isInPattern = [&](const QString& word) { return pattern.contains(word, Qt::CaseInsensitive); };
    for (const auto& [key, words] : categories) {
        if (std::ranges::any_of(words, isInPattern)) {
            data.insert(key, match);
            return;
        }
    }
}

std::optional<TriggerData> matchPatterns(const Patterns& patterns, bool requireAll, QStringView text)
{
    TriggerData data;
    qsizetype count = 0;
    for (const QRegularExpression& pattern : patterns) {
        if (!pattern.isValid())
            continue;
        const QRegularExpressionMatch match = pattern.match(text);
        if (!match.hasMatch())
            continue;
        ++count;
        categorizeMatch(match.captured(), pattern.pattern(), data);
        // Groups are numbered from 1 within each pattern, so different patterns share these keys.
        // Optional groups that took no part in the match are left out instead of being stored as
        // empty text.
        for (int group = 1; group <= match.lastCapturedIndex(); ++group) {
            if (match.hasCaptured(group))
                data.insert(u"captureGroup%1"_s.arg(group), match.captured(group));
        }
    }
    // Without patterns, nothing matches, not even with `requireAll`, where 0 of 0 would otherwise
    // be enough. If 2 of 3 patterns match, there's a result only without `requireAll`.
    return count > 0 && (!requireAll || count == patterns.size()) ? std::optional(data) : std::nullopt;
}

void addEmailContext(const MailMessage& mail, qsizetype number, TriggerData& data)
{
    data.insert(TriggerKey::messageIndex, QString::number(number));
    if (const QString sender = mail.sender.address.isEmpty() ? mail.sender.name : mail.sender.address;
        !sender.isEmpty())
        data.insert(TriggerKey::sender, sender);
    // The subject also serves as the event's title. If it's blank, both keys are left out.
    if (const QString subject = mail.subject.trimmed(); !subject.isEmpty()) {
        data.insert(TriggerKey::subject, subject);
        data.insert(TriggerKey::title, subject);
    }
}

std::optional<WorkflowMatch> matchOutput(const WorkflowDefinition& workflow, const QString& output)
{
    std::optional<TriggerData> data =
        matchPatterns(compilePatterns(workflow.trigger), workflow.trigger.requireAll, output);
    if (!data)
        return {};
    data->insert(TriggerKey::content, output);
    return WorkflowMatch{workflow, *data};
}
} // namespace

std::optional<WorkflowMatch> WorkflowTriggerMatcher::checkTriggers(const QList<WorkflowDefinition>& workflows,
                                                                   const ActionRequest& request,
                                                                   const ActionResult& result,
                                                                   const QSet<QString>& outdatedMails)
{
    const bool listsMail = request.provider == ActionProviderType::email && request.actionType == ActionType::read;
    for (const WorkflowDefinition& workflow : workflows) {
        // `isActive` isn't checked here, so the caller has to pass only workflows that are turned
        // on.
        if (workflow.trigger.providerType != request.provider || workflow.trigger.actionType != request.actionType)
            continue;
        // The search ends at the first match, so the email is marked as processed for that
        // workflow alone, and a later call can still find it for another one.
        if (const auto match =
                listsMail ? matchMail(workflow, result.lists.mails.value_or(QList<MailMessage>()), outdatedMails)
                          : matchOutput(workflow, result.output.value_or(QString()))) {
            logLine(u"[Quorin-Workflow] Trigger matched: %1, triggerData keys: %2"_s.arg(
                workflow.name, TriggerKey::keysForLog(match->data)));
            return match;
        }
    }
    return {};
}

std::optional<WorkflowMatch> WorkflowTriggerMatcher::matchMail(const WorkflowDefinition& workflow,
                                                               const QList<MailMessage>& mails,
                                                               const QSet<QString>& outdatedMails)
{
    const Patterns patterns = compilePatterns(workflow.trigger);
    int skipped = 0;
    for (qsizetype index = 0; index < mails.size(); ++index) {
        const MailMessage& mail = mails[index];
        // An outdated email isn't marked as processed, so it can still trigger the workflow if a
        // later call no longer counts it as outdated.
        if (outdatedMails.contains(mail.id))
            continue;
        // An email from a calendar program is an invitation in any language.
        const QString text = MailText::entry(mail) + (mail.invitation.isEmpty() ? QString() : u"\ninvite"_s);
        // Each email is tested on its own, so with `requireAll`, the patterns must all match in
        // the same one. The line break before the added word gives `\b` its word boundary.
        std::optional<TriggerData> data = matchPatterns(patterns, workflow.trigger.requireAll, text);
        if (!data)
            continue;
        // The email is marked before the match is returned, so this matcher doesn't offer it to
        // the workflow again, whatever becomes of the match.
        if (const std::pair key(workflow.id, mail.id); !m_processedEmails.contains(key)) {
            m_processedEmails.insert(key);
            // The number is the position in the list as it was passed in, counting skipped emails:
            // if the first two are outdated, the third is still number 3.
            addEmailContext(mail, index + 1, *data);
            return WorkflowMatch{workflow, *data, mail};
        }
        ++skipped;
    }
    // Reached only if no new email matched, since a match returns from inside the loop.
    if (skipped > 0)
        logLine(u"[Quorin-Workflow] Skipping already-processed email: %1 in the list"_s.arg(skipped));
    return {};
}
