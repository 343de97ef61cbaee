#pragma once

#include "base/Task.h"
#include "codegen/repair/BuildResult.h"
#include "generators/web/WebFamily.h"

/// Judges a model's replies and a finished frontend by the tables of a family.
namespace WebValidation {
bool isValidCodeResponse(const WebFamily& family, const QString& reply, const QString& path);

/// The errors that a tool's output names, in its order.
QStringList parseErrors(const QList<WebErrorLine>& rules, const QString& output);

/// Runs the family's steps in a folder whose installation went like this. Its `output` is the transcript of all.
Task<BuildResult> runBuildValidation(WebFamily family, QString folder, BuildResult installation, std::stop_token stop);
} // namespace WebValidation
