#pragma once

#include "codegen/design/ProjectDesign.h"
#include "codegen/ProjectPart.h"

#include <QJsonObject>

/// What the skeletons, operation prompts and fixed handlers of a Node.js file are filled with.
QJsonObject pieceValues(const ProjectDesign& design, const PlannedFile& file, const ProjectPart& part);
