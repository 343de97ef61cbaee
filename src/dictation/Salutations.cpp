/*
 * Matches text against regular expressions to find a letter's greeting or closing, and rewrites
 * spoken ones as typed. One builder makes both greeting patterns, which differ only in what may
 * follow the name. Each pattern is built once, on first use.
 */
#include "dictation/Salutations.h"

#include "base/text/Courtesies.h"

#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {
constexpr auto options = QRegularExpression::UseUnicodePropertiesOption;
constexpr QStringView name =
    uR"((?!I\b)(?:(?:Mr|Mrs|Ms|Dr|Prof)\.? |mister |\p{Lu}[\p{L}'’-]+ ){0,2}\p{Lu}[\p{L}'’-]+)";

/// The greeting of a letter, up to this end.
QRegularExpression greetingBefore(QStringView end)
{
    // Only the greeting word ignores case: "hi Tom" matches, "hi tom" doesn't.
    return QRegularExpression(
        uR"(^((?i:dear|hi|hello|hey|good (?:morning|afternoon|evening))),? )"
        uR"((%1|all|both|colleagues|everybody|everyone|friends|neighbors|team|there)%2)"_s.arg(name, end),
        options);
}
} // namespace

QString withTypedSalutation(const QString& text)
{
    static const QRegularExpression greeting = greetingBefore(u"[.,]?$");
    static const QRegularExpression closing(uR"(^((?i:%1))(?:[.,]?|,? (%2)\.?)$)"_s.arg(signOffs, name), options);
    if (const QRegularExpressionMatch found = greeting.match(text); found.hasMatch())
        return found.captured(1) + u' ' + found.captured(2) + u',';
    if (const QRegularExpressionMatch found = closing.match(text); found.hasMatch())
        return found.captured(1) + (found.hasCaptured(2) ? u",\n"_s + found.captured(2) : u","_s);
    return text;
}

bool beginsWithGreeting(const QString& text)
{
    static const QRegularExpression greeting = greetingBefore(u"[.,]");
    return text.contains(greeting);
}

bool isCompleteEmail(const QString& text)
{
    static const QRegularExpression mail(
        uR"(^[^\n]{1,60}(?<![.?])\n\s*\n[\s\S]+\n\s*\n[^\n.?]{2,40}(?:\n[^\n]{1,40}){0,2}$)"_s);
    return text.contains(mail);
}

bool endsWithSalutation(const QString& text, bool isForLetter)
{
    static const QRegularExpression signedClosing(uR"(^\s*\S+(?: \S+){0,3},(?:\n[^\n.?!]{1,40}){1,2}$)"_s);
    // Without the multiline option, `^` is the start of the whole text, so a lone name needs a
    // line break before it: "\nTom" matches, "Tom" doesn't.
    static const QRegularExpression lastLines(
        uR"((?:^\s*\S+(?: \S+){0,3},|(?:^\s*|[.?。]\s*\n\s*)\n(?=\p{L})[^\n.?]{2,40}))"
        uR"((?:\n[^\n]{1,40}){0,2}$)"_s,
        options);
    // `lastLines` also fits a short last paragraph of other text, so it only counts for letters.
    return isCompleteEmail(text) || text.contains(signedClosing) || (isForLetter && text.contains(lastLines));
}
