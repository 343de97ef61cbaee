#pragma once

#include "base/Task.h"
#include "knowledge/index/RAGIndex.h"

#include <functional>

struct IndexingProgress
{
    qsizetype processedFiles = 0;
    qsizetype totalFiles = 0;
};

struct IndexedFiles
{
    QList<ChunkBlock> blocks;
    qint64 fileCount = 0; ///< with those that hold no text
};

/// Turns the files of one source into chunks. It changes nothing that is stored.
struct IndexingPass
{
    RAGSource source;
    EmbeddingModel model;
    QList<ChunkBlock> stored;                       ///< of this model; they stand in for files that can't be opened now
    bool reusesVectors = false;                     ///< of stored passages, so that only what is new is embedded
    std::chrono::milliseconds retryPause{};         ///< between tries at an Ollama that doesn't answer
    std::function<void(IndexingProgress)> advanced; ///< at most ten times a second, and for the last file
    /// Gets what is done so far, of the last file perhaps a part: after each pause, a stop and an error.
    std::function<void(QList<ChunkBlock>)> keep;
    std::chrono::milliseconds keepingPause = 1min; ///< a logout may leave no time for it

    /// Throws a RAGError when the result would be worse than none.
    Task<IndexedFiles> run(std::stop_token stop) const;
};
