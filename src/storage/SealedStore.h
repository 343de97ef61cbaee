#pragma once

#include "base/Json.h"
#include "base/text/UuidText.h"
#include "storage/SealedTable.h"

#include <algorithm>

/// How one kind of record is kept.
template <typename Record> struct SealedStoreFormat
{
    SealedTableFormat table;
    SealedRow (*toRow)(const Record& record);
    /// Throws a JsonError when the row holds no such record. Runs on any thread.
    Record (*fromRow)(const SealedRow& row);
    /// Keeps the list sorted by this date, newest first. Without it a new record goes to the front and a known one
    /// keeps its place, until the next start reads them by the table's first date.
    QDateTime Record::* sortedBy = nullptr;
    /// Whether sealing this record would hold up the windows. `toRow` then runs on a worker.
    bool (*isLarge)(const Record& record) = nullptr;
};

/// Records with an `id`, sealed in a table and listed in memory.
///
/// Everything works on the list from the start. While the key or the file can't be read the list holds what was saved
/// meanwhile; the stored records join it later, with `changed`.
template <typename Record> class SealedStore : public SealedTable
{
public:
    SealedStore(SealedStoreFormat<Record> format, const QString& folder, KeychainManager& keychain)
        : SealedTable(format.table, folder, keychain), m_format(std::move(format))
    {
        connect(this, &SealedTable::begunAnew, this, [this] {
            for (const Record& record : std::as_const(m_records))
                writeSoon(m_format.toRow(record));
        });
        readOnce([this, fromRow = m_format.fromRow](const QList<SealedRow>& rows) {
            QList<Record> records;
            QStringList unread;
            for (const SealedRow& row : rows) {
                try {
                    records.append(fromRow(row));
                } catch (const JsonError&) {
                    unread.append(uuidText(row.id));
                }
            }
            return [this, records, unread] {
                noteUnread(unread);
                take(records);
            };
        });
    }

    QList<Record> records() const { return m_records; }

    std::optional<Record> find(QUuid id) const
    {
        const auto found = std::ranges::find(m_records, id, &Record::id);
        return found == m_records.end() ? std::nullopt : std::optional(*found);
    }

    /// Adds the record or replaces the one with its id. False when it is only in the list so far: it is then written
    /// with the next one, or, if it is large, once it is sealed.
    bool save(Record record)
    {
        place(record);
        bool isWritten = false;
        if (m_format.isLarge && m_format.isLarge(record))
            start(writeLarge(record.id, std::bind_front(m_format.toRow, record)), "saving a large record");
        else
            isWritten = write(m_format.toRow(record));
        Q_EMIT changed();
        return isWritten;
    }

    /// Like `save`, but written and announced a second after the last of several changes.
    void saveSoon(Record record)
    {
        place(record);
        writeSoon(m_format.toRow(record));
    }

    /// Changes and saves the record with this id; false when there is none or it isn't written yet.
    template <typename Change> bool update(QUuid id, Change change)
    {
        std::optional<Record> record = find(id);
        if (!record)
            return false;
        change(*record);
        return save(*record);
    }

    /// False when the record couldn't be deleted; it then stays in the list.
    bool remove(QUuid id)
    {
        if (!erase(id))
            return false;
        m_records.removeIf([id](const Record& record) { return record.id == id; });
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
    void place(const Record& record)
    {
        QDateTime Record::* const date = m_format.sortedBy;
        const auto known = std::ranges::find(m_records, record.id, &Record::id);
        if (known != m_records.end() && (!date || *known.*date == record.*date)) {
            *known = record;
            return;
        }
        if (known != m_records.end())
            m_records.erase(known);
        m_records.insert(
            date ? std::ranges::lower_bound(m_records, record.*date, std::greater{}, date) : m_records.begin(), record);
    }

    /// What was saved before the stored records could be read is newer than they are.
    void take(const QList<Record>& records)
    {
        const QList<Record> saved = std::exchange(m_records, records);
        if (m_format.sortedBy)
            std::ranges::sort(m_records, std::greater{}, m_format.sortedBy);
        for (auto record = saved.crbegin(); record != saved.crend(); ++record)
            place(*record);
    }

    SealedStoreFormat<Record> m_format;
    QList<Record> m_records;
};
