/*
 * Looks up lists of words by language and kind in one JSON resource, which all four public
 * functions read through the same helper.
 */
#include "generators/scripts/ScriptWords.h"

#include "base/Files.h"
#include "base/Json.h"

#include <QJsonArray>

using namespace Qt::StringLiterals;

namespace {
QStringList words(ScriptLanguage language, QStringView kind)
{
    // Parsed on the first call and kept for later ones. A language or kind that the resource lacks
    // gives an empty list.
    static const QJsonObject all = Json::parseObject(readFile(u":/generators/scripts/words.json"_s));
    QStringList words;
    for (const QJsonValue& word : all[caseName(language)][kind].toArray())
        words << word.toString();
    return words;
}
} // namespace

QStringList ScriptWords::lineStarts(ScriptLanguage language)
{
    return words(language, u"lineStarts");
}

QStringList ScriptWords::signs(ScriptLanguage language)
{
    return words(language, u"signs");
}

QStringList ScriptWords::modules(ScriptLanguage language)
{
    return words(language, u"modules"_s);
}

QStringList ScriptWords::packages(ScriptLanguage language)
{
    return words(language, u"packages"_s);
}
