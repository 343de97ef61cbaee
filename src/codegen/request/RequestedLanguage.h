#pragma once

#include "base/Task.h"
#include "codegen/request/GenerationOptions.h"

struct GenerationRun;

/// The language that a request for a script asks for. Empty if the request doesn't name one.
std::optional<ScriptLanguage> requestedLanguage(const QString& request);
/// Does the same for a run in which nobody reviews the guess, and which may change an existing script. If the text
/// names a different language than the request's setting, the model decides whether the user wants the script in that
/// language. "Also count the files in Python" changes nothing.
Task<ScriptLanguage> requestedLanguage(std::shared_ptr<GenerationRun> run);
