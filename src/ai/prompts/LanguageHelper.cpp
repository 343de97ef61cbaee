/*
 * Turns the first of the desktop's preferred languages into a code or an English name for prompts,
 * and falls back to English if Qt doesn't recognize it.
 */
#include "ai/prompts/LanguageHelper.h"

#include "platform/Desktop.h"

#include <QLocale>

using namespace Qt::StringLiterals;

QString LanguageHelper::preferredLanguageCode()
{
    const QLocale::Language language = QLocale(Desktop::shared().preferredLanguages().value(0)).language();
    return language == QLocale::C ? u"en"_s : QLocale::languageToCode(language);
}

QString LanguageHelper::englishName(const QString& languageTag)
{
    // QLocale adds the likely script if the tag has none, so "zh-TW" is recognized as traditional
    // just like "zh-Hant". An unknown tag becomes the C locale.
    const QLocale locale(languageTag);
    if (locale.language() == QLocale::C)
        return {};
    // If asked for "Chinese", models write simplified characters, so name the traditional ones.
    if (locale.script() == QLocale::TraditionalHanScript)
        return u"Traditional Chinese"_s;
    return QLocale::languageToString(locale.language());
}

QString LanguageHelper::preferredLanguage()
{
    const QString name = englishName(Desktop::shared().preferredLanguages().value(0));
    return name.isEmpty() ? u"English"_s : name;
}
