#pragma once

#include "codegen/design/ProjectDesign.h"
#include "generators/backend/Backends.h"

/// Which files a service has.
namespace BackendPlan {
/// The entities whose files come from templates: those of the design, and with logins at least the built-in user.
QList<EntityDefinition> knownEntities(const ProjectDesign& design);

/// The files that are planned whatever the model suggests, except those of entities.
QList<PlannedFile> fixedFiles(const ProjectDesign& design);

/// Everything that the service needs to run, and what the model suggests beyond that. If the design has entities, only
/// those get entity files. If it has none, the suggested files get the paths that the templates expect.
QList<PlannedFile> make(const ProjectDesign& design, const QStringList& suggestedPaths);

/// The folder that replaces "PACKAGE" in the paths of BackendTraits: "src/main/java/com/app".
QString packageFolder(const CodeGenerationRequest& request);

QString pathOf(const CodeGenerationRequest& request, FileRole role, const QString& entity);
} // namespace BackendPlan
