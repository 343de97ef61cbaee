#pragma once

#include <QString>

/// The language that the user likes most, and in which models answer.
namespace LanguageHelper {
/// "de"; "en" when the desktop names no language.
QString preferredLanguageCode();

/// "German" for "de" and for "de-DE"; empty for an unknown one.
QString englishName(const QString& languageTag);

/// "German"; "English" when the desktop names no language.
QString preferredLanguage();

/// For each prompt with a question of the user, which may be in another language than their desktop, their voice, and
/// the text that it is about.
inline constexpr QStringView answerAsAsked =
    u"Answer in the language of the question, unless it asks for another. A text that you change keeps its language.";
} // namespace LanguageHelper
