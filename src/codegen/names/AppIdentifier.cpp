/*
 * Derives names for packages, npm projects and bundles from an app's display name. `packageName`
 * chains the helpers: `toLatin` spells out foreign letters, `ascii` drops what's left outside
 * ASCII, and `usable` handles digits and keywords. `npmName` works on its own and doesn't
 * transliterate.
 */
#include "codegen/names/AppIdentifier.h"

#include "codegen/names/JavaKeywords.h"

#include <memory>
#include <QRegularExpression>
#include <unicode/utrans.h>

using namespace Qt::StringLiterals;

QString AppIdentifier::ascii(const QString& appName)
{
    // Decomposition splits "é" into "e" and a combining accent, and the accent is then dropped as
    // a character above "~".
    return appName.normalized(QString::NormalizationForm_KD).removeIf([](QChar character) { return character > u'~'; });
}

QString AppIdentifier::toLatin(const QString& appName)
{
    static const QRegularExpression foreignLetter(uR"((?!\p{Latin})\p{L})"_s,
                                                  QRegularExpression::UseUnicodePropertiesOption);
    // Names in Latin letters keep their accents. One foreign letter is enough to convert the whole
    // name, accents included.
    if (!appName.contains(foreignLetter))
        return appName;
    UErrorCode status = U_ZERO_ERROR;
    const std::unique_ptr<UTransliterator, decltype(&utrans_close)> writer(
        utrans_openU(u"Any-Latin; Latin-ASCII", -1, UTRANS_FORWARD, nullptr, 0, nullptr, &status), &utrans_close);
    if (U_FAILURE(status))
        return appName;
    std::u16string text = appName.toStdU16String();
    // Taken before the buffer grows, or the padding would count as text. ICU then updates it to
    // the length of the result. If 16 times the space isn't enough, the status is a failure and
    // the name stays as it is.
    int32_t length = int32_t(text.size());
    int32_t end = length;
    text.resize(text.size() * 16); // one character can become a long word
    utrans_transUChars(writer.get(), text.data(), &length, int32_t(text.size()), 0, &end, &status);
    return U_FAILURE(status) ? appName : QString::fromUtf16(text.data(), length);
}

QString AppIdentifier::usable(const QString& identifier, const QStringList& keywords, const QString& affix)
{
    if (identifier.isEmpty() || identifier.front().isDigit())
        return affix + identifier;
    return (javaKeywords() + keywords).contains(identifier, Qt::CaseInsensitive) ? identifier + affix : identifier;
}

QString AppIdentifier::packageName(const QString& appName, const QStringList& keywords)
{
    static const QRegularExpression gap(u"[ -]"_s);
    static const QRegularExpression invalidCharacters(u"[^a-z0-9_]"_s);
    static const QRegularExpression leadingGaps(u"^_+"_s);
    // The order matters: capitals and gaps would be removed as invalid if they weren't converted
    // first, and removing characters can expose a gap. "!-Go" becomes "!_go", "_go" and then "go".
    return usable(ascii(toLatin(appName)).toLower().replace(gap, u"_"_s).remove(invalidCharacters).remove(leadingGaps),
                  keywords);
}

QString AppIdentifier::npmName(const QString& appName)
{
    static const QRegularExpression marks(uR"(\p{M})"_s);
    static const QRegularExpression others(u"[^a-z0-9]+"_s);
    // Marks must go before the split, or "Céline" would become ce-line.
    const QString plain = appName.normalized(QString::NormalizationForm_KD).remove(marks).toLower();
    const QString name = plain.split(others, Qt::SkipEmptyParts).join(u'-');
    return name.isEmpty() ? u"app"_s : name;
}

bool AppIdentifier::isBundleId(const QString& text)
{
    // `\z` also rejects a newline at the end, which `$` would allow. Empty segments, as in
    // "com..app", don't match.
    static const QRegularExpression form(uR"(\A[\w-]+(\.[\w-]+)*\z)"_s);
    return text.contains(form);
}
