#pragma once

#include "base/Task.h"
#include "knowledge/index/RAGIndex.h"
#include "knowledge/RAGFileProcessor.h"

#include <functional>

struct IndexingProgress
{
    qsizetype processedFiles = 0;
    qsizetype totalFiles = 0;
};

/// Turns the files of one source into chunks. Doesn't change anything that is stored.
struct IndexingPass
{
    RAGSource source;
    RAGFileProcessor::SourceFiles files;
    EmbeddingModel model;
    QList<ChunkBlock> storedChunks;         ///< made by the same model; kept for files that can't be opened now
    bool skipsUnchangedFiles = false;       ///< keeps their stored chunks without opening them
    std::chrono::milliseconds retryPause{}; ///< the pause between attempts if Ollama doesn't answer
    std::function<void(IndexingProgress)> onProgress; ///< called at most ten times a second, and for the last file
    /// Gets all new chunks so far, possibly including part of the current file. Called after each `saveInterval`, and
    /// after a stop or an error.
    std::function<void(QList<ChunkBlock>)> save;
    /// When to call `save` first. Each of the following intervals is a quarter longer, because there's more and more to
    /// write. Don't leave it until the end, because there may be no time when the user logs out.
    std::chrono::milliseconds saveInterval = 1min;
    /// How many new chunks to create before checking whether the computer has enough memory for more. The default takes
    /// about 50 MB.
    qsizetype memoryCheckInterval = 10'000;
    std::function<bool()> isMemoryLow = isLessThanAnEighthFree;

    static bool isLessThanAnEighthFree();

    /// Throws a RAGError if it's better to keep the old result.
    Task<IndexedFiles> run(std::stop_token stop) const;
};
