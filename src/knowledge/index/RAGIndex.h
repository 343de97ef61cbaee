#pragma once

#include "knowledge/index/RAGChunk.h"
#include "knowledge/index/RAGSource.h"

#include <QList>

struct RAGConfiguration
{
    QList<RAGSource> sources;
    // Only carried from file to file: `Settings` decides about both switches.
    bool isEnabled = false;
    bool privacyMode = true;
    std::optional<QDateTime> lastIndexedDate;

    bool operator==(const RAGConfiguration&) const = default;
};

/// An Ollama model that turns texts into vectors.
struct EmbeddingModel
{
    QString name;
    int dimension = 0;
};

struct ScoredChunk
{
    std::shared_ptr<const RAGChunk> chunk;
    double score = 0;
};

/// All that the index file holds. A copy is cheap, and is how a worker gets it.
struct RAGIndex
{
    qint64 version = 1;
    QDateTime lastModified = QDateTime::currentDateTimeUtc();
    RAGConfiguration configuration;
    QList<ChunkBlock> blocks;
    std::optional<qint64> embeddingDimension;
    std::optional<QString> embeddingModel;

    /// Null when there is none.
    const RAGSource* source(const QUuid& id) const;

    /// The model of the stored chunks; nothing without chunks, or when the file doesn't name it.
    std::optional<QString> modelInUse() const { return blocks.isEmpty() ? std::nullopt : embeddingModel; }

    /// Whether this model's vectors can be compared with those that are stored.
    bool accepts(const EmbeddingModel& model) const;

    /// The chunks most like the query, each passage once, the best first and equal ones as they are stored. Reads every
    /// vector.
    QList<ScoredChunk> search(const Embedding& queryEmbedding, qsizetype maxResults) const;
};

qsizetype chunkCount(const QList<ChunkBlock>& blocks);
