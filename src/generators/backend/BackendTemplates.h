#pragma once

#include "codegen/design/ProjectDesign.h"
#include "codegen/files/plan/PlannedFile.h"

#include <QJsonObject>

/// The templates below resources/generators/backend. A language's template is in the folder of a database or else in
/// `files`. Schemas are the same for all languages.
namespace BackendTemplates {
/// The template of a planned file. Empty if the model has to write it.
QString nameFor(const ProjectDesign& design, const PlannedFile& file);
QString schemaName(const CodeGenerationRequest& request);

QString fill(const QString& name, const QJsonObject& values);
/// Fills a template in the folder of the request's language.
QString fill(const CodeGenerationRequest& request, const QString& name, const QJsonObject& values);
} // namespace BackendTemplates
