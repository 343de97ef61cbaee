/*
 * Turns the loosely written parameters of an email request into queries, a rule or an outgoing
 * email, and answers questions about the request. The functions keep nothing between calls except
 * compiled patterns. `isDraft` decides whether `newMail` skips its recipient checks, and
 * `firstProvided` settles which of two parameter names counts. Unusable input ends in an Error,
 * whereas a recipient without an address raises an OpenQuestion that names it.
 */
#include "actions/mail/MailRequest.h"

#include "actions/OpenQuestion.h"
#include "base/text/Text.h"

#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {
// A value of only spaces counts as missing, so the alias is used then. The result isn't trimmed.
QString firstProvided(const ActionRequest& request, const QString& key, const QString& alias)
{
    const QString value = request.parameters.value(key);
    return value.trimmed().isEmpty() ? request.parameters.value(alias) : value;
}

/// Returns the recipients without an address: "Bob" in "Bob, ann@example.com". Commas in quotation marks don't separate
/// recipients.
QStringList namesIn(const QString& recipients)
{
    static const QRegularExpression each(uR"((?:"[^"]*"|[^",;])+)"_s);
    QStringList names;
    for (const QRegularExpressionMatch& match : each.globalMatch(recipients)) {
        if (const QString name = match.captured().trimmed(); !name.isEmpty() && !name.contains(u'@'))
            names << name;
    }
    return names;
}
} // namespace

MailQuery MailRequest::listQuery(const ActionRequest& request)
{
    constexpr qint64 maxDays = 100 * 366; // in days; prevents dates that are out of range
    MailQuery query{.mailbox = request.parameters.value(u"mailbox"_s).trimmed(),
                    .sender = request.parameters.value(u"sender"_s).trimmed(),
                    .textLength = 3'000}; // enough text for a model to sort the emails
    // A missing limit gets the same default as a negative one. Zero is kept.
    query.limit = request.integer(u"limit"_s).value_or(-1);
    if (query.limit < 0) // models use -1 for "all"
        query.limit = query.sender.isEmpty() ? 20 : 5;
    // Without a sender, `days` is ignored. The value is clamped before it's negated, because the
    // lowest qint64 has no positive counterpart.
    if (!query.sender.isEmpty())
        query.since = QDateTime::currentDateTimeUtc().addDays(-std::clamp(days(request), -maxDays, maxDays));
    return query;
}

qint64 MailRequest::days(const ActionRequest& request)
{
    return request.integer(u"days"_s).value_or(30);
}

MailQuery MailRequest::deletionQuery(const ActionRequest& request)
{
    static const QRegularExpression letterOrDigit(uR"([\p{L}\p{N}])"_s); // otherwise, "@" would match every sender
    const QString sender = firstProvided(request, u"from"_s, u"sender"_s).trimmed();
    // A sender such as "@" is dropped here, so the check below treats it as missing. Without that
    // check, a request with neither criterion would yield a deletion query without a filter.
    const MailQuery query{.sender = sender.contains(letterOrDigit) ? sender : QString(),
                          .subject = request.parameters.value(u"subject"_s).trimmed()};
    if (query.sender.isEmpty() && query.subject.isEmpty())
        throw Error(qtTrId("action.email.missingFilter"));
    return query;
}

bool MailRequest::mayReferTo(const ActionRequest& request, const MailMessage& mail)
{
    const QString sender = firstProvided(request, u"from"_s, u"sender"_s).trimmed();
    const QString subject = request.parameters.value(u"subject"_s).simplified();
    return (sender.isEmpty() || mail.sender.isReferredToBy(sender)) && containsIgnoringCase(mail.subject, subject);
}

MailRule MailRequest::rule(const ActionRequest& request)
{
    const ActionParameters& parameters = request.parameters;
    return MailRule::from(parameters[u"ruleName"_s], firstProvided(request, u"from"_s, u"sender"_s),
                          parameters[u"ruleAction"_s], parameters[u"destination"_s]);
}

OutgoingMail MailRequest::newMail(const ActionRequest& request)
{
    const ActionParameters& parameters = request.parameters;
    if (const QStringList names = namesIn(parameters[u"to"_s]) + namesIn(parameters[u"cc"_s]); !names.isEmpty())
        throw OpenQuestion(qtTrId("action.email.whichAddress").arg(names.join(u", ")));
    const OutgoingMail mail{.to = Mail::parseAddresses(parameters[u"to"_s]),
                            .cc = Mail::parseAddresses(parameters[u"cc"_s]),
                            .subject = parameters[u"subject"_s],
                            .text = parameters[u"body"_s]};
    // A draft may still lack a recipient, so it skips the checks that follow.
    if (isDraft(request))
        return mail;
    if (mail.to.isEmpty())
        throw Error(qtTrId("action.email.missingRecipient"));
    // `namesIn` accepts an entry with an @ anywhere, even in the display name, so the parsed
    // address itself is checked too.
    for (const MailAddress& recipient : mail.to + mail.cc) {
        if (!recipient.address.contains(u'@')) // sendmail would deliver it to a local user
            throw Error(qtTrId("mail.notAnAddress").arg(recipient.address));
    }
    return mail;
}

std::optional<QString> MailRequest::number(const ActionRequest& request)
{
    // An empty number is returned as a value here, not as nullopt, so that callers can tell a
    // reply without a number from a request that isn't about a single email.
    if (request.actionType == ActionType::reply)
        return request.parameters.value(u"messageIndex"_s);
    const QString key = request.actionType == ActionType::draft    ? u"replyToIndex"_s
                        : request.actionType == ActionType::remove ? u"messageIndex"_s
                                                                   : QString();
    const QString numberText = request.parameters.value(key);
    return numberText.isEmpty() ? std::nullopt : std::optional(numberText);
}

OutgoingMail MailRequest::reply(const ActionRequest& request, const MailMessage& original)
{
    // "RE: Lunch" stays as it is, while "Lunch" becomes "Re: Lunch".
    const bool isAlreadyReply = original.subject.startsWith(u"Re: ", Qt::CaseInsensitive);
    QList<MailAddress> to = original.replyRecipients();
    for (MailAddress& each : to)
        each.address = Mail::normalAddress(each.address);
    // The answer comes from the address that received the original, and keeps its thread. Only a
    // reply may give its text as `message`; a draft must use `body`.
    return {.to = to,
            .from = original.deliveredTo,
            .subject = isAlreadyReply ? original.subject : u"Re: "_s + original.subject,
            .text = request.actionType == ActionType::reply ? firstProvided(request, u"body"_s, u"message"_s)
                                                            : request.parameters.value(u"body"_s),
            .thread = original.thread};
}

bool MailRequest::isDraft(const ActionRequest& request)
{
    // The flag only matters for replies. " True " and "1" count as set, but "yes" doesn't.
    const QString draftOnly = request.parameters.value(u"draftOnly"_s).trimmed().toLower();
    return request.actionType == ActionType::draft ||
           (request.actionType == ActionType::reply && (draftOnly == u"true" || draftOnly == u"1"));
}

// The first group of words must begin at a word boundary but is open at the end, so "attachments"
// matches, while "attach" alone doesn't. The Chinese, Japanese and Korean words match anywhere,
// because such text needn't have a boundary before them. Prefixes such as "Fwd:" count only at the
// very start of the subject or body.
bool MailRequest::promisesAttachment(const ActionRequest& request)
{
    // Email programs look for such words, too, to remind people of a forgotten file.
    static const QRegularExpression words(
        uR"(\b(?:attach(?:ed|ing|ment)|enclos(?:ed|ing|ure)|angehängt|anhang|anbei|beigefügt|ci-joint|pi[èe]ces? jointe|)"
        uR"(adjunt|allegat|anex|bijlage|bijgevoegd|bifoga|vedhæft|vedlagt|vedlegg|załącz|přílo|csatol|вложен|)"
        uR"(forwarding)|添付|附件|첨부|^(?:fwd?|wg|tr|rv|i):)"_s,
        QRegularExpression::CaseInsensitiveOption | QRegularExpression::UseUnicodePropertiesOption);
    // Matched against the names of the parameters, not their values, so `fileName` counts even if
    // it's empty.
    static const QRegularExpression file(u"attachment|file"_s, QRegularExpression::CaseInsensitiveOption);
    const ActionParameters& parameters = request.parameters;
    const bool isForwarded = request.actionType == ActionType::send && !parameters[u"messageIndex"_s].isEmpty();
    return isForwarded || parameters[u"subject"_s].contains(words) || parameters[u"body"_s].contains(words) ||
           !parameters.keys().filter(file).isEmpty();
}

bool MailRequest::isMentioned(const QString& address, const QString& text)
{
    constexpr auto options = QRegularExpression::CaseInsensitiveOption | QRegularExpression::UseUnicodePropertiesOption;
    static const QRegularExpression punctuation(uR"([^\p{L}\p{M}\p{N}]+)"_s, options);
    const QStringList parts = address.split(punctuation, Qt::SkipEmptyParts);
    // "mary.ann@example.com.au" doesn't mention "ann@example.com".
    const QRegularExpression mention(
        uR"((?<![\w.+-])%1(?![\w-]|\.\w))"_s.arg(parts.join(uR"([^\p{L}\p{M}\p{N}]+(?:\p{L}+\s+)?)")), options);
    // An address without a letter or digit has no parts, which would reduce the pattern to its
    // boundary checks.
    return !parts.isEmpty() && text.contains(mention);
}

QString MailRequest::failure(const ActionRequest& request)
{
    const QString sender = request.parameters.value(u"sender"_s).trimmed();
    switch (request.actionType) {
    case ActionType::read:
        return sender.isEmpty() ? qtTrId("action.email.failed.read") : qtTrId("action.email.failed.search").arg(sender);
    case ActionType::draft:
        // A draft with a `replyToIndex` is reported as a failed answer, not as a failed new email.
        return number(request) ? qtTrId("action.email.failed.draftReply") : qtTrId("action.email.failed.draft");
    case ActionType::reply:
        return isDraft(request) ? qtTrId("action.email.failed.replyDraft") : qtTrId("action.email.failed.reply");
    case ActionType::remove:
        return qtTrId("action.email.failed.delete");
    case ActionType::createRule:
        return qtTrId("action.email.failed.rule");
    default:
        return qtTrId("action.email.failed.send");
    }
}
