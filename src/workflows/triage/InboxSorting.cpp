/*
 * Builds the prompt that asks a model to sort emails, and turns its reply into categories. The two
 * halves are linked only by position: prompt() numbers the emails from 1, and sorted() looks up
 * the reply's entries by counting the same way. Both therefore need the same list in the same
 * order. An email without a usable entry still appears in the result, among those that are only
 * for information.
 */
#include "workflows/triage/InboxSorting.h"

#include "ai/ReplyJson.h"
#include "base/Json.h"
#include "base/text/Text.h"
#include "base/text/TextTemplate.h"
#include "workflows/PromptDate.h"

#include <algorithm>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {
struct Group
{
    QStringView word; ///< used in the prompt
    const char* title;
    TriageAction action;
    bool needsReply;
};

// The order is also the order of the categories in the result, because a group's position here is
// its index there. The words must be lowercase, since groupOf() converts the reply's word before
// comparing.
constexpr Group groups[] = {
    {u"urgent", QT_TRID_NOOP("triage.urgent"), TriageAction::flag, true},
    {u"reply", QT_TRID_NOOP("triage.needsReply"), TriageAction::reply, true},
    {u"fyi", QT_TRID_NOOP("triage.fyiOnly"), TriageAction::archive, false},
    {u"marketing", QT_TRID_NOOP("triage.marketing"), TriageAction::ignore, false},
};
constexpr const Group* fyiOnlyGroup = std::ranges::find(groups, TriageAction::archive, &Group::action);

/// Returns the entries in a reply, keyed by email number.
QHash<int, QJsonObject> entriesIn(const QString& reply)
{
    QHash<int, QJsonObject> entries;
    for (const QJsonObject& entry : flatObjectsIn(reply)) {
        // Going through a variant also accepts a number written as text, such as "3". Anything
        // unreadable becomes 0, which belongs to no email. If a number occurs twice, the first
        // entry counts.
        if (const int number = entry[u"number"].toVariant().toInt(); !entries.contains(number))
            entries.insert(number, entry);
    }
    return entries;
}

const Group* groupOf(const QJsonObject& entry)
{
    const QString word = entry[u"group"].toString().trimmed().toLower();
    const Group* const group = std::ranges::find(groups, word, &Group::word);
    return group == std::end(groups) ? nullptr : group;
}

TriagedEmail triagedEmail(const MailMessage& mail, const QJsonObject& entry, const Group& group)
{
    const QString summary = entry[u"summary"].toString().simplified();
    const QString draft = entry[u"reply"].toString().trimmed();
    // Without a summary, the beginning of the email takes its place. A draft is dropped if its
    // group needs no reply, even if the model wrote one.
    return {.original = mail,
            .aiSummary =
                summary.isEmpty() ? firstCharacters(mail.text, 200).simplified() : firstCharacters(summary, 500),
            .suggestedAction = group.action,
            .draftedReply = group.needsReply && !draft.isEmpty() ? std::optional(draft) : std::nullopt};
}

/// Shortens links. Their beginning says what an email is about. The rest only concerns the recipient, as in an
/// unsubscribe link, and is often longer than the text. Line breaks stay, because they show the rows of a table.
QString textForModel(QString text)
{
    // Keeps the host and the leading path segments that consist only of letters, hyphens and
    // underscores, up to 30 characters each. The lookahead demands that a segment ends there, so
    // "/news/item42?id=7" is cut to "/news" and not to "/news/item".
    static const QRegularExpression linkEnd(
        uR"((https?://[^\s/?#<>"]+(?:/[\p{L}_-]{1,30}(?![^\s/?#<>"]))*)[^\s<>"]*)"_s,
        QRegularExpression::UseUnicodePropertiesOption);
    // Also removes the indentation of the following line, since \s+ matches any mix of line breaks
    // and spaces.
    static const QRegularExpression emptyLines(uR"(\n\s+)"_s);
    return text.replace(linkEnd, uR"(\1)"_s).replace(emptyLines, u"\n"_s).trimmed();
}
} // namespace

QString InboxSorting::prompt(const QList<MailMessage>& mails)
{
    // Each email is a single line of JSON, so that no text can pass itself off as the next email.
    QStringList lines;
    for (const MailMessage& mail : mails) {
        const QJsonObject json{{u"date"_s, promptDate(mail.received.toLocalTime().date())},
                               {u"from"_s, firstCharacters(mail.sender.text(), 100)},
                               {u"subject"_s, firstCharacters(mail.subject, 200)},
                               {u"text"_s, textForModel(mail.text)}};
        lines << u"Email %1: "_s.arg(lines.size() + 1) + QString::fromUtf8(Json::compact(json));
    }
    return TextTemplate(u":/workflows/triage.txt"_s)
        .fill({{u"today"_s, promptDate(QDate::currentDate())},
               {u"emails"_s, lines.join(u'\n')},
               {u"count"_s, QString::number(mails.size())}});
}

InboxTriageResult InboxSorting::sorted(const QList<MailMessage>& mails, const QString& reply,
                                       const QList<MailMessage>& unsentMails)
{
    InboxTriageResult result;
    // Every category is created up front, even if it stays empty, so that the index computed below
    // exists.
    for (const Group& group : groups)
        result.categories.append({qtTrId(group.title)});
    const auto add = [&](const MailMessage& mail, const QJsonObject& entry) {
        const Group* group = groupOf(entry);
        if (!group) {
            group = fyiOnlyGroup;
            ++result.unsortedCount;
        }
        result.categories[group - groups].emails << triagedEmail(mail, entry, *group);
    };
    const QHash<int, QJsonObject> entries = entriesIn(reply);
    int number = 0;
    // If the reply skipped this number, value() returns an empty object. It has no group, so the
    // email is counted as unsorted.
    for (const MailMessage& mail : mails)
        add(mail, entries.value(++number));
    // These weren't in the prompt, so they have no number. The empty entry gives them a summary
    // from their own text and adds them to the unsorted count.
    for (const MailMessage& mail : unsentMails)
        add(mail, {});
    return result;
}
