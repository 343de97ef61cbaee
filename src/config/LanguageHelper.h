#pragma once

#include <QStringList>

/// The user's language, as the desktop tells it.
namespace LanguageHelper {
/// Language tags such as "de-DE", the most wanted first.
QStringList preferredLanguages();

/// "de"; "en" when the desktop names no language.
QString preferredLanguageCode();

/// "German" for "de" and for "de-DE"; empty for an unknown one.
QString englishName(const QString& languageTag);

/// Goes behind a prompt, so that the answer comes in the user's language. Empty for English, which models write anyway.
QString responseLanguageInstruction();
} // namespace LanguageHelper
