#pragma once

#include "knowledge/index/RAGChunk.h"
#include "knowledge/index/RAGSource.h"

#include <QHash>
#include <QList>

struct RAGConfiguration
{
    QList<RAGSource> sources;
    // Only kept so that the file doesn't lose these values. The real switches are in `Settings`.
    bool isEnabled = false;
    bool privacyMode = true;
    std::optional<QDateTime> lastIndexedDate;

    bool operator==(const RAGConfiguration&) const = default;
};

/// An Ollama model that turns text into vectors.
struct EmbeddingModel
{
    QString name;
    int dimension = 0;
};

/// The result of indexing a source.
struct IndexedFiles
{
    QList<ChunkBlock> blocks;
    qint64 fileCount = 0; ///< including files without text
    std::optional<QString> mountPoint = {};
};

struct ScoredChunk
{
    std::shared_ptr<const RAGChunk> chunk;
    double score = 0;
};

/// Everything that is in the index file. Copying it is cheap, so worker threads get a copy.
struct RAGIndex
{
    qint64 version = 1;
    QDateTime lastModified = QDateTime::currentDateTimeUtc();
    RAGConfiguration configuration;
    QList<ChunkBlock> blocks;
    std::optional<qint64> embeddingDimension;
    std::optional<QString> embeddingModel;

    /// Null if there's no such source.
    const RAGSource* source(const QUuid& id) const;

    /// The model that made the stored vectors. Empty if there are no chunks, or the file doesn't name the model.
    std::optional<QString> modelInUse() const { return blocks.isEmpty() ? std::nullopt : embeddingModel; }

    /// Whether this model's vectors can be compared with the stored ones.
    bool accepts(const EmbeddingModel& model) const;

    /// Returns the chunks that are most similar to the query, best first, without duplicates. Chunks with the same
    /// score keep their stored order. Reads every vector.
    QList<ScoredChunk> search(const Embedding& queryEmbedding, qsizetype maxResults) const;
};

qsizetype chunkCount(const QList<ChunkBlock>& blocks);
/// In bytes, by source.
QHash<QUuid, qint64> memoryUse(const QList<ChunkBlock>& blocks);
