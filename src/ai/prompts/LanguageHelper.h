#pragma once

#include <QString>

/// The user's preferred language, which is also the one that models answer in.
namespace LanguageHelper {
/// "de", or "en" if the desktop doesn't specify a language.
QString preferredLanguageCode();

/// "German" for "de" and "de-DE". Empty if the language is unknown.
QString englishName(const QString& languageTag);

/// "German", or "English" if the desktop doesn't specify a language.
QString preferredLanguage();

/// Part of every prompt with a question from the user. The question may be in a different language from their desktop,
/// their voice, and the text that it's about.
inline constexpr QStringView languageInstruction =
    u"Answer in the language of the question, unless it asks for another. A text that you change keeps its language.";
} // namespace LanguageHelper
