#pragma once

#include "knowledge/index/RAGIndex.h"

#include <QJsonObject>

/// The records of the index file from their JSON. A missing or mistyped value throws a JsonError; unknown keys are
/// ignored.
namespace RAGIndexRecords {
/// The numbers of the "embedding" come beside the object, in which that list is empty.
RAGChunk chunk(const QJsonObject& object, Embedding embedding);

/// The "chunks" come beside the object, in which that list is empty.
RAGIndex index(const QJsonObject& object, QList<ChunkBlock> blocks);
} // namespace RAGIndexRecords
