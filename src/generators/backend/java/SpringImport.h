#pragma once

#include "codegen/design/ProjectDesign.h"

#include <functional>

/// Builds a generated project on top of the one in the request's `springInitializerConfig`.
namespace SpringImport {
/// Copies the project into the folder, adds the missing dependencies and settings, and returns the paths of its files.
/// If another file has one of these paths, it's kept as "NAME.old". Throws a FileError.
QStringList initializeSpringInitializerProject(const QString& folder, const ProjectDesign& design,
                                               const std::function<void(const QString&)>& log);

/// Appends the service's settings that an application.properties doesn't have yet.
QString mergeApplicationProperties(const QString& properties, const ProjectDesign& design);
} // namespace SpringImport
