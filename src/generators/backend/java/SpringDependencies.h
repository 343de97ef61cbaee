#pragma once

#include "codegen/request/CodeGenerationRequest.h"

namespace SpringDependencies {
/// Adds what the generated files need to a pom.xml or build.gradle, unless it's already there.
/// Everything else stays as it is.
QString addedTo(QString buildFile, const CodeGenerationRequest& request);

/// Whether two versions of a pom.xml differ only in plain dependencies and versions. With a plugin or a repository,
/// Maven could run anything.
bool differOnlyInDependencies(QString pom, QString other);
} // namespace SpringDependencies
