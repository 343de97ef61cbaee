#pragma once

#include "knowledge/index/Embedding.h"

#include <memory>
#include <QUuid>

/// A passage of a file, and the vector by which it is found.
struct RAGChunk
{
    QUuid id = QUuid::createUuid();
    QUuid sourceId;
    QString sourcePath; ///< of the file, also when the source is a folder
    QString content;
    Embedding embedding = Embedding();
    qint64 startOffset = 0; ///< in characters of the normalised text
    qint64 endOffset = 0;
    QString fileName;

    bool operator==(const RAGChunk&) const = default;
};

/// The chunks of one file, at least one. They never change, so the workers that search and save share them.
using ChunkBlock = std::shared_ptr<const std::vector<RAGChunk>>;

inline ChunkBlock blockOf(std::vector<RAGChunk> chunks)
{
    return std::make_shared<const std::vector<RAGChunk>>(std::move(chunks));
}
