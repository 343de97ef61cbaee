#pragma once

#include "knowledge/index/RAGVectorStore.h"
#include "knowledge/IndexingPass.h"
#include "knowledge/PassageChoice.h"
#include "knowledge/RAGEmbeddingService.h"

#include <QHash>

/// The knowledge base: the user's sources, the indexing of one source after another, and the search. Failures end up
/// in a source's status or in the log. Only `retrieveContext` throws.
class RAGManager : public QObject
{
    Q_OBJECT

public:
    static RAGManager& shared();

    /// If Ollama doesn't answer while a source is being indexed, tries up to twenty times, every `retryPause`.
    explicit RAGManager(const QString& indexPath, std::chrono::milliseconds retryPause = 3s);

    /// Reads the index, unless it has already been read. Until then, there are no sources and no chunks.
    Task<> load() { return m_vectorStore.load(); }
    /// If the knowledge base is turned on: reads the index, looks for a model, and continues with pending and changed
    /// sources.
    Task<> prepare();
    /// Indexes the sources whose files have changed. Returns when that's done, or after the limit.
    Task<> indexChangedSources(std::chrono::milliseconds limit, std::stop_token stop = {});
    /// When the files were last compared with the index. Invalid if that hasn't happened since Quorin started.
    QDateTime lastCheck() const { return m_lastCheck; }
    /// Stops indexing, and saves pending changes.
    Task<> shutDown();

    const QList<RAGSource>& sources() const { return m_vectorStore.index().configuration.sources; }
    qsizetype totalChunkCount() const { return chunkCount(m_vectorStore.index().blocks); }
    /// How many bytes of memory each source takes.
    QHash<QUuid, qint64> memoryUse() const { return ::memoryUse(m_vectorStore.index().blocks); }
    /// How many of the files in the sources have chunks. Leaves out sources with an error.
    IndexingProgress filesRead() const;
    /// Whether the last search found no embedding model in Ollama.
    bool lacksModel() const { return m_embeddingService.lacksModel(); }
    /// Why Ollama can't be asked for a model. Empty if it can.
    QString connectionFailure() const { return m_embeddingService.connectionFailure(); }
    /// Whether the index was damaged, and the user hasn't started a new one.
    bool hasLostIndex() const { return m_vectorStore.hasLostIndex(); }

    /// Finishes when the source has been indexed. Does nothing if the path is already a source.
    Task<> addSource(QString path, bool isDirectory);
    /// Also stops indexing the source.
    void removeSource(QUuid id);
    /// Uses the best installed model. Each source keeps its old chunks until the new ones are complete.
    Task<> reindexAll();

    /// Updates the index after files were moved, so that they don't have to be indexed again. `newPaths` has their new
    /// paths by their old ones.
    Task<> updateMovedFiles(QHash<QString, QString> newPaths);

    /// Returns the passages that match the queries best, with numbers. There are as many as fit into a prompt for the
    /// model. Throws a RAGError if Ollama can't search.
    Task<std::optional<QString>> retrieveContext(QStringList queries, QString modelName, PassageChoice choice = {},
                                                 std::stop_token stop = {});

Q_SIGNALS:
    /// The sources, their status, `lacksModel`, or `connectionFailure` has changed.
    void changed();
    void ragIndexingProgress(IndexingProgress progress);
    void ragIndexingComplete(QUuid sourceId);
    /// All changed sources have been indexed.
    void changedSourcesIndexed();

private:
    enum class ModelChoice { keep, best };

    Task<> queuePass(RAGSource source, ModelChoice choice);
    void resumePending();
    Task<> queueChangedSources();
    Task<> indexSource(RAGSource source, ModelChoice choice, std::stop_token stop);

    RAGVectorStore m_vectorStore;
    RAGEmbeddingService m_embeddingService;
    const std::chrono::milliseconds m_retryPause;
    bool m_isCheckingSources = false;
    QDateTime m_lastCheck;
    QDeadlineTimer m_nextCheck; ///< expires when the files may be compared again
    OneAtATime m_passes;
    QList<QUuid> m_queuedSources;                 ///< one entry for each running or waiting pass
    QHash<QUuid, std::stop_source> m_stopSources; ///< for each source, stops all indexing that is running or waiting
};
