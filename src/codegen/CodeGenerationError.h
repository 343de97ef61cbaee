#pragma once

#include "base/Error.h"

/// Why a run, or one of its files, failed.
class CodeGenerationError : public Error
{
public:
    enum class Kind {
        invalidResponse, ///< fails one file, but not the run
        contextWindowExceeded,
        buildFailed,
        connectionFailed,
        missingPrerequisite,
        stopped, ///< the user stopped the run, so there's nothing to warn about
    };

    CodeGenerationError(Kind kind, const QString& message);

    /// The error to throw once the run's stop token is set.
    static CodeGenerationError cancelled();

    const Kind kind;
};
