#include "dictation/requests/SpokenLanguages.h"

#include "base/text/Words.h"

#include <algorithm>
#include <QRegularExpression>
#include <QSet>
#include <tuple>
#include <unicode/uloc.h>

using namespace Qt::StringLiterals;

namespace {
struct Language
{
    QStringView name;
    QStringView spoken; ///< the English name, and often the language's own, as alternatives in a regular expression
};

constexpr Language languages[] = {
    {u"English", u"english"},
    {u"Spanish", u"spanish|espanol|español"},
    {u"French", u"french|francais|français"},
    {u"German", u"german|deutsch"},
    {u"Italian", u"italian|italiano"},
    {u"Portuguese", u"portuguese|portugues|português"},
    {u"Russian", u"russian|russkiy"},
    {u"Arabic", u"arabic"},
    {u"Hindi", u"hindi"},
    {u"Bengali", u"bengali|bangla"},
    {u"Urdu", u"urdu"},
    {u"Persian", u"persian|farsi"},
    {u"Chinese", u"chinese"},
    {u"Chinese (Mandarin)", u"mandarin(?: chinese)?"},
    {u"Chinese (Cantonese)", u"cantonese(?: chinese)?"},
    {u"Japanese", u"japanese"},
    {u"Korean", u"korean"},
    {u"Vietnamese", u"vietnamese"},
    {u"Thai", u"thai"},
    {u"Burmese", u"burmese|myanmar"},
    {u"Khmer", u"khmer|cambodian"},
    {u"Lao", u"lao|laotian"},
    {u"Tamil", u"tamil"},
    {u"Telugu", u"telugu"},
    {u"Marathi", u"marathi"},
    {u"Gujarati", u"gujarati"},
    {u"Kannada", u"kannada"},
    {u"Malayalam", u"malayalam"},
    {u"Punjabi", u"punjabi"},
    {u"Nepali", u"nepali"},
    {u"Sinhala", u"sinhala|sinhalese"},
    {u"Indonesian", u"indonesian|bahasa indonesia"},
    {u"Malay", u"malay|bahasa melayu"},
    {u"Filipino", u"filipino|tagalog"},
    {u"Cebuano", u"cebuano"},
    {u"Dutch", u"dutch|nederlands"},
    {u"Swedish", u"swedish|svenska"},
    {u"Norwegian", u"norwegian|norsk"},
    {u"Danish", u"danish|dansk"},
    {u"Icelandic", u"icelandic"},
    {u"Afrikaans", u"afrikaans"},
    {u"Yiddish", u"yiddish"},
    {u"Catalan", u"catalan|català"},
    {u"Galician", u"galician"},
    {u"Romanian", u"romanian|română"},
    {u"Polish", u"polish|polski"},
    {u"Czech", u"czech|čeština"},
    {u"Slovak", u"slovak|slovenčina"},
    {u"Ukrainian", u"ukrainian|українська"},
    {u"Bulgarian", u"bulgarian|български"},
    {u"Serbian", u"serbian|srpski"},
    {u"Croatian", u"croatian|hrvatski"},
    {u"Bosnian", u"bosnian"},
    {u"Slovenian", u"slovenian|slovene"},
    {u"Macedonian", u"macedonian"},
    {u"Belarusian", u"belarusian"},
    {u"Lithuanian", u"lithuanian"},
    {u"Latvian", u"latvian"},
    {u"Finnish", u"finnish|suomi"},
    {u"Hungarian", u"hungarian|magyar"},
    {u"Estonian", u"estonian"},
    {u"Greek", u"greek|ελληνικά"},
    {u"Turkish", u"turkish|türkçe"},
    {u"Albanian", u"albanian"},
    {u"Basque", u"basque|euskara"},
    {u"Welsh", u"welsh|cymraeg"},
    {u"Irish", u"irish|gaelic|gaeilge"},
    {u"Scottish Gaelic", u"scottish gaelic"},
    {u"Maltese", u"maltese"},
    {u"Hebrew", u"hebrew|ivrit"},
    {u"Kurdish", u"kurdish"},
    {u"Armenian", u"armenian"},
    {u"Georgian", u"georgian"},
    {u"Azerbaijani", u"azerbaijani|azeri"},
    {u"Swahili", u"swahili|kiswahili"},
    {u"Amharic", u"amharic"},
    {u"Hausa", u"hausa"},
    {u"Yoruba", u"yoruba"},
    {u"Igbo", u"igbo"},
    {u"Zulu", u"zulu"},
    {u"Xhosa", u"xhosa"},
    {u"Somali", u"somali"},
    {u"Kazakh", u"kazakh"},
    {u"Uzbek", u"uzbek"},
    {u"Turkmen", u"turkmen"},
    {u"Tajik", u"tajik"},
    {u"Kyrgyz", u"kyrgyz"},
    {u"Mongolian", u"mongolian"},
    {u"Esperanto", u"esperanto"},
    {u"Latin", u"latin"},
    {u"Hawaiian", u"hawaiian"},
    {u"Maori", u"maori"},
    {u"Samoan", u"samoan"},
    {u"Tongan", u"tongan"},
    {u"Fijian", u"fijian"},
};

/// The names of these languages are recognized in each of these languages.
constexpr const char* mostSpokenLanguages[] = {"en", "de", "fr", "es", "it", "pt", "nl", "pl", "ru", "uk", "cs",
                                               "sv", "da", "nb", "fi", "tr", "ro", "hu", "el", "ar", "ja", "zh"};
} // namespace

QList<SpokenLanguage> findSpokenLanguages(const QString& text)
{
    QList<SpokenLanguage> found;
    for (const Language& language : languages) {
        const QRegularExpression named(uR"((\b(?:to|into|in)\W+)?\b(%1)\b)"_s.arg(language.spoken),
                                       QRegularExpression::CaseInsensitiveOption |
                                           QRegularExpression::UseUnicodePropertiesOption);
        for (const QRegularExpressionMatch& match : named.globalMatch(text))
            found.append(
                {language.name.toString(), match.capturedStart(2), match.capturedEnd(2), match.hasCaptured(1)});
    }
    std::ranges::sort(found, {}, &SpokenLanguage::start);
    return found;
}

std::optional<SpokenLanguage> findSpokenLanguage(const QString& text)
{
    const QList<SpokenLanguage> found = findSpokenLanguages(text);
    const auto best = std::ranges::max_element(found, {}, [](const SpokenLanguage& language) {
        return std::tuple(language.isAskedFor, language.end - language.start);
    });
    return best == found.end() ? std::nullopt : std::optional(*best);
}

bool mentionsLanguage(const QString& text)
{
    static const QSet<QString> names = [] {
        QStringList all;
        for (const Language& language : languages)
            all << wordsIn(language.spoken.toString());
        for (const char* speaker : mostSpokenLanguages) {
            for (const char* language : mostSpokenLanguages) {
                char16_t name[64];
                UErrorCode status = U_ZERO_ERROR;
                const int length = uloc_getDisplayLanguage(language, speaker, name, std::size(name), &status);
                all << QString::fromUtf16(name, U_SUCCESS(status) ? length : 0).toLower();
            }
        }
        return QSet(all.begin(), all.end());
    }();
    return std::ranges::any_of(wordsIn(text, 4), [](const QString& word) { return names.contains(word); });
}
