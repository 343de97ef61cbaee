#pragma once

#include "codegen/request/GenerationOptions.h"

#include <QString>

namespace ScriptReplies {
/// Why a cleaned reply can't be a complete script in this language. Empty if it can.
QString rejection(const QString& reply, ScriptLanguage language);
} // namespace ScriptReplies
