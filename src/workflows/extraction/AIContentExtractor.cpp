/*
 * Collects the details of a meeting from an email by merging two sources, text patterns and the AI
 * model. `extract` runs the patterns first, then asks the model, whose reply passes through
 * `parseJSONResponse`, and finally copies pattern values into fields that the model left open. A
 * missing key means "not found", so both sources drop empty values; an empty one would block the
 * other source. An empty optional is different from an empty map: it says that the email isn't
 * about a meeting.
 */
#include "workflows/extraction/AIContentExtractor.h"

#include "ai/CurrentAIService.h"
#include "ai/ReplyJson.h"
#include "base/Log.h"
#include "base/text/TextTemplate.h"
#include "workflows/extraction/MeetingTime.h"
#include "workflows/PromptDate.h"
#include "workflows/TriggerData.h"

#include <QRegularExpression>
#include <QUrl>

using namespace Qt::StringLiterals;

namespace {
// Multiline mode lets `^` match at each line of the email, not just at its start.
QRegularExpression pattern(const QString& text)
{
    return QRegularExpression(text, QRegularExpression::CaseInsensitiveOption | QRegularExpression::MultilineOption |
                                        QRegularExpression::UseUnicodePropertiesOption);
}

/// Returns the link without the punctuation of the sentence around it.
QString bareLink(const QString& text)
{
    // The last character can't be closing punctuation, so the match backs up: a link followed by
    // ")." ends before the bracket.
    static const QRegularExpression link = pattern(uR"(https?://[^\s<>"'“”‘’«»]*[^\s<>"'“”‘’«».,;:!?)\]}])"_s);
    return link.match(text).captured();
}

QString meetingLinkIn(const QString& text)
{
    // The order decides which link wins if an email has several: a Zoom link is taken even if a
    // Teams link comes first in the text.
    static const QRegularExpression services[] = {
        pattern(uR"(https?://[\w.-]*zoom\.us/j/\d+\S*)"_s),
        pattern(uR"(https?://meet\.google\.com/[\w-]+)"_s),
        pattern(uR"(https?://teams\.microsoft\.com/(l/meetup-join|meet)/\S+)"_s),
    };
    for (const QRegularExpression& service : services) {
        if (const QRegularExpressionMatch match = service.match(text); match.hasMatch())
            return bareLink(match.captured());
    }
    return {};
}

QStringList addressesIn(const QString& text)
{
    // Without the look-behind, the search in a long word would start again at each of its letters.
    static const QRegularExpression address(uR"((?<![\w.%+-])[\w.%+-]+@[A-Za-z0-9.-]+\.[A-Za-z]{2,})"_s);
    QStringList addresses;
    for (const QRegularExpressionMatch& match : address.globalMatch(text))
        addresses << match.captured();
    return addresses;
}

QString senderIn(const QString& text)
{
    static const QRegularExpression line = pattern(uR"(^\h*From:(.*))"_s);
    // Without a "From:" line, this is empty, and `regexExtract` then drops the field.
    const QString sender = line.match(text).captured(1).trimmed();
    // A display name can contain another address.
    return addressesIn(sender.section(u'<', -1)).value(0, sender);
}

QString subjectIn(const QString& text)
{
    static const QRegularExpression line = pattern(uR"(^\h*(?:Subject|Re):(.*))"_s);
    // "Subject: Re: Lunch" is captured as " Re: Lunch" and becomes "Lunch".
    return line.match(text).captured(1).remove(u"Subject: "_s).remove(u"Re: "_s).trimmed();
}

Task<std::optional<ExtractedFields>> aiExtract(QString text, std::chrono::milliseconds limit)
{
    const QString prompt = TextTemplate(u":/workflows/extraction.txt"_s)
                               .fill({{u"today"_s, promptDate(QDate::currentDate())}, {u"email"_s, text}});
    // Errors aren't caught here. They reach `extract`, which then goes on with the patterns.
    co_return AIContentExtractor::parseJSONResponse(co_await CurrentAIService::shared().get()->formatText(
        prompt, {.appName = u"Quorin"_s, .appType = TextFormat::rawPrompt}, {}, limit));
}
} // namespace

Task<std::optional<ExtractedFields>> AIContentExtractor::extract(QString text, std::chrono::milliseconds limit)
{
    const ExtractedFields patternFields = regexExtract(text);
    // If the patterns found no time, this reads an empty string and gives an invalid start that
    // isn't in another zone.
    const MeetingTime timeInText = MeetingTime::read(patternFields[u"dateTime"_s]);
    ExtractedFields fields;
    try {
        if (CurrentAIService::shared().isAvailable()) {
            const std::optional<ExtractedFields> aiFields = co_await aiExtract(text, limit);
            // The model's "no meeting" is final, even if the patterns found something.
            if (!aiFields)
                co_return std::nullopt;
            fields = *aiFields;
            logLine(u"[Quorin-Workflow] AI extraction returned keys: "_s + TriggerKey::keysForLog(fields));
        }
    } catch (const Error& error) {
        // `fields` is still empty if the request failed, so the loop below takes over all pattern
        // values.
        logLine(u"[Quorin-Workflow] AI extraction failed, using regex only: %1"_s.arg(kindForLog(error)));
    }

    // The example in the prompt doesn't have a time zone. So the model only copies the hour of "3 PM EST", which would
    // then be taken for local time.
    if (timeInText.isInOtherZone && timeInText.start == MeetingTime::read(fields.value(u"dateTime"_s)).start)
        fields.remove(u"dateTime"_s);
    // This also restores a time that was removed above, now in the words of the email. "January 15
    // at 3 PM EST" keeps its zone that way, while the model's bare 15:00 would have lost it.
    for (const auto& [field, value] : patternFields.asKeyValueRange()) {
        if (!fields.contains(field)) {
            fields.insert(field, value);
            logLine(u"[Quorin-Workflow] Regex filled missing field '%1'"_s.arg(field));
        }
    }
    logLine(u"[Quorin-Workflow] Final extraction result keys: "_s + TriggerKey::keysForLog(fields));
    co_return fields;
}

std::optional<ExtractedFields> AIContentExtractor::parseJSONResponse(const QString& reply)
{
    const QJsonObject json = objectIn(reply);
    // The detour through QVariant accepts both the boolean false and the string "false". If the
    // key is missing, the email counts as a meeting.
    if (json[u"isMeeting"].toVariant().toString() == u"false")
        return {};

    // Only take the fields that were asked for. A field such as "link" or "messageIndex" would replace what Quorin
    // found itself.
    ExtractedFields fields;
    // A value that isn't a JSON string, such as a list of attendees, becomes empty here and is
    // dropped below.
    for (const QString& field :
         u"dateTime endDate title attendees meetingLink sender subject location notes"_s.split(u' '))
        fields.insert(field, json[field].toString().trimmed());
    // Drops times that are past, have no clear hour or name another zone. For `dateTime`,
    // `extract` can then use the pattern's value.
    for (const QString& field : {u"dateTime"_s, u"endDate"_s}) {
        if (!MeetingTime::read(fields[field]).isCertain)
            fields.remove(field);
    }
    // Text without a link, such as "none", becomes empty.
    fields[u"meetingLink"_s] = bareLink(fields[u"meetingLink"_s]);
    // This has to come last, because the steps above leave empty values behind.
    fields.removeIf([](ExtractedFields::iterator field) { return field->isEmpty(); });
    return fields;
}

ExtractedFields AIContentExtractor::regexExtract(const QString& text)
{
    // `dateTime` holds the words as written, not necessarily an ISO time, so it has to go through
    // `MeetingTime::read`. The subject line also serves as the title. No pattern looks for an
    // `endDate`.
    ExtractedFields fields{{u"dateTime"_s, MeetingTime::find(text)},
                           {u"meetingLink"_s, meetingLinkIn(text)},
                           {u"title"_s, subjectIn(text)},
                           {u"subject"_s, subjectIn(text)},
                           {u"attendees"_s, addressesIn(text).join(u", "_s)},
                           {u"sender"_s, senderIn(text)}};
    fields.removeIf([](ExtractedFields::iterator field) { return field->isEmpty(); });
    return fields;
}

bool AIContentExtractor::isWebLink(const QString& text)
{
    const QUrl url(text);
    // QUrl returns the scheme in lower case, so "HTTPS" passes too. The host check rejects text
    // such as "https:".
    return (url.scheme() == u"http" || url.scheme() == u"https") && !url.host().isEmpty();
}
