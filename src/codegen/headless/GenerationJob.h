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

/// Reads job files. They have the fields of a CodeGenerationRequest by name, and options are spelled as in `caseName`.
namespace GenerationJob {
/// The name of the job's folder.
QString testId(const QJsonObject& job);
/// The settings, which a later job for the same project doesn't have to repeat. Leaves out the request, its entities
/// and screens, and the password.
QJsonObject settings(QJsonObject job);
CodeGenerationRequest request(const QJsonObject& job);
} // namespace GenerationJob
