#include "config/LanguageHelper.h"

#include "config/Settings.h"

#include <QLocale>

using namespace Qt::StringLiterals;

QStringList LanguageHelper::preferredLanguages()
{
    return QLocale::system().uiLanguages();
}

QString LanguageHelper::preferredLanguageCode()
{
    const QLocale::Language language = QLocale(preferredLanguages().value(0)).language();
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
    return QLocale::languageToString(locale.language());
}

QString LanguageHelper::responseLanguageInstruction()
{
    const QString english = u"English"_s;
    const QString preferred = englishName(preferredLanguages().value(0));
    if (preferred.isEmpty() || preferred == english)
        return {};
    const QString wanted = Settings::shared().useEnglishSpeechRecognition() ? english : preferred;
    return u"\n\nCRITICAL: Your entire response MUST be in "_s + wanted + u". Do not use any other language."_s;
}
