#pragma once

#include "codegen/request/CodeGenerationRequest.h"

namespace SpringDependencies {
/// Adds the dependencies of the generated files to a pom.xml or build.gradle, unless they're already there. Doesn't
/// change anything else.
QString addedTo(QString buildFile, const CodeGenerationRequest& request);

/// Whether two versions of a pom.xml differ only in plain dependencies and versions. With a plugin or a repository,
/// Maven could run anything.
bool differOnlyInDependencies(QString pom, QString other);
} // namespace SpringDependencies
