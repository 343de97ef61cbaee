#pragma once

#include "codegen/request/GenerationOptions.h"

#include <QStringList>

/// The words that a language's code is known by, and those that it needs for itself.
namespace ScriptWords {
QStringList lineStarts(ScriptLanguage language);
/// One of them stands in every script.
QStringList signs(ScriptLanguage language);
/// What comes with the language but is looked for in the script's own folder first.
QStringList modules(ScriptLanguage language);
/// What scripts often import besides, from there first, too.
QStringList packages(ScriptLanguage language);
} // namespace ScriptWords
