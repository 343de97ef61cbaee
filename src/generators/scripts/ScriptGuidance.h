#pragma once

#include "codegen/request/GenerationOptions.h"

namespace ScriptGuidance {
/// The rules and idioms of a language for the prompt of a file that is no script itself, with a section for each topic
/// that the purpose mentions.
QString getFrameworkGuidance(ScriptLanguage language, const QString& purpose);
} // namespace ScriptGuidance
