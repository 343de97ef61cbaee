#pragma once

#include "codegen/request/GenerationOptions.h"

/// The language that an order for a script wants it in; nothing when that can't be told.
std::optional<ScriptLanguage> orderedLanguage(const QString& order);
