#pragma once

#include "knowledge/index/RAGVectorStore.h"
#include "knowledge/IndexingPass.h"
#include "knowledge/RAGEmbeddingService.h"

#include <QHash>

/// The knowledge base: the user's sources, the passes that index them one after the other, and the search in them.
/// Nothing here throws: a failure ends in a source's state or in the log.
class RAGManager : public QObject
{
    Q_OBJECT

public:
    static RAGManager& shared();

    explicit RAGManager(const QString& indexPath);

    /// Reads the index, if that hasn't happened yet. Until then there are no sources and no chunks.
    Task<> load() { return m_vectorStore.load(); }
    /// While the knowledge base is on: reads the index and looks for the embedding model.
    Task<> prepare();
    /// Ends all passes and writes what waits to be saved.
    Task<> shutDown();

    const QList<RAGSource>& sources() const { return m_vectorStore.index().configuration.sources; }
    qsizetype totalChunkCount() const { return chunkCount(m_vectorStore.index().blocks); }
    /// Whether the last look found no Ollama with an embedding model.
    bool lacksModel() const { return m_embeddingService.isMissing(); }

    /// Ends when the source is indexed. A path that is a source already is left as it is.
    Task<> addSource(QString path, bool isDirectory);
    /// Also ends its pass.
    void removeSource(QUuid id);
    /// With the best model that is installed. Each source keeps its chunks until its new ones are complete.
    Task<> reindexAll();

    /// The passages that match the query best, numbered, as many as a prompt for the model can take.
    Task<std::optional<QString>> retrieveContext(QString query, QString modelName, std::stop_token stop = {});

Q_SIGNALS:
    /// The sources, their states or `lacksModel`.
    void changed();
    void ragIndexingProgress(IndexingProgress progress);
    void ragIndexingComplete(QUuid sourceId);

private:
    enum class ModelChoice { keep, best };

    Task<> queuePass(RAGSource source, ModelChoice choice);
    Task<> indexSource(RAGSource source, ModelChoice choice, std::stop_token stop);

    RAGVectorStore m_vectorStore;
    RAGEmbeddingService m_embeddingService;
    OneAtATime m_passes;
    QHash<QUuid, std::stop_source> m_stops; ///< for each source, of its passes that run or wait
};
