#pragma once

#include "storage/SealedSelection.h"
#include "storage/SealedWriter.h"

/// A table of encrypted rows in its own database file.
///
/// A row that can't be written (because there's no key yet, or the disk is full) is kept in memory. It's written with
/// the next row, when the key can be read, or a minute later. `state` says whether there's such a problem, and the
/// store's window shows it with a `StoreNotice`.
class SealedTable : public QObject
{
    Q_OBJECT

public:
    SealedTable(const SealedTableFormat& format, const QString& folder, KeychainManager& keychain);
    ~SealedTable() override;

    /// Writes pending rows, and moves all rows from the journal into the database file.
    void flush();
    /// Call this when Quorin quits. Flushes all open tables, and doesn't open any others.
    static void flushAll();

    StoreState state() const { return m_state; }
    /// Writes pending rows, and reads the ones that couldn't be read. If a key is missing, asks the user to unlock the
    /// keyring, which helps all tables.
    void tryAgain();

    /// Whether some of the stored rows aren't in memory. They need a different key, are damaged, or were in a file that
    /// was damaged.
    bool isIncomplete() const { return !m_lockedRows.isEmpty() || !m_damagedRows.isEmpty() || m_file.hasDamagedCopy(); }
    /// Gives up the rows that `state` warns about. Damaged ones go to the trash. Intact ones return when their key is
    /// available again.
    void discardMissing();

    /// Returns false if the rows are needed in memory but can't be read yet.
    bool isLoaded() const { return !m_reader || m_isRead; }
    /// Waits until the rows of a newly opened table have been read. Doesn't wait if the table is locked or can't be
    /// read.
    Task<> whenLoaded(std::chrono::milliseconds limit, std::stop_token stop = {});

Q_SIGNALS:
    void changed();
    void stateChanged();
    /// The file was damaged, so it was replaced with a new one that only has the readable rows. If you still have the
    /// records in memory, write them again.
    void fileRestored();

protected:
    /// Returns false if the row is still pending, or an append-only table already has its ID.
    bool write(const SealedRow& row);
    /// Waits for a second before writing and announcing the change, so that many small changes are written together.
    void writeSoon(const SealedRow& row);
    /// For a row that takes a second to convert to JSON, because it has several megabytes. Creates and encrypts it on a
    /// worker thread, and then writes it, unless it has been replaced or deleted in the meantime.
    Task<> writeLarge(QUuid id, std::function<SealedRow()> makeRow);
    /// Returns false if the rows may still exist.
    bool erase(const QList<QUuid>& ids) { return updateAfterErasing(m_writer.erase(ids)); }
    bool eraseAll();

    /// Returns the rows in the table and the pending ones, newest first.
    Task<QList<SealedRow>> rows();

    struct Slice
    {
        QList<QJsonObject> contents;
        qsizetype totalCount = 0; ///< the size of the whole selection
    };
    /// For an append-only table. Updates the selection on a worker thread, and returns part of it, newest first.
    /// Pending rows come before the stored ones. If it's stopped, the result is incomplete.
    Task<Slice> slice(std::shared_ptr<SealedSelection> selection, qsizetype limit, qsizetype offset,
                      std::stop_token stop);

    /// Converts rows to records, newest first, and returns a function that stores the result. If there are many rows,
    /// the conversion runs on a worker thread. The returned function always runs on the main thread.
    using Reader = std::function<std::function<void()>(const QList<SealedRow>&)>;
    /// Call this if the reader can't convert some of the rows.
    void addDamagedRows(const QStringList& ids);
    /// Reads all rows once: now, or as soon as the key and the file can be read.
    void readOnce(Reader reader);

private:
    void forgetSkippedRow(const QUuid& id);
    Task<> askForKey();
    Task<> loadKey();
    void catchUp();
    Task<> read();
    template <typename Read>
    Task<std::optional<std::invoke_result_t<Read, SqliteDatabase&>>> readFile(Read read, bool isQuick = false);
    Task<std::optional<QList<SealedRow>>> storedRows();
    Task<std::function<void()>> storedRecords();
    Task<> resealRows(QList<SealedBox> boxes);
    Task<Slice> storedSlice(std::shared_ptr<SealedSelection> selection, qsizetype limit, qsizetype offset,
                            std::stop_token stop);
    bool updateAfterErasing(bool isErased);
    void updateState();

    KeychainManager& m_keychain;
    const SealedTableFormat m_format;
    SealedFile m_file;
    const std::shared_ptr<StoreCrypto> m_crypto;
    SealedWriter m_writer;
    SingleShotTimer m_writeTimer;
    SingleShotTimer m_retryTimer;      ///< runs after a failed write
    SingleShotTimer m_checkpointTimer; ///< one timer for all deletions in a turn of the event loop
    Reader m_reader;
    bool m_isRead = false; ///< all rows that can be decrypted have been read
    bool m_isReading = false;
    bool m_hasSearchedForKeys = false; ///< whether other keys have been looked for since the keyring was last unlocked
    bool m_hasReadFailed = false;
    bool m_hasWriteFailed = false;
    StoreState m_state = StoreState::fine;
    int m_revision =
        0; ///< increases when rows are deleted or encrypted again, so that a `read` in progress starts over
    // The IDs of rows that were skipped when the table was last read. They stay in the table.
    QStringList m_lockedRows; ///< need a different key, and the user hasn't agreed to do without them
    QStringList m_damagedRows;
};
