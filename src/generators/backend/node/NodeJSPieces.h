#pragma once

#include "codegen/design/ProjectDesign.h"
#include "codegen/files/Decomposition.h"
#include "codegen/ProjectPart.h"

/// The Node.js files that can be written as a skeleton and operations.
namespace NodeJSPieces {
enum class DecomposableFileType { route, database, server, model, swagger, none };

/// For a file without a template. The type follows from its role or else from words in its path.
DecomposableFileType getDecomposableFileType(const PlannedFile& file);

/// Returns nothing if the file doesn't have such a type.
std::optional<Decomposition> decomposition(const ProjectDesign& design, const PlannedFile& file,
                                           const ProjectPart& part);
} // namespace NodeJSPieces
