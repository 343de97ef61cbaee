#pragma once

#include "codegen/design/ProjectDesign.h"
#include "codegen/ProjectPart.h"

#include <QJsonObject>

/// The values for the skeletons, operation prompts, and fixed handlers of a Node.js file.
QJsonObject pieceValues(const ProjectDesign& design, const PlannedFile& file, const ProjectPart& part);
