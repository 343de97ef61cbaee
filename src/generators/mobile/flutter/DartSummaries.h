#pragma once

#include "generators/mobile/repair/ScannedCode.h"

/// What later prompts say about a Dart file. Empty for a model or service without members.
namespace DartSummaries {
/// "Note { id: String, due: DateTime? }"
QString extractModelInterface(const ScannedCode& source, const QString& className);
/// The static methods, one per line: "static void saveNote(Note)".
QString extractServiceInterface(const ScannedCode& source, const QString& className);
/// What the screen's constructor requires: "NoteScreen({required Note note})".
QString extractScreenInterface(const ScannedCode& source, const QString& className);
} // namespace DartSummaries
