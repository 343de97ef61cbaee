#pragma once

#include "base/Error.h"

/// Why a file, a source or the index is of no use.
class RAGError : public Error
{
public:
    enum class Kind {
        fileNotFound,
        permissionDenied,
        unsupportedFileType,
        fileTooLarge,
        embeddingFailed,
        indexCorrupted,
        ollamaNotAvailable,
    };

    /// The subject, a path or a file type, ends the message.
    explicit RAGError(Kind kind, const QString& subject = {});

    const Kind kind;
};
