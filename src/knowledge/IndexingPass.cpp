#include "knowledge/IndexingPass.h"

#include "base/Log.h"
#include "knowledge/RAGEmbeddingService.h"
#include "knowledge/RAGError.h"

#include <QDateTime>
#include <QFileInfo>

using namespace Qt::StringLiterals;
using namespace RAGFileProcessor;

namespace {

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

/// Some mount points stay as an empty folder when the drive is unplugged.
bool isUnplugged(const RAGSource& source)
{
    return source.mountPoint && !isMounted(*source.mountPoint);
}

/// Whether the files of a source can no longer be found because its drive was unplugged, or its folder was renamed.
bool hasVanished(const QString& path, const QString& mountPoint)
{
    return !QFileInfo::exists(path) || !isMounted(mountPoint);
}

/// Reads files in order, each while Ollama is still working on the one before it.
class FileReader
{
public:
    FileReader(QString sourcePath, QList<TextFile> files, BlocksByPath stored)
        : m_sourcePath(std::move(sourcePath)), m_files(std::move(files)), m_stored(std::move(stored))
    {
        readAhead();
    }

    /// The stored chunks of files that can't be opened now.
    const QList<ChunkBlock>& unreadable() const { return m_unreadable; }
    bool areFilesMissing() const { return m_areFilesMissing; }

    /// Returns the text of a file, which has to be the next one. Empty if it can't be read. Throws if the source is
    /// only that file.
    Task<QList<TextChunk>> textOf(TextFile file)
    {
        m_files.removeFirst();
        Task<QList<TextChunk>> reading = std::move(m_reading);
        readAhead();
        try {
            co_return co_await reading;
        } catch (const RAGError& error) {
            if (file.path == m_sourcePath)
                throw;
            logLine(u"RAGManager: Failed to process file %1: %2"_s.arg(file.path, error.message()));
            m_areFilesMissing |= error.kind == RAGError::Kind::fileNotFound;
            if (error.kind == RAGError::Kind::permissionDenied && m_stored.contains(file.path))
                m_unreadable.append(m_stored[file.path]);
        }
        co_return {};
    }

private:
    void readAhead()
    {
        if (!m_files.isEmpty())
            m_reading = onWorker([path = m_files.first().path] { return chunkText(readFile(path)); });
    }

    const QString m_sourcePath;
    QList<TextFile> m_files;
    const BlocksByPath m_stored;
    Task<QList<TextChunk>> m_reading; ///< of the next file
    QList<ChunkBlock> m_unreadable;
    bool m_areFilesMissing = false;
};

/// The chunks of new and changed files.
class NewChunks
{
public:
    NewChunks(const IndexingPass& pass, BlocksByPath stored, KnownVectors known)
        : m_pass(pass), m_stored(std::move(stored)), m_known(std::move(known))
    {
    }

    const QList<ChunkBlock>& finished() const { return m_finished; }

    /// Adds a chunk for each text in the file unless the model refuses it.
    Task<> add(TextFile file, QList<TextChunk> texts, std::stop_token stop)
    {
        m_path = file.path;
        for (const TextChunk& text : std::as_const(texts)) {
            const Embedding* const known = m_known.value(text.content);
            std::optional<Embedding> embedding =
                known ? std::optional(*known)
                      : co_await RAGEmbeddingService::embed(text.content, m_pass.model, m_pass.retryPause, stop);
            if (embedding)
                m_current.push_back({.sourceId = m_pass.source.id,
                                     .sourcePath = m_path,
                                     .content = text.content,
                                     .embedding = std::move(*embedding),
                                     .startOffset = text.startOffset,
                                     .endOffset = text.endOffset,
                                     .fileName = QFileInfo(m_path).fileName()});
            saveIfDue();
            if (++m_count % m_pass.memoryCheckInterval == 0 && m_pass.isMemoryLow())
                throw RAGError(RAGError::Kind::memoryFull);
        }
        if (m_current.empty())
            co_return;
        if (file.changed < m_lastCertainChange)
            m_current.front().fileChanged = file.changed;
        m_finished.append(blockOf(std::exchange(m_current, {})));
        addVectors(m_finished.last(), m_known); // many projects contain the same license
    }

    void save() const
    {
        // The first half of a book is worth keeping, unless more of the book is already stored.
        const ChunkBlock before = m_stored.value(m_path);
        const bool isWorthKeeping = m_current.size() > (before ? before->size() : 0);
        m_pass.save(isWorthKeeping ? m_finished + QList{blockOf(m_current)} : m_finished);
    }

private:
    void saveIfDue()
    {
        if (!m_nextSave.hasExpired())
            return;
        save();
        m_nextSave.setRemainingTime(m_saveInterval += m_saveInterval / 4);
    }

    const IndexingPass& m_pass;
    const BlocksByPath m_stored;
    KnownVectors m_known;
    QList<ChunkBlock> m_finished;
    QString m_path; ///< the current file
    std::vector<RAGChunk> m_current;
    qsizetype m_count = 0; ///< of new chunks
    std::chrono::milliseconds m_saveInterval = m_pass.saveInterval;
    QDeadlineTimer m_nextSave{m_saveInterval};
    /// Some drives only store every other second. If a file has just been changed, another change may not be noticed.
    const qint64 m_lastCertainChange = QDateTime::currentMSecsSinceEpoch() - 2'000;
};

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
    if (files.textFiles.isEmpty() && co_await onWorker(std::bind_front(isUnplugged, source)))
        throw RAGError(RAGError::Kind::fileNotFound, source.path);
    logLine(u"RAGManager: Found %1 files to index in %2"_s.arg(files.textFiles.size()).arg(source.path));

    const BlocksByPath stored = blocksOf(source.id, storedChunks);
    QList<TextFile> changedFiles = files.textFiles;
    const QList<ChunkBlock> unchanged = skipsUnchangedFiles ? takeUnchanged(changedFiles, stored) : QList<ChunkBlock>();
    IndexingProgress progress{.processedFiles = unchanged.size(), .totalFiles = files.textFiles.size()};
    QDeadlineTimer nextReport;
    FileReader reader(source.path, changedFiles, stored);
    NewChunks newChunks(*this, stored, co_await onWorker(std::bind_front(vectorsOf, storedChunks)));
    auto saveAtEnd = qScopeGuard([&] { newChunks.save(); }); // if indexing is stopped or fails
    for (const TextFile& file : std::as_const(changedFiles)) {
        if (stop.stop_requested())
            co_return IndexedFiles{};
        const QList<TextChunk> texts = co_await reader.textOf(file);
        if (texts.isEmpty())
            continue;
        co_await newChunks.add(file, texts, stop);
        if (++progress.processedFiles == progress.totalFiles || nextReport.hasExpired()) {
            nextReport.setRemainingTime(100ms);
            onProgress(progress);
        }
    }
    if (stop.stop_requested())
        co_return IndexedFiles{};
    if (reader.areFilesMissing() && co_await onWorker(std::bind_front(hasVanished, source.path, files.mountPoint)))
        throw RAGError(RAGError::Kind::fileNotFound, source.path);
    saveAtEnd.dismiss();
    const QList<ChunkBlock> readable = unchanged + newChunks.finished();
    if (readable.isEmpty() && progress.processedFiles > 0)
        throw RAGError(RAGError::Kind::embeddingFailed);

    const QList<ChunkBlock> blocks = readable + reader.unreadable();
    logLine(u"RAGManager: Indexed %1 chunks from %2 files in %3"_s.arg(chunkCount(blocks))
                .arg(progress.processedFiles)
                .arg(source.path));
    co_return IndexedFiles{blocks, files.textFiles.size() + files.otherFileCount, files.mountPoint};
}
