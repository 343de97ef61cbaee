#pragma once

#include "codegen/design/ProjectDesign.h"
#include "generators/backend/Backends.h"

/// Which files a service has.
namespace BackendPlan {
/// The entities whose files come from templates: the design's, and with logins at least the built-in user.
QList<EntityDefinition> knownEntities(const ProjectDesign& design);

/// The files that are planned whatever the model suggests, apart from the entities'.
QList<PlannedFile> fixedFiles(const ProjectDesign& design);

/// All that the service needs to run, and what the model suggests beyond that. Files of entities are those of the
/// design's entities; without any, the suggested ones, under the paths that the templates expect.
QList<PlannedFile> make(const ProjectDesign& design, const QStringList& suggested);

/// What "PACKAGE" stands for in the paths of BackendTraits: "src/main/java/com/app".
QString packageFolder(const CodeGenerationRequest& request);

/// Of an entity's file.
QString pathOf(const CodeGenerationRequest& request, FileRole role, const QString& entity);
} // namespace BackendPlan
