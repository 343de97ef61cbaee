/*
 * Encrypts, writes and deletes the table's rows. A row goes into `m_waiting` first and leaves it
 * once the file has taken it, so a failed write keeps it in memory. `m_sealing` holds the large
 * rows that a worker thread is still creating. A later write or deletion of the same ID removes
 * that entry, which makes the worker's result void.
 */
#include "base/text/UuidText.h"
#include "storage/SealedTable.h"
#include "storage/SqliteError.h"

#include <QJsonDocument>
#include <QPointer>

using namespace Qt::StringLiterals;

namespace {
std::optional<SealedBox> seal(StoreCrypto& crypto, const SealedRow& row)
{
    const auto data = crypto.encrypt(QJsonDocument(row.content).toJson(QJsonDocument::Compact));
    return data ? std::optional(SealedBox{uuidText(row.id), row.dates, *data}) : std::nullopt;
}
} // namespace

bool SealedTable::write(const SealedRow& row)
{
    m_sealing.remove(row.id);
    m_waiting.insert(row.id, row);
    const bool isStored = store(row);
    if (isStored) {
        catchUp();
    } else if (m_waiting.contains(row.id)) {
        // A duplicate in an append-only table is no longer waiting, so it returns false without
        // counting as a failed write.
        m_hasWriteFailed = true;
        updateState();
    }
    return isStored;
}

void SealedTable::writeSoon(const SealedRow& row)
{
    m_sealing.remove(row.id);
    m_waiting.insert(row.id, row);
    m_soon.start();
}

void SealedTable::storeTogether(const QList<SealedRow>& rows)
{
    QList<SealedBox> boxes;
    for (const SealedRow& row : rows) {
        const std::optional<SealedBox> box = seal(*m_crypto, row);
        if (!box)
            return;
        boxes.append(*box);
    }
    attempt(u"save %1s together"_s.arg(m_format.recordName), [&] {
        // If this throws, the lines below don't run and all the rows go on waiting.
        m_file.writeAll(boxes);
        for (const SealedRow& row : rows)
            m_waiting.remove(row.id);
    });
}

bool SealedTable::store(const SealedRow& row)
{
    const std::optional<SealedBox> sealed = seal(*m_crypto, row);
    return sealed && attempt((m_format.isAppendOnly ? u"insert "_s : u"save "_s) + m_format.recordName, [&] {
               try {
                   m_file.write(*sealed);
               } catch (const SqliteError& error) {
                   if (error.kind == SqliteError::Kind::duplicate)
                       m_waiting.remove(row.id); // it would be refused for ever
                   throw;
               }
               m_waiting.remove(row.id);
           });
}

Task<> SealedTable::writeLarge(QUuid id, std::function<SealedRow()> makeRow)
{
    const QPointer<SealedTable> self(this);
    const auto version = std::make_shared<std::function<SealedRow()>>(makeRow);
    m_sealing.insert(id, version);
    const auto makeAndSeal = [makeRow, crypto = *m_crypto]() mutable {
        const SealedRow row = makeRow();
        return std::pair(row, seal(crypto, row));
    };
    const auto [row, sealed] = co_await onWorker(makeAndSeal);
    // Each call has its own pointer, so if a second call for this ID starts during the wait, the
    // first one's result is dropped.
    if (!self || m_sealing.value(id) != version)
        co_return;
    m_sealing.remove(id);
    m_waiting.insert(id, row);
    if (sealed && attempt(u"save "_s + m_format.recordName, [&] { m_file.write(*sealed); }))
        m_waiting.remove(id);
    catchUp();
}

bool SealedTable::erase(const QUuid& id)
{
    return attemptErasure(u"delete "_s + m_format.recordName, [&] {
        // The file comes first: if it throws, the row is still in memory, in line with the
        // returned false.
        m_file.remove(uuidText(id));
        m_waiting.remove(id);
        m_sealing.remove(id);
    });
}

bool SealedTable::eraseAll()
{
    return attemptErasure(u"delete all %1s"_s.arg(m_format.recordName), [&] {
        m_file.removeAll();
        m_waiting.clear();
        m_sealing.clear();
    });
}

bool SealedTable::attemptErasure(const QString& purpose, const std::function<void()>& work)
{
    const bool isErased = attempt(purpose, work);
    if (isErased) {
        ++m_erasures;
        m_checkpoint.start();
    }
    // A failed deletion sets the flag. A successful one clears it only when no rows are waiting,
    // so an earlier failed write with 2 rows waiting remains reported.
    m_hasWriteFailed = !isErased || (m_hasWriteFailed && !m_waiting.isEmpty());
    updateState();
    return isErased;
}
