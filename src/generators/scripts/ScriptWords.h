#pragma once

#include "codegen/request/GenerationOptions.h"

#include <QStringList>

/// What tells code of a language from prose.
namespace ScriptWords {
QStringList lineStarts(ScriptLanguage language);
/// One of them stands in every script.
QStringList signs(ScriptLanguage language);
} // namespace ScriptWords
