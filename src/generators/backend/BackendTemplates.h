#pragma once

#include "codegen/design/ProjectDesign.h"
#include "codegen/files/plan/PlannedFile.h"

#include <QJsonObject>

/// The texts below resources/generators/backend. A language's file lies in the folder of a database, else in `files`;
/// a schema is the same for all languages.
namespace BackendTemplates {
/// The template of a planned file; empty when the model must write it.
QString nameFor(const ProjectDesign& design, const PlannedFile& file);
QString schemaName(const CodeGenerationRequest& request);

QString fill(const QString& name, const QJsonObject& values);
/// For one in the folder of the request's language.
QString fill(const CodeGenerationRequest& request, const QString& name, const QJsonObject& values);
} // namespace BackendTemplates
