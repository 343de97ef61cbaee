#pragma once

#include "generators/mobile/repair/ScannedCode.h"

/// What later prompts are told of a Swift file.
namespace SwiftSummaries {
/// "TaskItem { id: UUID, notes: String? }"; empty without a type that has properties.
QString extractModelInterface(const ScannedCode& source);
/// The signatures of the methods that views can call.
QString extractServiceInterface(const ScannedCode& source);
} // namespace SwiftSummaries
