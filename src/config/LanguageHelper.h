#pragma once

#include <QString>

/// The language that the user likes most.
namespace LanguageHelper {
/// "de"; "en" when the desktop names no language.
QString preferredLanguageCode();

/// "German" for "de" and for "de-DE"; empty for an unknown one.
QString englishName(const QString& languageTag);

/// Goes behind a prompt, so that the answer comes in the user's language. Empty for English, which models write anyway.
QString responseLanguageInstruction();
} // namespace LanguageHelper
