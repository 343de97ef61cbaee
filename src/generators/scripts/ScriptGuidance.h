#pragma once

#include "codegen/request/GenerationOptions.h"

namespace ScriptGuidance {
/// A language's rules and idioms, for the prompt of a file that isn't a script itself. Has a section for each topic
/// that the purpose mentions.
QString getFrameworkGuidance(ScriptLanguage language, const QString& purpose);
} // namespace ScriptGuidance
