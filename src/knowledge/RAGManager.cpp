/*
 * Keeps the vectors of the user's files in step with the files, and finds the passages that match
 * a question. Requests to index go through `queuePass`, which lines them up in `m_passes`, so that
 * `indexSource` handles one source at a time: it lists the files, picks a model, runs the pass,
 * and hands the result to the vector store. `m_queuedSources` shows which sources already have a
 * pass, and `m_stopSources` reaches waiting and running ones. Searches skip this queue and use
 * their own copy of the index. The index must be loaded first, because the sources and the model
 * in use come from it.
 */
#include "knowledge/RAGManager.h"

#include "ai/secrets/SecretSearch.h"
#include "base/AppPaths.h"
#include "base/Log.h"
#include "base/text/Text.h"
#include "config/Settings.h"
#include "knowledge/ModelContextInfo.h"
#include "knowledge/RAGError.h"
#include "knowledge/RAGFileProcessor.h"

#include <algorithm>
#include <QPointer>

using namespace Qt::StringLiterals;

namespace {
/// Whether the passage may contain a secret. Only the name or the first line of a file may say that it lists passwords.
bool mayHaveSecretIn(const RAGChunk& passage, const RAGIndex& index)
{
    // The result is used without checking for the end of the list, so the passage must come from
    // this very index. `retrieveContext` ensures that by passing the copy it has searched.
    const auto file = std::ranges::find(index.blocks, passage.sourcePath,
                                        [](const ChunkBlock& block) { return block->front().sourcePath; });
    const QString firstLine = (*file)->front().content.section(u'\n', 0, 0);
    return mayHaveSecret(QStringList{passage.fileName, firstLine, passage.content}.join(u'\n'));
}
} // namespace

RAGManager& RAGManager::shared()
{
    // Created by the first call and not deleted at exit, so `shutDown` has to write what is still
    // unsaved.
    static auto* const instance = new RAGManager(AppPaths::supportDirectory() + u"/rag-index.json"_s);
    return *instance;
}

RAGManager::RAGManager(const QString& indexPath, std::chrono::milliseconds retryPause)
    : m_vectorStore(indexPath), m_retryPause(retryPause)
{
    connect(&m_vectorStore, &RAGVectorStore::changed, this, &RAGManager::changed);
    connect(&m_embeddingService, &RAGEmbeddingService::statusChanged, this, [this] {
        if (!lacksModel())
            resumePending(); // Ollama may have been started after Quorin
        Q_EMIT changed();
    });
}

Task<> RAGManager::prepare()
{
    if (!Settings::shared().ragEnabled())
        co_return;
    co_await load();
    // Needs the loaded index: before that, the model in use isn't known, and another one could be
    // chosen.
    const auto model = co_await m_embeddingService.selectBestProvider(m_vectorStore.index().modelInUse());
    if (!model)
        co_return;
    resumePending();
    start(queueChangedSources(), "looking for changed knowledge sources");
    // Get these vectors now, so that no dictation has to wait for them.
    for (const QString& manner : {Manners::mail, Manners::code})
        co_await m_embeddingService.embedCached(manner, model->name);
}

Task<> RAGManager::shutDown()
{
    // Copies of a stop source share one state, so stopping the copy also reaches the tokens that
    // the passes already hold.
    for (std::stop_source stop : m_stopSources.values())
        stop.request_stop();
    co_await m_passes.turn(); // the running passes save what they've finished
    // Has to come last, so that it also writes what the stopped passes have just saved.
    co_await m_vectorStore.flush();
}

Task<> RAGManager::addSource(QString path, bool isDirectory)
{
    co_await load();
    // This must follow `load`, because the list of sources is empty until then. Paths are compared
    // as plain text, so `/notes` and `/notes/` count as two sources.
    if (std::ranges::count(sources(), path, &RAGSource::path) > 0) {
        logLine(u"RAGManager: Source already exists: "_s + path);
        co_return;
    }
    const RAGSource source{.path = path, .isDirectory = isDirectory};
    m_vectorStore.addSource(source);
    co_await queuePass(source, ModelChoice::keep);
}

// A block holds the chunks of one file, so blocks are counted as files. Sources that haven't been
// counted yet or have an error are left out on both sides. If one source has 10 files and 4
// blocks, and a failed one has 5 files and 5 blocks, the result is 4 of 10.
IndexingProgress RAGManager::filesRead() const
{
    IndexingProgress files;
    QSet<QUuid> counted;
    for (const RAGSource& source : sources()) {
        if (!source.fileCount || source.status == RAGSourceStatus::error)
            continue;
        counted.insert(source.id);
        files.totalFiles += *source.fileCount;
    }
    files.processedFiles = std::ranges::count_if(m_vectorStore.index().blocks, [&](const ChunkBlock& block) {
        return counted.contains(block->front().sourceId);
    });
    return files;
}

// Taking the stop source out of the hash still stops its passes, because their tokens share its
// state. For an id without an entry, `take` returns a new stop source, and stopping that has no
// effect.
void RAGManager::removeSource(QUuid id)
{
    m_stopSources.take(id).request_stop();
    m_vectorStore.removeSource(id);
    start(m_vectorStore.flush(), "removing a knowledge source"); // otherwise, it would return after a crash
}

Task<> RAGManager::reindexAll()
{
    co_await load();
    // The passes are all queued before the first one is awaited. Otherwise, `resumePending`, which
    // runs after a completed pass, would find the remaining sources pending but not queued, and
    // would add passes that keep the old model.
    std::vector<Task<>> passes;
    for (const RAGSource& source : QList(sources())) {
        m_vectorStore.updateSourceStatus(source.id, RAGSourceStatus::pending); // after a crash, this will continue
        passes.push_back(queuePass(source, ModelChoice::best));
    }
    for (Task<>& pass : passes)
        co_await pass;
}

Task<> RAGManager::updateMovedFiles(QHash<QString, QString> newPaths)
{
    co_await load();
    if (sources().isEmpty())
        co_return;
    // Must come before the loop, so that the repeated passes get the new paths. A pass that is
    // already queued has its own copy of the source with the old path.
    m_vectorStore.updateMovedFiles(newPaths);
    // Indexing that is already running looks for the files in their old places, so repeat it afterward.
    for (const RAGSource& source : QList(sources())) {
        if (m_queuedSources.contains(source.id))
            start(queuePass(source, ModelChoice::keep), "indexing a moved knowledge source");
    }
}

void RAGManager::resumePending()
{
    const QString ollamaMissingMessage = RAGError(RAGError::Kind::ollamaNotAvailable).message();
    for (const RAGSource& source : QList(sources())) {
        // A source that failed for lack of Ollama is recognized by its message, so that it's tried
        // again without the user's help. Other errors aren't retried here.
        const bool isDue = source.status == RAGSourceStatus::pending || source.errorMessage == ollamaMissingMessage;
        if (isDue && !m_queuedSources.contains(source.id))
            start(queuePass(source, ModelChoice::keep), "resuming a knowledge source");
    }
}

// A new deadline timer counts as expired, so the first call goes ahead. A call during a running
// check returns immediately instead of waiting for it.
Task<> RAGManager::indexChangedSources(std::chrono::milliseconds limit, std::stop_token stop)
{
    // If the files are on a drive that doesn't answer, only the first request waits for it.
    if (m_isCheckingSources || !m_nextCheck.hasExpired())
        co_return;
    co_await m_embeddingService.retryIfMissing(m_vectorStore.index().modelInUse(), stop);
    if (lacksModel() || !co_await m_embeddingService.isReachable(stop))
        co_return;
    start(queueChangedSources(), "looking for changed knowledge sources");
    // If the check has already ended, its signal has been sent, and waiting for it would use up
    // the whole limit.
    if (m_isCheckingSources)
        co_await happened(this, &RAGManager::changedSourcesIndexed, limit, stop);
}

Task<> RAGManager::queueChangedSources()
{
    if (std::exchange(m_isCheckingSources, true))
        co_return;
    // The manager may be destroyed while this waits. So `self` is tested after the waits before a
    // member is used again.
    const QPointer<RAGManager> self(this);
    // The measured time includes the indexing, because it ends after the queue's turn. If both
    // take 4 seconds together, the next check may start 12 seconds later.
    const auto begin = std::chrono::steady_clock::now();
    for (const RAGSource& source : QList(sources())) {
        const QString fingerprint =
            co_await onWorker([path = source.path] { return RAGFileProcessor::fingerprint(path); });
        if (!self)
            co_return;
        // In the meantime, the source may have been moved or removed.
        const RAGSource* const current = m_vectorStore.index().source(source.id);
        if (current && current->path == source.path && current->fingerprint != fingerprint &&
            !m_queuedSources.contains(source.id))
            start(queuePass(source, ModelChoice::keep), "indexing a changed knowledge source");
    }
    co_await m_passes.turn(); // also wait for sources that were already being indexed
    if (!self)
        co_return;
    // Without a model, nothing could be indexed. The times stay as they are, so the next request
    // may check again at once.
    if (!lacksModel()) {
        m_lastCheck = QDateTime::currentDateTimeUtc();
        // Checking a home folder takes seconds, and it may contain a log that never stops changing. So wait three times
        // as long as the last check took.
        m_nextCheck.setRemainingTime(3 * (std::chrono::steady_clock::now() - begin));
    }
    m_isCheckingSources = false;
    Q_EMIT changedSourcesIndexed();
}

Task<> RAGManager::queuePass(RAGSource source, ModelChoice choice)
{
    // This isn't a coroutine, so the entry exists as soon as the call returns, even if the pass
    // has to wait. The token is also taken now, so removing the source stops a waiting pass too.
    m_queuedSources.append(source.id);
    return m_passes.run(
        std::bind_front(&RAGManager::indexSource, this, source, choice, m_stopSources[source.id].get_token()));
}

Task<> RAGManager::indexSource(RAGSource source, ModelChoice choice, std::stop_token stop)
{
    // Removes just one entry, because a second pass for the same source may be waiting with its
    // own.
    const QScopeGuard leave([this, id = source.id] { m_queuedSources.removeOne(id); });
    if (stop.stop_requested())
        co_return;
    m_vectorStore.updateSourceStatus(source.id, RAGSourceStatus::indexing);
    // A reference, not a copy: after each wait, it shows the index as it is then.
    const RAGIndex& index = m_vectorStore.index();
    // Declared outside the `try`, so that the error handling can tell whether the files had
    // already been listed.
    RAGFileProcessor::SourceFiles files;
    bool isComplete = false;
    try {
        files = co_await onWorker([path = source.path, stop] { return RAGFileProcessor::discoverFiles(path, stop); });
        const std::optional<EmbeddingModel> model = co_await m_embeddingService.selectBestProvider(
            choice == ModelChoice::keep ? index.modelInUse() : std::nullopt, stop, m_retryPause);
        if (!model)
            throw RAGError(RAGError::Kind::ollamaNotAvailable);
        const IndexingPass pass{.source = source,
                                .files = files,
                                .model = *model,
                                .storedChunks = index.accepts(*model) ? index.blocks : QList<ChunkBlock>(),
                                .skipsUnchangedFiles = choice == ModelChoice::keep,
                                .retryPause = m_retryPause,
                                .onProgress = std::bind_front(&RAGManager::ragIndexingProgress, this),
                                .save = [this, id = source.id, model](const QList<ChunkBlock>& finished) {
                                    m_vectorStore.saveFinished(id, finished, *model);
                                }};
        const IndexedFiles indexed = co_await pass.run(stop);
        // A stopped pass may have seen only part of the files, and replacing the chunks with its
        // result would drop the others.
        isComplete = !stop.stop_requested();
        if (isComplete) {
            // This fingerprint was taken before the files were read. If a file changes during the
            // pass, the next check finds a difference and indexes the source again.
            m_vectorStore.setFingerprint(source.id, files.fingerprint);
            m_vectorStore.replaceChunks(source.id, indexed, *model);
        }
    } catch (const RAGError& error) {
        if (!stop.stop_requested()) {
            logLine(u"RAGManager: Indexing failed for %1: %2"_s.arg(source.path, error.message()));
            const bool isMissing = error.kind == RAGError::Kind::fileNotFound;
            // If three files were listed and one is then missing, the chunks stay. If the source
            // itself is missing although its drive is connected, they are removed.
            const bool hasJustVanished = isMissing && !files.textFiles.isEmpty(); // it may be back in a moment
            // If the drive was only unplugged, the files still exist.
            if (isMissing && !hasJustVanished && source.mountPoint && RAGFileProcessor::isMounted(*source.mountPoint))
                m_vectorStore.removeChunks(source.id);
            // Storing the fingerprint keeps `queueChangedSources` from repeating a failed pass
            // until the files change. Clearing it has the opposite effect: the next check tries
            // again. If only Ollama was missing, it stays as it was, and `resumePending` takes
            // over.
            if (error.kind != RAGError::Kind::ollamaNotAvailable)
                m_vectorStore.setFingerprint(source.id,
                                             hasJustVanished ? std::nullopt : std::optional(files.fingerprint));
            m_vectorStore.updateSourceStatus(source.id, RAGSourceStatus::error, error.message());
        }
    }
    // Also sent after a failure or a stop, but not if the pass was stopped before it began.
    Q_EMIT ragIndexingComplete(source.id);
    if (isComplete)
        resumePending(); // with a new model, the other sources lost their chunks
}

Task<std::optional<QString>> RAGManager::retrieveContext(QStringList queries, QString modelName, PassageChoice choice,
                                                         std::stop_token stop)
{
    co_await load();
    // Use a copy, so that the vectors match the query's model even if the index changes during the search.
    const RAGIndex index = m_vectorStore.index();
    if (index.blocks.isEmpty()) {
        if (lacksModel()) // so no file could be indexed
            throw RAGError(RAGError::Kind::ollamaNotAvailable);
        co_return std::nullopt;
    }
    choice.maxCount = std::min(ModelContextInfo::chunkBudget(modelName), choice.maxCount);
    QList<QList<ScoredChunk>> found;
    for (const QString& query : std::as_const(queries)) {
        logLine(u"RAGManager.retrieveContext: Have %1 chunks, embedding query of %2 characters..."_s
                    .arg(chunkCount(index.blocks))
                    .arg(characterCount(query)));
        const std::optional<EmbeddedQuery> embedded =
            co_await m_embeddingService.embedQuery(query, index.modelInUse(), choice.manner, stop);
        // One failed query ends the whole search, even if earlier ones have found passages.
        if (!embedded) {
            logLine(u"RAGManager: Failed to embed query"_s);
            throw RAGError(RAGError::Kind::ollamaNotAvailable);
        }
        found << co_await onWorker([=] { return matchingPassages(index, query, *embedded, choice); });
    }

    QStringList parts;
    // The limit applies before passages with possible secrets are left out, so there may be fewer
    // in the end. Numbers come from the passages already added and have no gaps: if the second of
    // three is left out, the others become 1 and 2.
    for (const auto& [chunk, score] : interleaved(found, choice.maxCount)) {
        if (!choice.leavesComputer || !mayHaveSecretIn(*chunk, index))
            parts << u"[%1] From %2:\n%3"_s.arg(QString::number(parts.size() + 1), chunk->fileName, chunk->content);
    }
    logLine(u"RAGManager: Retrieved %1 chunks for query"_s.arg(parts.size()));
    co_return parts.isEmpty() ? std::nullopt : std::optional(parts.join(u"\n\n---\n\n"));
}
