#pragma once

#include "base/Error.h"

/// Why a run, or one of its files, came to nothing.
class CodeGenerationError : public Error
{
public:
    enum class Kind {
        invalidResponse, ///< costs a run one file, not its end
        contextWindowExceeded,
        buildFailed,
        connectionFailed,
        missingPrerequisite,
        stopped, ///< by the user: nothing to warn about
    };

    CodeGenerationError(Kind kind, const QString& message);

    /// What ends a run whose stop is set.
    static CodeGenerationError cancelled();

    const Kind kind;
};
