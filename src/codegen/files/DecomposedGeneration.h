#pragma once

#include "codegen/files/Decomposition.h"
#include "codegen/files/FileRequest.h"

/// The text that the model's skeleton and operations make; nothing when they make no whole file, as with a marker left.
/// Throws what the request for the skeleton throws, and what ends the run.
Task<std::optional<QString>> generateDecomposedBackendFile(FileRequest file, Decomposition pieces);
