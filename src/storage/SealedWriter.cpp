/*
 * Encrypts rows and moves them from memory to the file. A large row starts in `m_largeRows` while
 * a worker creates it, then joins the others in `m_pendingRows`, and leaves when the file has
 * accepted it or it's deleted. Replacing or erasing a row also removes its large entry, which
 * tells `writeLarge` to drop the worker's result.
 */
#include "storage/SealedWriter.h"

#include "base/text/UuidText.h"
#include "storage/SqliteError.h"

#include <algorithm>
#include <QPointer>

using namespace Qt::StringLiterals;

SealedWriter::SealedWriter(const SealedTableFormat& format, SealedFile& file, StoreCrypto& crypto)
    : m_format(format), m_file(file), m_crypto(crypto)
{
}

void SealedWriter::setPending(const SealedRow& row)
{
    m_largeRows.remove(row.id);
    m_pendingRows.insert(row.id, row);
}

bool SealedWriter::write(const SealedRow& row)
{
    setPending(row);
    return tryToWrite(row);
}

void SealedWriter::writePending()
{
    // All rows go into one call first. If that works, nothing is pending and the loop below has
    // nothing to do. A single row skips this step.
    if (m_pendingRows.size() > 1)
        tryToWriteAll(m_pendingRows.values());
    // Write them one by one, so that a row that is refused doesn't keep the others from being written.
    const QList<SealedRow> pending = m_pendingRows.values();
    for (const SealedRow& row : pending)
        tryToWrite(row);
}

void SealedWriter::tryToWriteAll(const QList<SealedRow>& rows)
{
    QList<SealedBox> boxes;
    for (const SealedRow& row : rows) {
        // One row that can't be encrypted gives up the whole batch before anything is written.
        const std::optional<SealedBox> box = seal(m_crypto, row);
        if (!box)
            return;
        boxes.append(*box);
    }
    m_file.attempt(u"save %1s together"_s.arg(m_format.recordName), [&] {
        m_file.writeAll(boxes);
        for (const SealedRow& row : rows)
            m_pendingRows.remove(row.id);
    });
}

bool SealedWriter::tryToWrite(const SealedRow& row)
{
    const std::optional<SealedBox> sealed = seal(m_crypto, row);
    return sealed && m_file.attempt((m_format.isAppendOnly ? u"insert "_s : u"save "_s) + m_format.recordName, [&] {
        try {
            m_file.write(*sealed);
        } catch (const SqliteError& error) {
            if (error.kind == SqliteError::Kind::duplicate)
                m_pendingRows.remove(row.id); // the row would always be refused
            // Rethrown so that a refused duplicate also makes `attempt` fail, and the caller gets
            // false.
            throw;
        }
        m_pendingRows.remove(row.id);
    });
}

Task<bool> SealedWriter::writeLarge(QUuid id, std::function<SealedRow()> makeRow)
{
    const QPointer<SealedWriter> self(this);
    const auto version = std::make_shared<std::function<SealedRow()>>(makeRow);
    m_largeRows.insert(id, version);
    const auto makeAndSeal = [makeRow, crypto = m_crypto]() mutable {
        const SealedRow row = makeRow();
        return std::pair(row, seal(crypto, row));
    };
    const auto [row, sealed] = co_await onWorker(makeAndSeal);
    // `finishLargeRows` empties the hash, so the pointer looked up here is then null, and a row it
    // has already made pending isn't added twice.
    if (!self || m_largeRows.value(id) != version)
        co_return false;
    m_largeRows.remove(id);
    // Made pending before the write, so that the row is kept if encryption or the file fails.
    m_pendingRows.insert(id, row);
    if (sealed && m_file.attempt(u"save "_s + m_format.recordName, [&] { m_file.write(*sealed); }))
        m_pendingRows.remove(id);
    co_return true;
}

void SealedWriter::finishLargeRows()
{
    for (const auto& makeRow : std::exchange(m_largeRows, {})) {
        const SealedRow row = (*makeRow)();
        m_pendingRows.insert(row.id, row);
    }
}

bool SealedWriter::erase(const QList<QUuid>& ids)
{
    return m_file.attempt(u"delete "_s + m_format.recordName, [&] {
        QStringList texts;
        std::ranges::transform(ids, std::back_inserter(texts), uuidText);
        m_file.remove(texts);
        // Runs only after the file has dropped the rows, so a failure leaves the ones in memory
        // unchanged.
        for (const QUuid& id : ids) {
            m_pendingRows.remove(id);
            m_largeRows.remove(id);
        }
    });
}

bool SealedWriter::eraseAll()
{
    return m_file.attempt(u"delete all %1s"_s.arg(m_format.recordName), [&] {
        m_file.removeAll();
        m_pendingRows.clear();
        m_largeRows.clear();
    });
}
