#pragma once

#include "codegen/files/Decomposition.h"
#include "codegen/files/FileRequest.h"

/// Assembles a file from the model's skeleton and operations. Returns nothing if that doesn't make a whole file, for
/// example because a marker is left over. Throws if the request for the skeleton fails, or if the run has to end.
Task<std::optional<QString>> generateDecomposedBackendFile(FileRequest file, Decomposition pieces);
