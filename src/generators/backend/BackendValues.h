#pragma once

#include "codegen/design/ProjectDesign.h"
#include "codegen/files/plan/PlannedFile.h"

#include <QJsonObject>

/// The values for the templates and prompts of all backends.
namespace BackendValues {
/// `app`, `backend`, `database`, `entities`, `hasDataModel`, `requirements`, and `modelDesign`.
QJsonObject of(const ProjectDesign& design);

/// Adds the `models` and `routes` among these files to a design's values.
QJsonObject withFiles(QJsonObject values, const ProjectDesign& design, const QList<PlannedFile>& files);

QJsonArray pathsOf(const QList<PlannedFile>& files);
} // namespace BackendValues
