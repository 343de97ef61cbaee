#pragma once

#include "codegen/CodeGenerationServiceDelegate.h"
#include "ui/windows/Alert.h"

/// A question about a run, and the labels of the two buttons that answer it.
struct RunQuestion
{
    Alert alert;
    QString otherModel;
    QString proceed; ///< the button to continue without the failed files, or to try again
};

namespace RunQuestions {
RunQuestion aboutFailedFiles(const QList<FileValidationResult>& failures);
RunQuestion aboutInvalidResponse(const QString& file, const UnusableResponse& response);
RunQuestion aboutFailure(const QString& message);
} // namespace RunQuestions
