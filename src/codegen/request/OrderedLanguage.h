#pragma once

#include "base/Task.h"
#include "codegen/request/GenerationOptions.h"

struct GenerationRun;

/// The language that an order for a script wants it in; nothing when that can't be told.
std::optional<ScriptLanguage> orderedLanguage(const QString& order);
/// The same where nobody looks at the guess, and a script may be in use: if the order names another language than the
/// request has, the model says whether the script is meant. "Also count the files in Python" changes none.
Task<ScriptLanguage> orderedLanguage(std::shared_ptr<GenerationRun> run);
