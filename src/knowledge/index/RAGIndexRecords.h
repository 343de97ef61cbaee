#pragma once

#include "knowledge/index/RAGIndex.h"

#include <QJsonObject>

/// Creates the records from the JSON of the index file. Throws a JsonError if a value is missing or has the wrong type.
/// Ignores unknown keys.
namespace RAGIndexRecords {
/// The object's "embedding" list must be empty, because its numbers are passed separately.
RAGChunk chunk(const QJsonObject& object, Embedding embedding);

/// The object's "chunks" list must be empty, because the chunks are passed separately.
RAGIndex index(const QJsonObject& object, QList<ChunkBlock> blocks);
} // namespace RAGIndexRecords
