#pragma once

#include "storage/SealedRow.h"

#include <QHash>

/// Encrypts rows and writes them to a table's file. If a row can't be written (because there's no key yet, or the disk
/// is full), it stays pending until it's written, replaced, or deleted. Failures are logged.
class SealedWriter : public QObject
{
public:
    /// All three arguments must outlive this object.
    SealedWriter(const SealedTableFormat& format, SealedFile& file, StoreCrypto& crypto);

    const QHash<QUuid, SealedRow>& pendingRows() const { return m_pendingRows; }

    /// Makes the row pending, and replaces any earlier version.
    void setPending(const SealedRow& row);
    /// Returns false if the row is still pending, or an append-only table already has its ID.
    bool write(const SealedRow& row);
    void writePending();

    /// Creates and encrypts the row on a worker thread. Afterward, it's written or pending. Returns false if it has
    /// been replaced or deleted in the meantime, or this writer no longer exists.
    Task<bool> writeLarge(QUuid id, std::function<SealedRow()> makeRow);
    /// Creates the rows that a worker thread is still working on, and makes them pending. Blocks.
    void finishLargeRows();

    /// Returns false if the rows may still exist.
    bool erase(const QList<QUuid>& ids);
    bool eraseAll();

private:
    void tryToWriteAll(const QList<SealedRow>& rows);
    bool tryToWrite(const SealedRow& row);

    const SealedTableFormat& m_format;
    SealedFile& m_file;
    StoreCrypto& m_crypto;
    QHash<QUuid, SealedRow> m_pendingRows;
    /// Large rows that a worker thread is encrypting. The pointer identifies the version of the row.
    QHash<QUuid, std::shared_ptr<std::function<SealedRow()>>> m_largeRows;
};
