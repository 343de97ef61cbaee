#pragma once

#include "generators/mobile/repair/ScannedCode.h"

/// What later prompts are told of a Dart file. A model or service without members has an empty summary.
namespace DartSummaries {
/// "Note { id: String, due: DateTime? }"
QString extractModelInterface(const ScannedCode& source, const QString& className);
/// The static methods, one a line: "static void saveNote(Note)".
QString extractServiceInterface(const ScannedCode& source, const QString& className);
/// What its constructor requires: "NoteScreen({required Note note})".
QString extractScreenInterface(const ScannedCode& source, const QString& className);
} // namespace DartSummaries
