/*
 * Finds the words in an email that say when a meeting is, and turns such words into a date and
 * time. `find` returns them as written, and `read` interprets them later with the same two
 * patterns, ISO times before written-out ones. `dayOf`, `hourOf` and `read` get their parts from
 * the named groups in `writtenOutTime`, so the names must stay in step. A time that is ambiguous,
 * past or in another zone still gives a start, but isn't certain.
 */
#include "workflows/extraction/MeetingTime.h"

#include "workflows/extraction/QuotedMail.h"

#include <QRegularExpression>
#include <QTimeZone>

using namespace Qt::StringLiterals;

namespace {
QRegularExpressionMatch isoTimeIn(const QString& text)
{
    // Ignoring case also admits "t" and "z", which `read` turns into capitals before parsing.
    static const QRegularExpression pattern(uR"(\d{4}-\d\d-\d\dT\d\d:\d\d(:\d\d(\.\d+)?)?(Z|[+-]\d\d:?\d\d)?)"_s,
                                            QRegularExpression::CaseInsensitiveOption);
    return pattern.match(text);
}

/// Matches times like "January 15 at 3 PM", "15 January 2025, 15:00", and "Jan 15, 2025 ⋅ 3:30 – 4:30pm (CET)".
const QRegularExpression& writtenOutTime()
{
    // The look-aheads decide what a number means. In "May 3 pm", 3 is an hour, so it isn't taken
    // as the day. In "2 May 15", the day is 15, because a plain number after the month belongs to
    // it. A number after the date is an hour only if it has minutes, or if am or pm follows it or
    // the end of its range: "Jan 15, 20 people" has no hour, but "3 – 4:30pm" does. The zone group
    // takes any words in brackets or after a capital letter, so `read` has to check them.
    static const QRegularExpression pattern(uR"(
        (?(DEFINE) (?<monthName> jan(uary)? | feb(ruary)? | mar(ch)? | apr(il)? | may | june? | july? | aug(ust)?
                               | sep(t|tember)? | oct(ober)? | nov(ember)? | dec(ember)? ) )
        \b (?: (?<month>(?&monthName)) \.? \s+ (?<day>\d{1,2}) (st|nd|rd|th)? \b (?! :\d | \h*[ap]m\b )
             | (?<![:.]) (?<dayFirst>\d{1,2}) (st|nd|rd|th|\.)? \h+ (?<monthLast>(?&monthName)) \b
               (?! \h+ \d{1,2} \b (?! :\d | \h*[ap]m\b ) ) )
        (?: ,? \s* (?<year>\d{4}) \b )?
        (?: [\s,⋅·]+ (?: (at|from) \s+ )?
            (?= \d{1,2} ( :\d\d | \h* ( ([-–]|to) \h* \d{1,2} (:\d\d)? \h* )? [ap]\.?m\b ) )
            (?<hour>\d{1,2}) (?: :(?<minute>\d\d) )? (?: \h* (?<half>[ap])\.?m\b )?
            (?: \h* ([-–]|to) \h* (?<endHour>\d{1,2}) (:\d\d)? (?: \h* (?<endHalf>[ap])\.?m\b )? )?
            (?: \h+ (?<zone> \( [^)\n]{1,60} \) | (?-i:\p{Lu}) [^\n]{1,60} ) )? )?
        )"_s,
                                            QRegularExpression::CaseInsensitiveOption |
                                                QRegularExpression::ExtendedPatternSyntaxOption |
                                                QRegularExpression::UseUnicodePropertiesOption);
    return pattern;
}

QDate dayOf(const QRegularExpressionMatch& match, QDate today)
{
    static const QStringList months = u"jan feb mar apr may jun jul aug sep oct nov dec"_s.split(u' ');
    // Only one of the two month groups is filled, so joining them gives the one that matched.
    // "Sept" is cut to "sep", at index 8, which makes month 9. The day works the same way.
    const int month =
        int(months.indexOf((match.captured(u"month") + match.captured(u"monthLast")).left(3).toLower())) + 1;
    const int day = (match.captured(u"day") + match.captured(u"dayFirst")).toInt();
    // A given year is used as it is, even if the date is past.
    if (match.hasCaptured(u"year"))
        return {match.captured(u"year").toInt(), month, day};
    for (int year = today.year(); year <= today.year() + 8; ++year) { // February 29 can be up to eight years away
        // Today still counts. On March 20, "March 5" means next year, but "March 20" means today.
        if (const QDate date(year, month, day); date.isValid() && date >= today)
            return date;
    }
    // Reached for days that don't exist, such as April 31.
    return {};
}

QTime hourOf(const QRegularExpressionMatch& match)
{
    const int hour = match.captured(u"hour").toInt();
    const int minute = match.captured(u"minute").toInt();
    const QString half = (match.captured(u"half") + match.captured(u"endHalf")).left(1).toLower();
    // "15:00" and "03:30" are taken as 24-hour times. Text without an hour also ends here with an
    // invalid time.
    if (half.isEmpty()) // "3:30" may be AM or PM
        return match.capturedLength(u"hour") == 2 ? QTime(hour, minute) : QTime();
    if (hour > 12)
        return {hour, minute};
    // If only the end has am or pm, the start shares it unless the range passes noon. "3 – 4:30pm"
    // starts at 15:00, but "11 – 1pm" starts at 11:00, because 11 is greater than 1.
    const bool crossesNoon = !match.hasCaptured(u"half") && hour % 12 > match.captured(u"endHour").toInt() % 12;
    // The remainder turns 12 into 0, so 12 AM is 0:00 and 12 PM is 12:00.
    return {hour % 12 + ((half == u"p") != crossesNoon ? 12 : 0), minute};
}

QString cityOf(const QByteArray& zoneId)
{
    // "America/New_York" becomes "New York".
    return QString::fromUtf8(zoneId).section(u'/', -1).replace(u'_', u' ');
}

/// Words after a time can also be "Room 4", or the next sentence.
bool containsTimeZone(const QString& text)
{
    // Case matters here: "EST" and "PT" match, but "at" doesn't.
    static const QRegularExpression zoneName(uR"(\b([A-Z]{1,4}T|UTC|MSK|Time|Eastern|Central|Mountain|Pacific)\b)"_s);
    // IDs without a slash, such as "UTC", don't name a city.
    return text.contains(zoneName) || std::ranges::any_of(QTimeZone::availableTimeZoneIds(), [&](const QByteArray& id) {
               return id.contains('/') && text.contains(cityOf(id));
           });
}

/// Invitations name a time zone by its abbreviation, a city, its long name, or its standard-time offset.
bool isLocalZone(const QString& zone, const QDateTime& at)
{
    const QTimeZone localZone = QTimeZone::systemTimeZone();
    // The abbreviation depends on the date, because daylight saving time changes it. Without "
    // Standard", "Pacific Standard Time" becomes "Pacific Time", the form used all year.
    const QStringList names{
        at.timeZoneAbbreviation(), cityOf(localZone.id()),
        localZone.displayName(QTimeZone::StandardTime, QTimeZone::LongName, QLocale::English).remove(u" Standard"_s),
        QString::fromUtf8(QTimeZone(localZone.standardTimeOffset(at)).id())};
    return std::ranges::any_of(names, [&](const QString& name) {
        // An empty name would match at any word. The look-ahead keeps a local "GMT" from matching
        // "GMT+2".
        return !name.isEmpty() &&
               zone.contains(QRegularExpression(uR"(\b%1\b(?![+-]\d))"_s.arg(QRegularExpression::escape(name))));
    });
}
} // namespace

QString MeetingTime::find(const QString& mail)
{
    // Otherwise the date of a quoted email could be taken for the meeting's.
    const QString text = QuotedMail::withoutQuotes(mail);
    if (const QRegularExpressionMatch iso = isoTimeIn(text); iso.hasMatch())
        return iso.captured();
    // A date with an hour wins over an earlier one without.
    for (const QRegularExpressionMatch& match : writtenOutTime().globalMatch(text)) {
        if (match.hasCaptured(u"hour"))
            return match.captured();
    }
    return writtenOutTime().match(text).captured();
}

MeetingTime MeetingTime::read(const QString& text, const QDateTime& now)
{
    if (const QRegularExpressionMatch iso = isoTimeIn(text); iso.hasMatch()) {
        const QDateTime start = QDateTime::fromString(iso.captured().toUpper(), Qt::ISODateWithMs);
        // An ISO offset is part of the parsed time, so the zone needs no further check.
        return {start, start.isValid() && start >= now};
    }
    const QRegularExpressionMatch match = writtenOutTime().match(text);
    const QDate day = match.hasMatch() ? dayOf(match, now.date()) : QDate();
    if (!day.isValid())
        return {};
    const QTime hour = hourOf(match);
    // The day is known but the hour isn't, so 9:00 stands in and the result isn't certain.
    if (!hour.isValid())
        return {QDateTime(day, QTime(9, 0))};
    const QDateTime start(day, hour);
    const QString zone = match.captured(u"zone");
    // Words after the time count as another zone only if they aren't the local one and do look
    // like a zone. "Room 4" doesn't, so the time stays local.
    const bool isElsewhere = !zone.isEmpty() && !isLocalZone(zone, start) && containsTimeZone(zone);
    return {start, start.isValid() && start >= now && !isElsewhere, isElsewhere};
}
