#pragma once

#include "storage/SealedSelection.h"
#include "storage/SealedWriter.h"

/// One table of sealed rows in a database file of its own.
///
/// A row that can't be written (no key yet, a full disk) waits in memory and is written with the next one, or as soon
/// as the key can be read. `state` tells of it, and the store's window shows that with a `StoreNotice`.
class SealedTable : public QObject
{
    Q_OBJECT

public:
    SealedTable(const SealedTableFormat& format, const QString& folder, KeychainManager& keychain);
    ~SealedTable() override;

    /// Writes whatever waits and leaves all rows in the database file itself.
    void flush();
    /// For the shut-down: flushes every table that exists, and opens none that the session hasn't used.
    static void flushAll();

    StoreState state() const { return m_state; }
    /// Writes what waits and reads what couldn't be read. Where that needs a key, the user is first asked to unlock the
    /// keyring, for all tables.
    void tryAgain();

    /// Whether stored rows are missing in memory: they need another key, are damaged or went with a damaged file.
    bool isIncomplete() const { return !m_closedRows.isEmpty() || !m_damagedRows.isEmpty() || m_file.hasLostRows(); }
    /// Does without those that `state` tells of. What is left of damaged ones goes to the trash; whole ones are back
    /// once their key is.
    void discardMissing();

    /// False while rows that are wanted in memory can't be read yet.
    bool isLoaded() const { return !m_reader || m_isRead; }
    /// Waits for the rows of a table that was just opened; not for those of one that is locked or can't be read.
    Task<> whenLoaded(std::chrono::milliseconds limit, std::stop_token stop = {});

Q_SIGNALS:
    void changed();
    void stateChanged();
    /// The file was damaged and is set aside: whoever has its records in memory writes them again.
    void begunAnew();

protected:
    /// False when the row still waits, or when an append-only table has its id already.
    bool write(const SealedRow& row);
    /// Writes a second after the last call and announces the change then, so that many small changes are one write.
    void writeSoon(const SealedRow& row);
    /// For a row of megabytes, whose JSON takes a second to make: makes and seals it on a worker, and writes it then,
    /// unless it was written again or erased meanwhile.
    Task<> writeLarge(QUuid id, std::function<SealedRow()> makeRow);
    /// False when the row may still be there.
    bool erase(const QUuid& id) { return noteErasure(m_writer.erase(id)); }
    bool eraseAll();

    /// What the table holds and what waits, newest first.
    Task<QList<SealedRow>> rows();

    struct Slice
    {
        QList<QJsonObject> contents;
        qsizetype totalCount = 0; ///< of the whole selection
    };
    /// For an append-only table: a part of the selection, newest first, after bringing that up to date on a worker.
    /// Rows that wait come before the stored ones. After a stop the answer is incomplete.
    Task<Slice> slice(std::shared_ptr<SealedSelection> selection, qsizetype limit, qsizetype offset,
                      std::stop_token stop);

    /// Makes records of rows, newest first, and returns what puts them to use. Many rows are read on a worker; the
    /// result always runs on the main thread.
    using Reader = std::function<std::function<void()>(const QList<SealedRow>&)>;
    /// For a reader that finds no record in a row.
    void noteUnread(const QStringList& ids);
    /// Reads the rows of the table once: now, or when the key and the file can be read.
    void readOnce(Reader reader);

private:
    void forgetSkipped(const QUuid& replaced);
    Task<> askForKey();
    Task<> unlock();
    void catchUp();
    Task<> read();
    Task<std::optional<QList<SealedRow>>> storedRows();
    Task<std::function<void()>> storedRecords();
    Task<> takeOver(QList<SealedBox> boxes);
    Task<Slice> storedSlice(std::shared_ptr<SealedSelection> selection, qsizetype limit, qsizetype offset,
                            std::stop_token stop);
    bool noteErasure(bool isErased);
    void updateState();

    KeychainManager& m_keychain;
    const SealedTableFormat m_format;
    SealedFile m_file;
    const std::shared_ptr<StoreCrypto> m_crypto;
    SealedWriter m_writer;
    QTimer m_soon;
    QTimer m_checkpoint; ///< one for all deletions of a turn of the event loop
    Reader m_reader;
    bool m_isRead = false; ///< all that opens
    bool m_isReading = false;
    bool m_hasSoughtKeys = false; ///< since the keyring was last opened
    bool m_hasReadFailed = false;
    bool m_hasWriteFailed = false;
    StoreState m_state = StoreState::fine;
    int m_revision = 0; ///< of the stored rows, after which a reading that has begun before starts again
    // The ids of the rows that the last reading skipped. They stay in the table.
    QStringList m_closedRows; ///< they need another key, and nobody has put them aside
    QStringList m_damagedRows;
};
