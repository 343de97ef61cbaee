#pragma once

#include "knowledge/index/RAGVectorStore.h"
#include "knowledge/IndexingPass.h"
#include "knowledge/PassageChoice.h"
#include "knowledge/RAGEmbeddingService.h"

#include <QHash>

/// The knowledge base: the user's sources, the passes that index them one after the other, and the search in them.
/// Nothing here throws: a failure ends in a source's state or in the log.
class RAGManager : public QObject
{
    Q_OBJECT

public:
    static RAGManager& shared();

    /// `retryPause` is how long a pass waits for an Ollama that doesn't answer, each of twenty times.
    explicit RAGManager(const QString& indexPath, std::chrono::milliseconds retryPause = 3s);

    /// Reads the index, if that hasn't happened yet. Until then there are no sources and no chunks.
    Task<> load() { return m_vectorStore.load(); }
    /// While the knowledge base is on: reads the index, looks for the embedding model, and goes on with what is
    /// pending.
    Task<> prepare();
    /// Ends all passes and writes what waits to be saved.
    Task<> shutDown();

    const QList<RAGSource>& sources() const { return m_vectorStore.index().configuration.sources; }
    qsizetype totalChunkCount() const { return chunkCount(m_vectorStore.index().blocks); }
    /// How many of the files in the sources have brought chunks.
    IndexingProgress filesRead() const;
    /// Whether the last look found no Ollama with an embedding model.
    bool lacksModel() const { return m_embeddingService.isMissing(); }
    /// Whether the index was damaged, and the user hasn't begun a new one.
    bool hasLostIndex() const { return m_vectorStore.hasLostIndex(); }

    /// Ends when the source is indexed. A path that is a source already is left as it is.
    Task<> addSource(QString path, bool isDirectory);
    /// Also ends its pass.
    void removeSource(QUuid id);
    /// With the best model that is installed. Each source keeps its chunks until its new ones are complete.
    Task<> reindexAll();

    /// Keeps what is known of files that were moved: their new paths by the old ones.
    Task<> followFiles(QHash<QString, QString> newPaths);

    /// The passages that match the queries best, numbered, as many as a prompt for the model can take.
    Task<std::optional<QString>> retrieveContext(QStringList queries, QString modelName, PassageChoice choice = {},
                                                 std::stop_token stop = {});

Q_SIGNALS:
    /// The sources, their states or `lacksModel`.
    void changed();
    void ragIndexingProgress(IndexingProgress progress);
    void ragIndexingComplete(QUuid sourceId);

private:
    enum class ModelChoice { keep, best };

    Task<> queuePass(RAGSource source, ModelChoice choice);
    void continuePending();
    Task<> indexSource(RAGSource source, ModelChoice choice, std::stop_token stop);

    RAGVectorStore m_vectorStore;
    RAGEmbeddingService m_embeddingService;
    const std::chrono::milliseconds m_retryPause;
    OneAtATime m_passes;
    QList<QUuid> m_queued;                  ///< a source for each of its passes that runs or waits
    QHash<QUuid, std::stop_source> m_stops; ///< for each source, of its passes that run or wait
};
