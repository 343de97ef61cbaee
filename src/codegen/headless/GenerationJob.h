#pragma once

#include "base/Error.h"
#include "codegen/request/CodeGenerationRequest.h"

#include <QJsonObject>

/// A job that can't be run. The message names the field at fault.
class GenerationJobError : public Error
{
public:
    using Error::Error;
};

/// A run as a job file describes it: the fields of a CodeGenerationRequest by name, with options as in `caseName`.
namespace GenerationJob {
/// The name of the job's folder.
QString testId(const QJsonObject& job);
/// What a later job for the same project doesn't have to repeat. The request with its data model isn't included, and
/// neither is the password.
QJsonObject settings(QJsonObject job);
CodeGenerationRequest request(const QJsonObject& job);
} // namespace GenerationJob
