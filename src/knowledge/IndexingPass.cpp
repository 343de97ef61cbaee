#include "knowledge/IndexingPass.h"

#include "base/Log.h"
#include "knowledge/RAGEmbeddingService.h"
#include "knowledge/RAGError.h"

#include <algorithm>
#include <deque>
#include <QDateTime>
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

using BlocksByPath = QHash<QString, ChunkBlock>;

BlocksByPath blocksOf(const QUuid& sourceId, const QList<ChunkBlock>& blocks)
{
    BlocksByPath own;
    for (const ChunkBlock& block : blocks) {
        if (block->front().sourceId == sourceId)
            own.insert(block->front().sourcePath, block);
    }
    return own;
}

/// Removes the files that haven't changed since they were read, and returns their chunks.
QList<ChunkBlock> takeUnchanged(QList<TextFile>& files, const BlocksByPath& stored)
{
    QList<ChunkBlock> unchanged;
    files.removeIf([&](const TextFile& file) {
        const ChunkBlock block = stored.value(file.path);
        if (!block || block->front().fileChanged != file.changed)
            return false;
        unchanged.append(block);
        return true;
    });
    return unchanged;
}

/// Whether the files of a source can no longer be found because its drive was unplugged, or its folder was renamed.
bool hasVanished(const QString& path, const QString& mountPoint)
{
    return !QFileInfo::exists(path) || !isMounted(mountPoint);
}

} // namespace

bool IndexingPass::isLessThanAnEighthFree()
{
    qint64 total = 0;
    qint64 available = 0;
    QFile file(u"/proc/meminfo"_s);
    return file.open(QFile::ReadOnly) &&
           std::sscanf(file.readAll().constData(), "MemTotal: %lld kB MemFree: %*d kB MemAvailable: %lld", &total,
                       &available) == 2 &&
           available < total / 8;
}

Task<IndexedFiles> IndexingPass::run(std::stop_token stop) const
{
    // Some mount points stay as an empty folder when the drive is unplugged.
    if (files.textFiles.isEmpty() && source.mountPoint &&
        !co_await onWorker([mountPoint = *source.mountPoint] { return isMounted(mountPoint); }))
        throw RAGError(RAGError::Kind::fileNotFound, source.path);

    logLine(u"RAGManager: Found %1 files to index in %2"_s.arg(files.textFiles.size()).arg(source.path));

    const BlocksByPath stored = blocksOf(source.id, storedChunks);
    QList<TextFile> changedFiles = files.textFiles;
    const QList<ChunkBlock> unchanged = skipsUnchangedFiles ? takeUnchanged(changedFiles, stored) : QList<ChunkBlock>();
    KnownVectors known;
    if (reusesVectors && !changedFiles.isEmpty())
        known = co_await onWorker([stored = storedChunks] { return vectorsOf(stored); });
    IndexingProgress progress{.processedFiles = unchanged.size(), .totalFiles = files.textFiles.size()};
    QDeadlineTimer nextReport;
    std::deque<Task<QList<TextChunk>>> pendingReads;
    auto unread = changedFiles.cbegin();
    // Some drives only store every other second. If a file has just been changed, another change may not be noticed.
    const qint64 lastCertainChange = QDateTime::currentMSecsSinceEpoch() - 2'000;
    bool areFilesMissing = false;

    QList<ChunkBlock> unreadable;
    QList<ChunkBlock> finished;
    std::vector<RAGChunk> chunks; // the chunks of the current file
    const auto saveFinished = [&] {
        // The first half of a book is worth keeping, unless more of the book is already stored.
        const ChunkBlock before = chunks.empty() ? nullptr : stored.value(chunks.front().sourcePath);
        const bool isWorthKeeping = !chunks.empty() && (!before || chunks.size() > before->size());
        save(isWorthKeeping ? finished + QList{blockOf(chunks)} : finished);
    };
    auto saveAtEnd = qScopeGuard(saveFinished); // if indexing is stopped or fails
    std::chrono::milliseconds pause = saveInterval;
    QDeadlineTimer nextSave(pause);
    qsizetype newChunkCount = 0;
    const auto advanced = [&] {
        if (nextSave.hasExpired()) {
            saveFinished();
            nextSave.setRemainingTime(pause += pause / 4);
        }
        if (++newChunkCount % memoryCheckInterval == 0 && isMemoryLow())
            throw RAGError(RAGError::Kind::memoryFull);
    };
    for (const TextFile& file : std::as_const(changedFiles)) {
        if (stop.stop_requested())
            co_return IndexedFiles{};
        // Read the next file while Ollama is working on this one.
        while (pendingReads.size() < 2 && unread != changedFiles.cend())
            pendingReads.push_back(readChunks((unread++)->path));
        Task<QList<TextChunk>> reading = std::move(pendingReads.front());
        pendingReads.pop_front();

        QList<TextChunk> texts;
        try {
            texts = co_await reading;
        } catch (const RAGError& error) {
            if (file.path == source.path)
                throw;
            logLine(u"RAGManager: Failed to process file %1: %2"_s.arg(file.path, error.message()));
            areFilesMissing |= error.kind == RAGError::Kind::fileNotFound;
            if (error.kind == RAGError::Kind::permissionDenied && stored.contains(file.path))
                unreadable.append(stored[file.path]);
        }
        if (texts.isEmpty())
            continue;
        co_await embed(texts, file.path, this, &known, &chunks, advanced, stop);
        if (!chunks.empty()) {
            if (file.changed < lastCertainChange)
                chunks.front().fileChanged = file.changed;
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
    if (areFilesMissing && co_await onWorker(std::bind_front(hasVanished, source.path, files.mountPoint)))
        throw RAGError(RAGError::Kind::fileNotFound, source.path);
    saveAtEnd.dismiss();
    if (unchanged.isEmpty() && finished.isEmpty() && progress.processedFiles > 0)
        throw RAGError(RAGError::Kind::embeddingFailed);

    const QList<ChunkBlock> blocks = unchanged + finished + unreadable;
    logLine(u"RAGManager: Indexed %1 chunks from %2 files in %3"_s.arg(chunkCount(blocks))
                .arg(progress.processedFiles)
                .arg(source.path));
    co_return IndexedFiles{blocks, files.textFiles.size() + files.otherFileCount, files.mountPoint};
}
