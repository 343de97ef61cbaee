#pragma once

#include "generators/mobile/repair/ScannedCode.h"

/// What later prompts say about a Swift file.
namespace SwiftSummaries {
/// "TaskItem { id: UUID, notes: String? }". Empty if no type has properties.
QString extractModelInterface(const ScannedCode& source);
/// The signatures of the methods that views can call.
QString extractServiceInterface(const ScannedCode& source);
} // namespace SwiftSummaries
