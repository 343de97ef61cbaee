#pragma once

#include "base/Task.h"
#include "codegen/repair/BuildResult.h"

#include <stop_token>

namespace PlainHTMLValidation {
/// Checks the syntax and the relative imports of the modules below "js", and that index.html exists.
Task<BuildResult> runBuildValidation(QString folder, std::stop_token stop);
} // namespace PlainHTMLValidation
