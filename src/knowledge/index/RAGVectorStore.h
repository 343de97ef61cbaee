#pragma once

#include "base/OneAtATime.h"
#include "knowledge/index/RAGIndex.h"

/// The index that is in use. Changes are saved one second after the last one, or later if the index is large. Don't
/// change anything before `load` has finished.
class RAGVectorStore : public QObject
{
    Q_OBJECT

public:
    explicit RAGVectorStore(QString indexPath);

    /// Reads the file once. If it can't be read, the index is empty, and the file is set aside before the next save.
    Task<> load();
    /// Saves pending changes.
    Task<> flush();

    const RAGIndex& index() const { return m_index; }

    void addSource(const RAGSource& source);
    void removeSource(const QUuid& id);
    /// The status `indexing` isn't worth writing the whole file. It's only saved together with the next change, or by
    /// `flush`.
    void updateSourceStatus(const QUuid& id, RAGSourceStatus status, std::optional<QString> errorMessage = {});
    /// Remembers which version of the files was read. Without a fingerprint, they count as changed. Call this before
    /// the change of status that ends the indexing.
    void setFingerprint(const QUuid& id, const std::optional<QString>& fingerprint);
    void removeChunks(const QUuid& sourceId);

    /// Replaces the source's chunks, and marks it as `indexed`. If the new chunks are from a different model than those
    /// of the other sources, deletes the other sources' chunks, and marks those sources as `pending`.
    void replaceChunks(const QUuid& sourceId, const IndexedFiles& files, const EmbeddingModel& model);

    /// Saves what was finished before indexing was interrupted, replacing the old chunks of the same files. Next time,
    /// indexing continues from there. Drops vectors that can't be compared with the stored ones.
    void saveFinished(const QUuid& sourceId, const QList<ChunkBlock>& blocks, const EmbeddingModel& model);

    /// Updates the paths of sources and chunks after files were moved. A file that has left a source's folder becomes a
    /// source of its own.
    void updateMovedFiles(const QHash<QString, QString>& newPaths);

    /// Whether the file couldn't be read, and no source has been added since then.
    bool hasLostIndex() const { return m_hasLostIndex && m_index.configuration.sources.isEmpty(); }

Q_SIGNALS:
    void changed();

private:
    RAGSource* find(const QUuid& id);
    ChunkBlock movedBlock(std::vector<RAGChunk> chunks, const QString& path);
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
    SingleShotTimer m_saveTimer;
    QDeadlineTimer m_savePause; ///< expires when the file may be written again
    OneAtATime m_fileAccess;
};
