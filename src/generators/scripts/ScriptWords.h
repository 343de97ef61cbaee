#pragma once

#include "codegen/request/GenerationOptions.h"

#include <QStringList>

/// The words by which code in a language is recognized, and the names that a script's file can't have.
namespace ScriptWords {
QStringList lineStarts(ScriptLanguage language);
/// Every script contains at least one of these.
QStringList signs(ScriptLanguage language);
/// Modules that come with the language, but are looked for in the script's own folder first.
QStringList modules(ScriptLanguage language);
/// Other packages that scripts often import, also from their own folder first.
QStringList packages(ScriptLanguage language);
} // namespace ScriptWords
