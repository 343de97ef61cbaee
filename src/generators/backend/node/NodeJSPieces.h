#pragma once

#include "codegen/design/ProjectDesign.h"
#include "codegen/files/Decomposition.h"
#include "codegen/ProjectPart.h"

/// The Node.js files that can be written as a skeleton and operations.
namespace NodeJSPieces {
enum class DecomposableFileType { route, database, server, model, swagger, none };

/// For a file that no template writes: by its role, and without one by the words of its path.
DecomposableFileType getDecomposableFileType(const PlannedFile& file);

/// Nothing for a file without a kind.
std::optional<Decomposition> decomposition(const ProjectDesign& design, const PlannedFile& file,
                                           const ProjectPart& part);
} // namespace NodeJSPieces
