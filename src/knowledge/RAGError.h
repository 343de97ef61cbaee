#pragma once

#include "base/Error.h"

/// Why a file, a source, or the index can't be used.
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
        memoryFull,
    };

    /// `subject` is a path or a file type, and is added to the end of the message.
    explicit RAGError(Kind kind, const QString& subject = {});

    const Kind kind;
};
