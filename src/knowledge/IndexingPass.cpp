#include "knowledge/IndexingPass.h"

#include "base/Log.h"
#include "knowledge/RAGEmbeddingService.h"
#include "knowledge/RAGError.h"
#include "knowledge/RAGFileProcessor.h"

#include <algorithm>
#include <deque>
#include <QFileInfo>

using namespace Qt::StringLiterals;
using namespace RAGFileProcessor;

namespace {

Task<QList<TextChunk>> readChunks(QString path)
{
    return onWorker([path] { return chunkText(readFile(path)); });
}

/// Vectors by text. Both point into the blocks, so they're only valid as long as the blocks exist.
using KnownVectors = QHash<QStringView, const Embedding*>;

void addVectors(const ChunkBlock& block, KnownVectors& known)
{
    for (const RAGChunk& chunk : *block)
        known.insert(chunk.content, &chunk.embedding);
}

KnownVectors vectorsOf(const QList<ChunkBlock>& blocks)
{
    KnownVectors known;
    for (const ChunkBlock& block : blocks)
        addVectors(block, known);
    return known;
}

/// Adds a chunk for each text unless the model refuses it. Calls `advanced` after each one.
Task<> embed(QList<TextChunk> texts, QString path, const IndexingPass* pass, const KnownVectors* known,
             std::vector<RAGChunk>* chunks, std::function<void()> advanced, std::stop_token stop)
{
    const QString fileName = QFileInfo(path).fileName();
    for (const TextChunk& text : std::as_const(texts)) {
        std::optional<Embedding> embedding;
        if (const Embedding* vector = known->value(text.content))
            embedding = *vector;
        else
            embedding = co_await RAGEmbeddingService::embed(text.content, pass->model, pass->retryPause, stop);
        if (embedding)
            chunks->push_back({.sourceId = pass->source.id,
                               .sourcePath = path,
                               .content = text.content,
                               .embedding = std::move(*embedding),
                               .startOffset = text.startOffset,
                               .endOffset = text.endOffset,
                               .fileName = fileName});
        advanced();
    }
}

qsizetype storedChunksOf(const QString& path, const IndexingPass& pass)
{
    const auto block = std::ranges::find_if(pass.storedChunks, [&](const ChunkBlock& block) {
        return block->front().sourceId == pass.source.id && block->front().sourcePath == path;
    });
    return block == pass.storedChunks.end() ? 0 : qsizetype((*block)->size());
}

} // namespace

Task<IndexedFiles> IndexingPass::run(std::stop_token stop) const
{
    const SourceFiles found = co_await onWorker([source = source, stop] {
        SourceFiles files = discoverFiles(source.path, stop);
        // Some mount points stay as an empty folder when the drive is unplugged.
        if (files.textFiles.isEmpty() && source.mountPoint && !isMounted(*source.mountPoint))
            throw RAGError(RAGError::Kind::fileNotFound, source.path);
        return files;
    });
    const QStringList& files = found.textFiles;
    logLine(u"RAGManager: Found %1 files to index in %2"_s.arg(files.size()).arg(source.path));

    KnownVectors known;
    if (reusesVectors)
        known = co_await onWorker([stored = storedChunks] { return vectorsOf(stored); });
    QStringList unreadableFiles;
    IndexingProgress progress{.totalFiles = files.size()};
    QDeadlineTimer nextReport;
    std::deque<Task<QList<TextChunk>>> pendingReads;
    auto unread = files.begin();

    QList<ChunkBlock> finished;
    std::vector<RAGChunk> chunks; // the chunks of the current file
    const auto saveFinished = [&] {
        // The first half of a book is worth keeping, unless more of the book is already stored.
        const bool isWorthKeeping =
            !chunks.empty() && std::ssize(chunks) > storedChunksOf(chunks.front().sourcePath, *this);
        save(isWorthKeeping ? finished + QList{blockOf(chunks)} : finished);
    };
    auto saveAtEnd = qScopeGuard(saveFinished); // if indexing is stopped or fails
    QDeadlineTimer nextSave(saveInterval);
    const auto saveIfDue = [&] {
        if (nextSave.hasExpired()) {
            saveFinished();
            nextSave.setRemainingTime(saveInterval);
        }
    };
    for (const QString& path : files) {
        if (stop.stop_requested())
            co_return IndexedFiles{};
        // Read the next file while Ollama is working on this one.
        while (pendingReads.size() < 2 && unread != files.end())
            pendingReads.push_back(readChunks(*unread++));
        Task<QList<TextChunk>> reading = std::move(pendingReads.front());
        pendingReads.pop_front();

        QList<TextChunk> texts;
        try {
            texts = co_await reading;
        } catch (const RAGError& error) {
            if (path == source.path)
                throw;
            logLine(u"RAGManager: Failed to process file %1: %2"_s.arg(path, error.message()));
            if (error.kind == RAGError::Kind::permissionDenied)
                unreadableFiles.append(path);
        }
        if (texts.isEmpty())
            continue;
        co_await embed(texts, path, this, &known, &chunks, saveIfDue, stop);
        if (!chunks.empty()) {
            finished.append(blockOf(std::exchange(chunks, {})));
            addVectors(finished.last(), known); // many projects contain the same license
        }
        if (++progress.processedFiles == progress.totalFiles || nextReport.hasExpired()) {
            nextReport.setRemainingTime(100ms);
            onProgress(progress);
        }
    }
    if (stop.stop_requested())
        co_return IndexedFiles{};
    saveAtEnd.dismiss();
    if (finished.isEmpty() && progress.processedFiles > 0)
        throw RAGError(RAGError::Kind::embeddingFailed);

    QList<ChunkBlock> blocks = finished;
    std::ranges::copy_if(storedChunks, std::back_inserter(blocks), [&](const ChunkBlock& block) {
        return block->front().sourceId == source.id && unreadableFiles.contains(block->front().sourcePath);
    });
    logLine(u"RAGManager: Indexed %1 chunks from %2 files in %3"_s.arg(chunkCount(blocks))
                .arg(progress.processedFiles)
                .arg(source.path));
    co_return IndexedFiles{blocks, files.size() + found.otherFileCount, found.mountPoint};
}
