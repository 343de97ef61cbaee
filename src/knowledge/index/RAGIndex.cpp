/*
 * Answers queries on an index in memory: which source has an ID, whether a model's vectors fit the
 * stored ones, and which chunks are closest to a query. The search goes through the blocks once
 * and keeps a short, sorted list of the best chunks so far. Nothing here modifies the index.
 */
#include "knowledge/index/RAGIndex.h"

#include "ai/models/OllamaModelKnowledge.h"
#include "base/Log.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {
/// Many projects contain the same license or template, and a file that belongs to two sources is indexed twice.
bool hasPassage(const QList<ScoredChunk>& results, const RAGChunk& chunk)
{
    return std::ranges::any_of(results,
                               [&](const ScoredChunk& result) { return result.chunk->content == chunk.content; });
}
} // namespace

const RAGSource* RAGIndex::source(const QUuid& id) const
{
    const auto found = std::ranges::find(configuration.sources, id, &RAGSource::id);
    return found == configuration.sources.end() ? nullptr : &*found;
}

bool RAGIndex::accepts(const EmbeddingModel& model) const
{
    // Chunks without a stored dimension or model name can't be matched to a model, so such an
    // index accepts none.
    return blocks.isEmpty() || (embeddingDimension == model.dimension && embeddingModel &&
                                OllamaModelKnowledge::areSame(*embeddingModel, model.name));
}

QList<ScoredChunk> RAGIndex::search(const Embedding& queryEmbedding, qsizetype maxResults) const
{
    if (!blocks.isEmpty() && embeddingDimension != queryEmbedding.dimension()) {
        logLine(u"RAGVectorStore: Query embedding dimension (%1) doesn't match index dimension (%2)"_s
                    .arg(queryEmbedding.dimension())
                    .arg(embeddingDimension.value_or(0)));
        return {};
    }
    QList<ScoredChunk> best;
    for (const ChunkBlock& block : blocks) {
        for (const RAGChunk& chunk : *block) {
            const double score = chunk.embedding.cosineSimilarity(queryEmbedding);
            // The place is behind equal scores: with 0.9, 0.7 and 0.4 in the list, a new 0.7 gets
            // place 2. If `maxResults` is 2, it's dropped before any texts are compared.
            const auto place = std::ranges::upper_bound(best, score, std::greater(), &ScoredChunk::score);
            if (place - best.begin() < maxResults && !hasPassage(best, chunk)) {
                // The pointer shares ownership of the whole block, so a result stays valid after
                // the index has dropped that block.
                best.insert(place, {{block, &chunk}, score});
                best.resize(std::min(best.size(), maxResults));
            }
        }
    }
    return best;
}

qsizetype chunkCount(const QList<ChunkBlock>& blocks)
{
    qsizetype count = 0;
    for (const ChunkBlock& block : blocks)
        count += std::ssize(*block);
    return count;
}

QHash<QUuid, qint64> memoryUse(const QList<ChunkBlock>& blocks)
{
    QHash<QUuid, qint64> bytes;
    for (const ChunkBlock& block : blocks) {
        // Needs a block with at least one chunk. 1000 characters and 768 dimensions add 2000 +
        // 3072 bytes to the size of the record.
        qint64& sum = bytes[block->front().sourceId];
        for (const RAGChunk& chunk : *block)
            sum += qint64(sizeof(RAGChunk) + size_t(chunk.content.size()) * sizeof(QChar) +
                          size_t(chunk.embedding.dimension()) * sizeof(float));
    }
    return bytes;
}
