#pragma once

#include "base/Json.h"
#include "base/text/UuidText.h"
#include "storage/SealedTable.h"

#include <algorithm>
#include <QSet>

/// How to store one kind of record.
template <typename Record> struct SealedStoreFormat
{
    SealedTableFormat table;
    SealedRow (*toRow)(const Record& record);
    /// Throws a JsonError if the row doesn't contain a valid record. May be called on any thread.
    Record (*fromRow)(const SealedRow& row);
    /// Keeps the list sorted by this date, newest first. If it isn't set, new records go to the front, and changed ones
    /// keep their place. After a restart, they're sorted by the table's first date.
    QDateTime Record::* sortedBy = nullptr;
    /// Whether encrypting this record would freeze the windows. If so, `toRow` is called on a worker thread.
    bool (*isLarge)(const Record& record) = nullptr;
};

/// Records with an `id`, encrypted in a table and available in memory.
///
/// Everything works on the list in memory, from the very beginning. If the key or the file can't be read yet, the list
/// only has what was saved since the start. When the stored records are available, they're added, and `changed` is
/// sent.
template <typename Record> class SealedStore : public SealedTable
{
public:
    SealedStore(SealedStoreFormat<Record> format, const QString& folder, KeychainManager& keychain)
        : SealedTable(format.table, folder, keychain), m_format(std::move(format))
    {
        connect(this, &SealedTable::fileRestored, this, [this] {
            for (const Record& record : std::as_const(m_records))
                writeSoon(m_format.toRow(record));
        });
        readOnce([this, fromRow = m_format.fromRow](const QList<SealedRow>& rows) {
            QList<Record> records;
            QStringList invalidIds;
            for (const SealedRow& row : rows) {
                try {
                    records.append(fromRow(row));
                } catch (const JsonError&) {
                    invalidIds.append(uuidText(row.id));
                }
            }
            return [this, records, invalidIds] {
                addDamagedRows(invalidIds);
                addStored(records);
            };
        });
    }

    QList<Record> records() const { return m_records; }

    std::optional<Record> find(QUuid id) const
    {
        const auto found = std::ranges::find(m_records, id, &Record::id);
        return found == m_records.end() ? std::nullopt : std::optional(*found);
    }

    /// Adds a record, or replaces the one with the same ID. Returns false if the record is only in the list so far.
    /// It's then written with the next record or, if it's large, as soon as it's encrypted.
    bool save(Record record)
    {
        insertOrReplace(record);
        bool wasWritten = false;
        if (m_format.isLarge && m_format.isLarge(record))
            start(writeLarge(record.id, std::bind_front(m_format.toRow, record)), "saving a large record");
        else
            wasWritten = write(m_format.toRow(record));
        Q_EMIT changed();
        return wasWritten;
    }

    /// Like `save`, but waits for a second, so that several changes are written and announced together.
    void saveSoon(Record record)
    {
        insertOrReplace(record);
        writeSoon(m_format.toRow(record));
    }

    /// Changes and saves the record with this ID. Returns false if it doesn't exist, or hasn't been written yet.
    template <typename Change> bool update(QUuid id, Change change)
    {
        std::optional<Record> record = find(id);
        if (!record)
            return false;
        change(*record);
        return save(*record);
    }

    bool remove(QUuid id) { return remove(QList{id}); }
    /// Returns false if the records couldn't be deleted. They then stay in the list.
    bool remove(const QList<QUuid>& ids)
    {
        if (!erase(ids))
            return false;
        const QSet<QUuid> erased(ids.begin(), ids.end());
        m_records.removeIf([&](const Record& record) { return erased.contains(record.id); });
        Q_EMIT changed();
        return true;
    }

    bool removeAll()
    {
        if (!eraseAll())
            return false;
        m_records.clear();
        Q_EMIT changed();
        return true;
    }

private:
    void insertOrReplace(const Record& record)
    {
        QDateTime Record::* const date = m_format.sortedBy;
        const auto existing = std::ranges::find(m_records, record.id, &Record::id);
        if (existing != m_records.end() && (!date || *existing.*date == record.*date)) {
            *existing = record;
            return;
        }
        if (existing != m_records.end())
            m_records.erase(existing);
        m_records.insert(
            date ? std::ranges::lower_bound(m_records, record.*date, std::greater{}, date) : m_records.begin(), record);
    }

    /// Records that were saved before the stored ones could be read are newer, so they stay.
    void addStored(const QList<Record>& records)
    {
        const QList<Record> saved = std::exchange(m_records, records);
        if (m_format.sortedBy)
            std::ranges::sort(m_records, std::greater{}, m_format.sortedBy);
        for (auto record = saved.crbegin(); record != saved.crend(); ++record)
            insertOrReplace(*record);
    }

    SealedStoreFormat<Record> m_format;
    QList<Record> m_records;
};
