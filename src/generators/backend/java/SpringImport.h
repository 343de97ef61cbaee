#pragma once

#include "codegen/design/ProjectDesign.h"

#include <functional>

/// Makes the project of the request's `springInitializerConfig` the ground of a generated one.
namespace SpringImport {
/// Copies it into the folder, with the dependencies and settings that it lacks, and gives the paths of its files.
/// Another file that stands at such a path is kept as "NAME.old". Throws a FileError.
QStringList initializeSpringInitializerProject(const QString& folder, const ProjectDesign& design,
                                               const std::function<void(const QString&)>& log);

/// The text of an application.properties, with those of the service's settings behind it that it doesn't have.
QString mergeApplicationProperties(const QString& properties, const ProjectDesign& design);
} // namespace SpringImport
