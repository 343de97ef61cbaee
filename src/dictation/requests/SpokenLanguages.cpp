/*
 * Finds names of languages in a text in two ways. One runs a regular expression for each entry of
 * the table and keeps the positions, from which `findSpokenLanguage` picks a single match. The
 * other, `mentionsLanguage`, only answers yes or no: it looks up words in a set that is built on
 * the first call and also holds the names that ICU has for common languages.
 */
#include "dictation/requests/SpokenLanguages.h"

#include "base/text/Words.h"

#include <algorithm>
#include <QRegularExpression>
#include <QSet>
#include <tuple>
#include <unicode/uloc.h>

using namespace Qt::StringLiterals;

namespace {
/// What people call each language, as a regular expression. The first name is the one that Quorin shows.
constexpr QStringView languages[] = {
    u"English",
    u"Spanish|espanol|español",
    u"French|francais|français",
    u"German|deutsch",
    u"Italian|italiano",
    u"Portuguese|portugues|português",
    u"Russian|russkiy",
    u"Arabic",
    u"Hindi",
    u"Bengali|bangla",
    u"Urdu",
    u"Persian|farsi",
    u"Chinese",
    u"Chinese (Mandarin)|mandarin(?: chinese)?",
    u"Chinese (Cantonese)|cantonese(?: chinese)?",
    u"Japanese",
    u"Korean",
    u"Vietnamese",
    u"Thai",
    u"Burmese|myanmar",
    u"Khmer|cambodian",
    u"Lao|laotian",
    u"Tamil",
    u"Telugu",
    u"Marathi",
    u"Gujarati",
    u"Kannada",
    u"Malayalam",
    u"Punjabi",
    u"Nepali",
    u"Sinhala|sinhalese",
    u"Indonesian|bahasa indonesia",
    u"Malay|bahasa melayu",
    u"Filipino|tagalog",
    u"Cebuano",
    u"Dutch|nederlands",
    u"Swedish|svenska",
    u"Norwegian|norsk",
    u"Danish|dansk",
    u"Icelandic",
    u"Afrikaans",
    u"Yiddish",
    u"Catalan|català",
    u"Galician",
    u"Romanian|română",
    u"Polish|polski",
    u"Czech|čeština",
    u"Slovak|slovenčina",
    u"Ukrainian|українська",
    u"Bulgarian|български",
    u"Serbian|srpski",
    u"Croatian|hrvatski",
    u"Bosnian",
    u"Slovenian|slovene",
    u"Macedonian",
    u"Belarusian",
    u"Lithuanian",
    u"Latvian",
    u"Finnish|suomi",
    u"Hungarian|magyar",
    u"Estonian",
    u"Greek|ελληνικά",
    u"Turkish|türkçe",
    u"Albanian",
    u"Basque|euskara",
    u"Welsh|cymraeg",
    u"Irish|gaelic|gaeilge",
    u"Scottish Gaelic",
    u"Maltese",
    u"Hebrew|ivrit",
    u"Kurdish",
    u"Armenian",
    u"Georgian",
    u"Azerbaijani|azeri",
    u"Swahili|kiswahili",
    u"Amharic",
    u"Hausa",
    u"Yoruba",
    u"Igbo",
    u"Zulu",
    u"Xhosa",
    u"Somali",
    u"Kazakh",
    u"Uzbek",
    u"Turkmen",
    u"Tajik",
    u"Kyrgyz",
    u"Mongolian",
    u"Esperanto",
    u"Latin",
    u"Hawaiian",
    u"Maori",
    u"Samoan",
    u"Tongan",
    u"Fijian",
};

/// The names of these languages are recognized in each of these languages.
constexpr const char* mostSpokenLanguages[] = {"en", "de", "fr", "es", "it", "pt", "nl", "pl", "ru", "uk", "cs",
                                               "sv", "da", "nb", "fi", "tr", "ro", "hu", "el", "ar", "ja", "zh"};
} // namespace

QList<SpokenLanguage> findSpokenLanguages(const QString& text)
{
    QList<SpokenLanguage> found;
    for (const QStringView language : languages) {
        const QString name = language.toString().section(u'|', 0, 0);
        // Group 1 is the preposition and group 2 the name, so "to French" gives start 3, end 9,
        // and `isAskedFor`. The parentheses in "Chinese (Mandarin)" add a group of their own,
        // which has to come after these two for their numbers to hold.
        const QRegularExpression named(uR"((\b(?:to|into|in)\W+)?\b(%1)\b)"_s.arg(language),
                                       QRegularExpression::CaseInsensitiveOption |
                                           QRegularExpression::UseUnicodePropertiesOption);
        for (const QRegularExpressionMatch& match : named.globalMatch(text))
            found.append({name, match.capturedStart(2), match.capturedEnd(2), match.hasCaptured(1)});
    }
    // Until here, the matches are in the order of the table. They can overlap: "Mandarin Chinese"
    // gives Chinese (Mandarin) at 0 and Chinese at 9.
    std::ranges::sort(found, {}, &SpokenLanguage::start);
    return found;
}

std::optional<SpokenLanguage> findSpokenLanguage(const QString& text)
{
    const QList<SpokenLanguage> found = findSpokenLanguages(text);
    const auto best = std::ranges::max_element(found, {}, [](const SpokenLanguage& language) {
        // Being asked for outweighs any length, as false sorts before true. After that, the length
        // of the words in the text decides, not that of the shown name, so "Mandarin Chinese" wins
        // over the "Chinese" within it. In a tie, the first one is returned.
        return std::tuple(language.isAskedFor, language.end - language.start);
    });
    return best == found.end() ? std::nullopt : std::optional(*best);
}

bool mentionsLanguage(const QString& text)
{
    static const QSet<QString> names = [] {
        QStringList all;
        for (const QStringView language : languages)
            all << wordsIn(language.toString());
        for (const char* speaker : mostSpokenLanguages) {
            for (const char* language : mostSpokenLanguages) {
                char16_t name[64];
                // Has to be reset for each name, because ICU functions do nothing if they are
                // passed a failure.
                UErrorCode status = U_ZERO_ERROR;
                const int length = uloc_getDisplayLanguage(language, speaker, name, std::size(name), &status);
                // If a name doesn't fit, ICU returns the length it would need, which is more than
                // the array holds, so a failed call adds an empty string instead.
                all << QString::fromUtf16(name, U_SUCCESS(status) ? length : 0).toLower();
            }
        }
        return QSet(all.begin(), all.end());
    }();
    return std::ranges::any_of(wordsIn(text, 4), [](const QString& word) { return names.contains(word); });
}
