#pragma once

#include "storage/SealedRow.h"

#include <QHash>

/// Seals rows and writes them into a table's file. A row that can't be written (no key yet, a full disk) waits here,
/// until it is written, replaced or erased. Failures are logged.
class SealedWriter : public QObject
{
public:
    /// All three must outlive it.
    SealedWriter(const SealedTableFormat& format, SealedFile& file, StoreCrypto& crypto);

    const QHash<QUuid, SealedRow>& waiting() const { return m_waiting; }

    /// Lets the row wait, in place of any earlier version.
    void hold(const SealedRow& row);
    /// False when the row still waits, or when an append-only table has its id already.
    bool write(const SealedRow& row);
    void writeWaiting();

    /// Makes and seals the row on a worker; then it is written, or waits. False when it was replaced or erased
    /// meanwhile, or this writer is gone.
    Task<bool> writeLarge(QUuid id, std::function<SealedRow()> makeRow);
    /// Makes the rows that are still with a worker on this thread, and lets them wait.
    void holdLarge();

    /// False when the row may still be there.
    bool erase(const QUuid& id);
    bool eraseAll();

private:
    void storeTogether(const QList<SealedRow>& rows);
    bool store(const SealedRow& row);

    const SealedTableFormat& m_format;
    SealedFile& m_file;
    StoreCrypto& m_crypto;
    QHash<QUuid, SealedRow> m_waiting;
    /// The large rows that a worker is sealing. The pointer tells one version of a row from the next.
    QHash<QUuid, std::shared_ptr<std::function<SealedRow()>>> m_sealing;
};
