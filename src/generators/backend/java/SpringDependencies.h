#pragma once

#include "codegen/request/CodeGenerationRequest.h"

namespace SpringDependencies {
/// The text of a pom.xml or build.gradle with what the generated files need and an imported project doesn't declare.
/// All that stands in it stays as it is.
QString addedTo(QString buildFile, const CodeGenerationRequest& request);
} // namespace SpringDependencies
