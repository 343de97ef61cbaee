#pragma once

#include "codegen/request/GenerationOptions.h"

#include <QString>

namespace ScriptReplies {
/// Why a cleaned reply can't be a whole script of the language; empty when it can.
QString rejection(const QString& reply, ScriptLanguage language);
} // namespace ScriptReplies
