#pragma once

#include "codegen/spring/SpringInitializerConfig.h"

namespace SpringProject {
/// What the build file and the application class in this folder say. Throws a ParseError of SpringInitializerParser.
SpringInitializerConfig read(const QString& root);
} // namespace SpringProject
