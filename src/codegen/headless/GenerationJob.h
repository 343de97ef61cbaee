#pragma once

#include "base/Error.h"
#include "codegen/request/CodeGenerationRequest.h"

#include <QJsonObject>

/// A job that can't be run. The message names the field that is to blame.
class GenerationJobError : public Error
{
public:
    using Error::Error;
};

/// A run as a file describes it: the fields of a CodeGenerationRequest under their own names, options by their cases.
namespace GenerationJob {
/// The name of the folder that belongs to the job.
QString testId(const QJsonObject& job);
/// What a further job for the same project needn't say again: neither the order with its data model nor the password.
QJsonObject settings(QJsonObject job);
CodeGenerationRequest request(const QJsonObject& job);
} // namespace GenerationJob
