/*
 * Holds the index in memory, applies changes to it at once, and writes it to the file later.
 * Reading and writing run on a worker thread and go through `m_fileAccess`, while changes only
 * touch `m_index`. Each change that should be saved ends in `saveIndex`, which starts a timer, and
 * the timer calls `flush`. A save works on a copy, so the index can change in the meantime. Chunks
 * are replaced or removed in whole blocks, because the blocks themselves are immutable.
 */
#include "knowledge/index/RAGVectorStore.h"

#include "base/Files.h"
#include "base/Log.h"
#include "base/text/UuidText.h"
#include "knowledge/index/RAGIndexFile.h"

#include <algorithm>
#include <QFileInfo>

using namespace Qt::StringLiterals;

RAGVectorStore::RAGVectorStore(QString indexPath) : m_indexPath(std::move(indexPath))
{
    m_saveTimer.callOnTimeout(this, [this] { start(flush(), "saving the knowledge index"); });
}

Task<> RAGVectorStore::load()
{
    if (!m_isLoaded)
        co_await m_fileAccess.run([this] { return readOnce(); });
}

Task<> RAGVectorStore::readOnce()
{
    // Checked again, because another call of `load` may have read the file while this one was
    // waiting for `m_fileAccess`.
    if (m_isLoaded)
        co_return;
    try {
        m_index = co_await onWorker([path = m_indexPath] { return RAGIndexFile::read(path); });
        logLine(u"RAGVectorStore: Loaded index with %1 chunks from %2 sources"_s.arg(chunkCount(m_index.blocks))
                    .arg(m_index.configuration.sources.size()));
    } catch (const Error& error) {
        const auto* fileError = dynamic_cast<const FileError*>(&error);
        // A missing file is normal at the first start. Any other error means that there's a file
        // whose contents would be lost by the next save. `m_isFileUnreadable` is reset by that
        // save, but `m_hasLostIndex` remains for `hasLostIndex`.
        m_isFileUnreadable = m_hasLostIndex = !fileError || fileError->kind != FileError::Kind::notFound;
        logLine(m_isFileUnreadable ? u"RAGVectorStore: Failed to load index: "_s + error.message()
                                   : u"RAGVectorStore: No existing index found at "_s + m_indexPath);
    }
    // Continue with the sources that were being indexed when Quorin quit.
    for (RAGSource& source : m_index.configuration.sources) {
        if (source.status == RAGSourceStatus::indexing)
            source.status = RAGSourceStatus::pending;
    }
    // Also set after an error, so that work can go on with an empty index.
    m_isLoaded = true;
    Q_EMIT changed();
}

void RAGVectorStore::saveIndex()
{
    Q_ASSERT(m_isLoaded);
    m_hasUnsavedChanges = true;
    // If 25 seconds of the pause are left, this waits for 25 seconds. If it's over, the remaining
    // time is 0, and the minimum of one second applies.
    m_saveTimer.start(int(std::max<qint64>(1'000, m_savePause.remainingTime())));
    Q_EMIT changed();
}

// Doesn't wait for the end of `m_savePause`, which only delays the timer.
Task<> RAGVectorStore::flush()
{
    m_saveTimer.stop();
    // Before the file has been read, there can't be any changes, so quitting doesn't have to wait.
    if (m_isLoaded)
        co_await m_fileAccess.run([this] { return performSave(); });
}

Task<> RAGVectorStore::performSave()
{
    // Reset before writing rather than after it. A change that arrives while the worker is writing
    // sets it again, and so gets a save of its own.
    if (!std::exchange(m_hasUnsavedChanges, false))
        co_return;
    const auto begin = std::chrono::steady_clock::now();
    try {
        if (m_isFileUnreadable && QFile::exists(m_indexPath))
            setAside(m_indexPath);
        // Only reached if `setAside` didn't throw. Otherwise, the next attempt sets the file aside
        // first.
        m_isFileUnreadable = false;
        m_index.lastModified = QDateTime::currentDateTimeUtc();
        // A cheap snapshot, because the blocks are shared. The worker must not read `m_index`,
        // which can change while it's writing.
        const RAGIndex saved = m_index;
        co_await onWorker([path = m_indexPath, saved] { RAGIndexFile::write(path, saved); });
        logLine(u"RAGVectorStore: Saved index with %1 chunks"_s.arg(chunkCount(saved.blocks)));
        // After a save that took 3 seconds, the timer waits for at least 30 seconds.
        m_savePause.setRemainingTime(10 * (std::chrono::steady_clock::now() - begin)); // the disk has other work, too
    } catch (const FileError& error) {
        // The flag was reset above, so without this, the next attempt would have nothing to do.
        m_hasUnsavedChanges = true;
        m_saveTimer.start(1min); // the disk may have space again
        logLine(u"RAGVectorStore: Failed to save index: "_s + error.message());
    }
}

// The pointer is only valid until the list of sources changes. Access through the non-const list
// also detaches it from a snapshot that is being saved.
RAGSource* RAGVectorStore::find(const QUuid& id)
{
    QList<RAGSource>& sources = m_index.configuration.sources;
    const auto found = std::ranges::find(sources, id, &RAGSource::id);
    return found == sources.end() ? nullptr : &*found;
}

void RAGVectorStore::addSource(const RAGSource& source)
{
    m_index.configuration.sources.append(source);
    saveIndex();
}

void RAGVectorStore::removeSource(const QUuid& id)
{
    m_index.configuration.sources.removeIf([id](const RAGSource& source) { return source.id == id; });
    // Also saves the removal of the source, even if it had no chunks.
    removeChunks(id);
}

void RAGVectorStore::updateSourceStatus(const QUuid& id, RAGSourceStatus status, std::optional<QString> errorMessage)
{
    RAGSource* source = find(id);
    // The source may have been removed while it was being indexed.
    if (!source)
        return;
    source->status = status;
    source->errorMessage = std::move(errorMessage);
    if (status != RAGSourceStatus::indexing)
        return saveIndex();
    m_hasUnsavedChanges = true;
    Q_EMIT changed();
}

// Doesn't start a save itself. The value gets into the file with the save that the following
// change of status starts.
void RAGVectorStore::setFingerprint(const QUuid& id, const std::optional<QString>& fingerprint)
{
    if (RAGSource* source = find(id))
        source->fingerprint = fingerprint;
}

void RAGVectorStore::removeChunks(const QUuid& sourceId)
{
    const qsizetype before = chunkCount(m_index.blocks);
    // All chunks of a block have the same source, so the first one is enough to decide.
    m_index.blocks.removeIf([sourceId](const ChunkBlock& block) { return block->front().sourceId == sourceId; });
    logLine(u"RAGVectorStore: Removed %1 chunks for source %2"_s.arg(before - chunkCount(m_index.blocks))
                .arg(uuidText(sourceId)));
    saveIndex();
}

void RAGVectorStore::replaceChunks(const QUuid& sourceId, const IndexedFiles& files, const EmbeddingModel& model)
{
    if (!find(sourceId))
        return;
    // Must come before `accepts`, so that only the other sources' vectors count. If this is the
    // only source with chunks, the index is empty by then and accepts any model.
    removeChunks(sourceId);
    // If this source is empty, don't drop the other sources' chunks because of a new model.
    if (!files.blocks.isEmpty()) {
        if (!m_index.accepts(model))
            clearAllChunks();
        m_index.blocks += files.blocks;
        m_index.embeddingDimension = model.dimension;
        m_index.embeddingModel = model.name;
    }
    RAGSource& source = *find(sourceId);
    source.chunkCount = chunkCount(files.blocks);
    source.fileCount = files.fileCount;
    source.mountPoint = files.mountPoint;
    source.lastIndexedDate = QDateTime::currentDateTimeUtc();
    // Has to be last: `clearAllChunks` may have marked this source as `pending`, too. It also
    // clears an old error message and starts the save with the values above.
    updateSourceStatus(sourceId, RAGSourceStatus::indexed);
}

void RAGVectorStore::saveFinished(const QUuid& sourceId, const QList<ChunkBlock>& blocks, const EmbeddingModel& model)
{
    // Unlike `replaceChunks`, this gives up the new chunks if the model differs, because an
    // interrupted run shouldn't cost the other sources their chunks.
    if (!find(sourceId) || blocks.isEmpty() || !m_index.accepts(model))
        return;
    QSet<QString> finished;
    for (const ChunkBlock& block : blocks)
        finished.insert(block->front().sourcePath);
    // If the source has chunks of a, b and c, and only a and b were finished, c keeps its old
    // ones. Another source with the same file isn't affected.
    m_index.blocks.removeIf([&](const ChunkBlock& block) {
        return block->front().sourceId == sourceId && finished.contains(block->front().sourcePath);
    });
    m_index.blocks += blocks;
    m_index.embeddingDimension = model.dimension;
    m_index.embeddingModel = model.name;
    saveIndex();
}

void RAGVectorStore::updateMovedFiles(const QHash<QString, QString>& newPaths)
{
    // The sources come before the chunks, because `movedBlock` compares a file's new path with the
    // current path of its folder. If a folder was renamed together with its files, they're still
    // inside.
    for (RAGSource& source : m_index.configuration.sources)
        source.path = newPaths.value(source.path, source.path);
    QSet<QString> seenPaths;
    // Loops over a copy, because `removeSource` changes the list.
    for (const RAGSource& source : QList(m_index.configuration.sources)) {
        if (seenPaths.contains(source.path))
            removeSource(source.id); // this source is a trashed duplicate, which got its original's path
        seenPaths.insert(source.path);
    }
    for (ChunkBlock& block : m_index.blocks) {
        if (const QString path = newPaths.value(block->front().sourcePath); !path.isEmpty())
            block = movedBlock(*block, path);
    }
    // Remove folders that are gone because all their files were moved.
    m_index.configuration.sources.removeIf([&](const RAGSource& source) {
        // The slash keeps "/docs2/a.txt" from counting as a file in "/docs". A folder that is
        // merely unavailable stays, because none of its files are among the moved ones.
        const auto wasInside = [&](const QString& path) { return path.startsWith(source.path + u'/'); };
        return source.isDirectory && !QFileInfo::exists(source.path) && std::ranges::any_of(newPaths.keys(), wasInside);
    });
    saveIndex();
}

// Works on a copy of the chunks, because those in a block are const. Texts and vectors are kept,
// so nothing has to be embedded again.
ChunkBlock RAGVectorStore::movedBlock(std::vector<RAGChunk> chunks, const QString& path)
{
    QUuid sourceId = chunks.front().sourceId;
    if (const RAGSource* folder = find(sourceId);
        folder && folder->isDirectory && !path.startsWith(folder->path + u'/')) {
        const RAGSource file{.path = path,
                             .status = RAGSourceStatus::indexed,
                             .lastIndexedDate = folder->lastIndexedDate,
                             .chunkCount = std::ssize(chunks)};
        // This can invalidate `folder`, so its date has to be read before.
        m_index.configuration.sources.append(file);
        sourceId = file.id;
    }
    for (RAGChunk& chunk : chunks) {
        chunk.sourceId = sourceId;
        chunk.sourcePath = path;
        chunk.fileName = QFileInfo(path).fileName();
    }
    return blockOf(std::move(chunks));
}

// Leaves the stored dimension and model name alone and doesn't save, because `replaceChunks` does
// both right afterwards.
void RAGVectorStore::clearAllChunks()
{
    logLine(u"RAGVectorStore: Embedding model changed, clearing old chunks"_s);
    m_index.blocks.clear();
    for (RAGSource& source : m_index.configuration.sources) {
        source.status = RAGSourceStatus::pending;
        source.chunkCount = 0;
    }
}
