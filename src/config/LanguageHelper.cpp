/*
 * Derives the language for answers from the first entry in the desktop's list of languages.
 * QLocale stands for an unknown or empty tag with its C locale, which each function treats as "no
 * language known".
 */
#include "config/LanguageHelper.h"

#include "config/Settings.h"
#include "platform/Desktop.h"

#include <QLocale>

using namespace Qt::StringLiterals;

namespace {
QString preferredLanguage()
{
    // Gives an empty string if the list is empty.
    return Desktop::shared().preferredLanguages().value(0);
}
} // namespace

QString LanguageHelper::preferredLanguageCode()
{
    const QLocale::Language language = QLocale(preferredLanguage()).language();
    return language == QLocale::C ? u"en"_s : QLocale::languageToCode(language);
}

QString LanguageHelper::englishName(const QString& languageTag)
{
    const QLocale locale(languageTag);
    if (locale.language() == QLocale::C)
        return {};
    // Asked for "Chinese", models write the simplified script.
    if (locale.script() == QLocale::TraditionalHanScript)
        return u"Traditional Chinese"_s;
    // Drops the region, so "pt-BR" and "pt-PT" both give "Portuguese".
    return QLocale::languageToString(locale.language());
}

QString LanguageHelper::responseLanguageInstruction()
{
    const QString english = u"English"_s;
    const QString preferred = englishName(preferredLanguage());
    // An unknown language is treated like English: there's no instruction, whatever the speech
    // setting is.
    if (preferred.isEmpty() || preferred == english)
        return {};
    // For "de-DE", this is "German", unless the user has chosen English speech recognition. Then
    // the answer is requested in English, too.
    const QString wanted = Settings::shared().useEnglishSpeechRecognition() ? english : preferred;
    return u"\n\nCRITICAL: Your entire response MUST be in "_s + wanted + u". Do not use any other language."_s;
}
