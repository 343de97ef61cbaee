#pragma once

#include "codegen/design/ProjectDesign.h"
#include "codegen/files/plan/PlannedFile.h"

namespace ReactNativeTemplates {
PlannedFile modelFile(const EntityDefinition& entity);
/// Everything except the screens: the entry, the service, the entities' files, and the index files.
QList<PlannedFile> fixedFiles(const ProjectDesign& design);

/// An interface and a factory. References to other entities are stored as ids.
QString generateModelFile(const EntityDefinition& entity);
/// The links of the screen must come from `ScreenFlow::linked`.
QString generateScreenSkeleton(const ScreenDefinition& screen, const ProjectDesign& design);
/// The entry, the service's skeleton, or an index file.
QString getStaticFileContent(const QString& path, const ProjectDesign& design);
} // namespace ReactNativeTemplates
