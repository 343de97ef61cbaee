#pragma once

#include "codegen/spring/SpringInitializerConfig.h"

namespace SpringProject {
/// Reads the build file and the application class in this folder. Throws a SpringInitializerParser::ParseError.
SpringInitializerConfig read(const QString& root);
} // namespace SpringProject
