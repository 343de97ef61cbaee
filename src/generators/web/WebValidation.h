#pragma once

#include "base/Task.h"
#include "codegen/repair/BuildResult.h"
#include "generators/web/WebFamily.h"

/// Checks a model's replies and a finished frontend with the tables of a framework.
namespace WebValidation {
bool isValidCodeResponse(const WebFamily& family, const QString& reply, const QString& path);

/// The errors in a tool's output, in order.
QStringList parseErrors(const QList<WebErrorLine>& rules, const QString& output);

/// Runs the framework's check steps in the folder. `installation` is the result of installing its packages. The
/// returned `output` is the transcript of all steps.
Task<BuildResult> runBuildValidation(WebFamily family, QString folder, BuildResult installation, std::stop_token stop);
} // namespace WebValidation
