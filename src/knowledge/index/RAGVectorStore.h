#pragma once

#include "base/OneAtATime.h"
#include "knowledge/index/RAGIndex.h"

/// The one live index. Changes reach its file a second after the last of them; none may be made before `load` has
/// ended.
class RAGVectorStore : public QObject
{
    Q_OBJECT

public:
    explicit RAGVectorStore(QString indexPath);

    /// Reads the file, once. One that can't be read leaves the index empty, and is set aside before the next save.
    Task<> load();
    /// Writes what waits to be saved.
    Task<> flush();

    const RAGIndex& index() const { return m_index; }

    void addSource(const RAGSource& source);
    void removeSource(const QUuid& id);
    void updateSourceStatus(const QUuid& id, RAGSourceStatus status, std::optional<QString> errorMessage = {});
    void removeChunks(const QUuid& sourceId);

    /// Makes the source `indexed`, with these chunks in place of its old ones. When they are of another model than the
    /// rest, that is dropped and its sources are `pending`.
    void replaceChunks(const QUuid& sourceId, const QList<ChunkBlock>& blocks, qint64 fileCount,
                       const EmbeddingModel& model);

    /// What a pass has finished that didn't reach its end, in place of the same files' old chunks. The next pass goes
    /// on from there. Vectors that don't go with the stored ones are dropped.
    void keepFinished(const QUuid& sourceId, const QList<ChunkBlock>& blocks, const EmbeddingModel& model);

    /// Sources and chunks follow files that were moved. One that has left a source's folder becomes a source of its
    /// own.
    void followFiles(const QHash<QString, QString>& newPaths);

    /// Whether the file couldn't be read, and no source has been added since.
    bool hasLostIndex() const { return m_hasLostIndex && m_index.configuration.sources.isEmpty(); }

Q_SIGNALS:
    void changed();

private:
    RAGSource* find(const QUuid& id);
    ChunkBlock moved(std::vector<RAGChunk> chunks, const QString& path);
    void clearAllChunks();
    void saveIndex();
    Task<> readOnce();
    Task<> performSave();

    const QString m_indexPath;
    RAGIndex m_index;
    bool m_isLoaded = false;
    bool m_isFileUnreadable = false;
    bool m_hasLostIndex = false;
    bool m_hasUnsavedChanges = false;
    QTimer m_pendingSave;
    OneAtATime m_fileAccess;
};
