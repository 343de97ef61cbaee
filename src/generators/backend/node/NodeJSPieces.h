#pragma once

#include "codegen/design/ProjectDesign.h"
#include "codegen/files/Decomposition.h"
#include "codegen/ProjectPart.h"

/// The Node.js files that can be written as a skeleton and operations.
namespace NodeJSPieces {
enum class DecomposableFileType { route, database, server, model, swagger, none };

/// The type of a file without a template, according to its role or else to words in its path.
DecomposableFileType getDecomposableFileType(const PlannedFile& file);

/// How to write the file in pieces. Returns nothing if the file doesn't have one of the types above.
std::optional<Decomposition> decomposition(const ProjectDesign& design, const PlannedFile& file,
                                           const ProjectPart& part);
} // namespace NodeJSPieces
