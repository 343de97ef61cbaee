#pragma once

#include "codegen/CodeGenerationServiceDelegate.h"
#include "ui/windows/Alert.h"

/// What a run asks, with the words of the two answers that the user can take.
struct RunQuestion
{
    Alert alert;
    QString otherModel;
    QString goOn; ///< without what failed, or by another attempt
};

namespace RunQuestions {
RunQuestion aboutFailedFiles(const QList<FileValidationResult>& failures);
RunQuestion aboutInvalidResponse(const QString& file, const UnusableResponse& response);
RunQuestion aboutFailure(const QString& message);
} // namespace RunQuestions
