#pragma once

#include "base/Error.h"
#include "base/Task.h"
#include "codegen/spring/SpringInitializerConfig.h"

#include <stop_token>

namespace SpringInitializerParser {
class ParseError : public Error
{
public:
    enum class Kind { extractionFailed, parseFailure, invalidZipFile, missingBuildFile, missingProjectRoot };

    explicit ParseError(Kind kind, const QString& detail = {});

    const Kind kind;
};

/// Unpacks the archive into a new temporary folder, which stays, and reads the project in it. Throws a ParseError and
/// leaves nothing behind if the archive is too large, has links or paths that lead out of the folder, or has no Spring
/// Boot 3 project.
Task<SpringInitializerConfig> parseZipFile(QString path, std::stop_token stop = {});
} // namespace SpringInitializerParser
