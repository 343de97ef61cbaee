#pragma once

#include "knowledge/index/Embedding.h"

#include <memory>
#include <optional>
#include <QUuid>

/// A passage of a file, and the vector that it's found by.
struct RAGChunk
{
    QUuid id = QUuid::createUuid();
    QUuid sourceId;
    QString sourcePath; ///< the file's path, even if the source is a folder
    QString content;
    Embedding embedding = Embedding();
    qint64 startOffset = 0; ///< in characters of the normalized text
    qint64 endOffset = 0;
    QString fileName;
    /// Only set for the first chunk of a file that was read completely: its `TextFile::changed`.
    std::optional<qint64> fileChanged = {};

    bool operator==(const RAGChunk&) const = default;
};

/// The chunks of one file, at least one. They never change, so worker threads can share them while searching and
/// saving.
using ChunkBlock = std::shared_ptr<const std::vector<RAGChunk>>;

inline ChunkBlock blockOf(std::vector<RAGChunk> chunks)
{
    return std::make_shared<const std::vector<RAGChunk>>(std::move(chunks));
}
