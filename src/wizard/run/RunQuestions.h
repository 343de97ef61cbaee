#pragma once

#include "codegen/CodeGenerationServiceDelegate.h"
#include "ui/windows/Alert.h"

/// The words of what a run asks. The first choice is always another model; the second, if there is one, goes on
/// without, or tries again after a failure.
namespace RunQuestions {
Alert aboutFailedFiles(const QList<FileValidationResult>& failures);
Alert aboutInvalidResponse(const QString& file, const UnusableResponse& response);
Alert aboutFailure(const QString& message);
} // namespace RunQuestions
