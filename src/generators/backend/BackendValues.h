#pragma once

#include "codegen/design/ProjectDesign.h"
#include "codegen/files/plan/PlannedFile.h"

#include <QJsonObject>

/// What the templates and prompts of all backends are filled with.
namespace BackendValues {
/// `app`, `backend`, `database`, `entities`, `hasDataModel`, `requirements` and `modelDesign`.
QJsonObject of(const ProjectDesign& design);

/// The values of a design with the `models` and `routes` among these files.
QJsonObject withFiles(QJsonObject values, const ProjectDesign& design, const QList<PlannedFile>& files);

QJsonArray pathsOf(const QList<PlannedFile>& files);
} // namespace BackendValues
