#pragma once

#include "codegen/GenerationRun.h"

/// What a run tells the user at the end.
namespace ClosingLines {
/// Files that this run removed or renamed.
QStringList aboutReplacedFiles(const GenerationRun& run);
/// What's missing, and how to go on.
QStringList aboutResult(const GenerationRun& run);
} // namespace ClosingLines
