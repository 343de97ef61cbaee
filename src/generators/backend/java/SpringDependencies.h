#pragma once

#include "codegen/request/CodeGenerationRequest.h"

namespace SpringDependencies {
/// The text of a pom.xml or build.gradle with what the generated files need and an imported project doesn't declare.
/// All that stands in it stays as it is.
QString addedTo(QString buildFile, const CodeGenerationRequest& request);

/// Whether two texts of a pom.xml are the same but for plain dependencies and versions. A plugin or a repository would
/// let Maven run anything.
bool differOnlyInDependencies(QString pom, QString other);
} // namespace SpringDependencies
