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

/// Reads job files. Most fields are named as in CodeGenerationRequest, and options are spelled as in `caseName`.
namespace GenerationJob {
/// The name of the job's folder.
QString testId(const QJsonObject& job);
/// The settings that a later job for the same project doesn't have to repeat: everything except the test ID, the task,
/// the entities and screens, and the password. Makes the path of the Spring archive absolute.
QJsonObject settings(QJsonObject job);
CodeGenerationRequest request(const QJsonObject& job);
} // namespace GenerationJob
