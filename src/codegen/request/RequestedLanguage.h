#pragma once

#include "codegen/request/GenerationOptions.h"

/// The language that a request for a script asks for. Empty if the request doesn't name one.
std::optional<ScriptLanguage> requestedLanguage(const QString& request);
