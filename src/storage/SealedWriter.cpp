#include "storage/SealedWriter.h"

#include "base/text/UuidText.h"
#include "storage/SqliteError.h"

#include <QPointer>

using namespace Qt::StringLiterals;

SealedWriter::SealedWriter(const SealedTableFormat& format, SealedFile& file, StoreCrypto& crypto)
    : m_format(format), m_file(file), m_crypto(crypto)
{
}

void SealedWriter::hold(const SealedRow& row)
{
    m_sealing.remove(row.id);
    m_waiting.insert(row.id, row);
}

bool SealedWriter::write(const SealedRow& row)
{
    hold(row);
    return store(row);
}

void SealedWriter::writePending()
{
    if (m_waiting.size() > 1)
        storeTogether(m_waiting.values());
    // Write them one by one, so that a row that is refused doesn't keep the others from being written.
    const QList<SealedRow> waiting = m_waiting.values();
    for (const SealedRow& row : waiting)
        store(row);
}

void SealedWriter::storeTogether(const QList<SealedRow>& rows)
{
    QList<SealedBox> boxes;
    for (const SealedRow& row : rows) {
        const std::optional<SealedBox> box = seal(m_crypto, row);
        if (!box)
            return;
        boxes.append(*box);
    }
    m_file.attempt(u"save %1s together"_s.arg(m_format.recordName), [&] {
        m_file.writeAll(boxes);
        for (const SealedRow& row : rows)
            m_waiting.remove(row.id);
    });
}

bool SealedWriter::store(const SealedRow& row)
{
    const std::optional<SealedBox> sealed = seal(m_crypto, row);
    return sealed && m_file.attempt((m_format.isAppendOnly ? u"insert "_s : u"save "_s) + m_format.recordName, [&] {
        try {
            m_file.write(*sealed);
        } catch (const SqliteError& error) {
            if (error.kind == SqliteError::Kind::duplicate)
                m_waiting.remove(row.id); // the row would always be refused
            throw;
        }
        m_waiting.remove(row.id);
    });
}

Task<bool> SealedWriter::writeLarge(QUuid id, std::function<SealedRow()> makeRow)
{
    const QPointer<SealedWriter> self(this);
    const auto version = std::make_shared<std::function<SealedRow()>>(makeRow);
    m_sealing.insert(id, version);
    const auto makeAndSeal = [makeRow, crypto = m_crypto]() mutable {
        const SealedRow row = makeRow();
        return std::pair(row, seal(crypto, row));
    };
    const auto [row, sealed] = co_await onWorker(makeAndSeal);
    if (!self || m_sealing.value(id) != version)
        co_return false;
    m_sealing.remove(id);
    m_waiting.insert(id, row);
    if (sealed && m_file.attempt(u"save "_s + m_format.recordName, [&] { m_file.write(*sealed); }))
        m_waiting.remove(id);
    co_return true;
}

void SealedWriter::finishLargeRows()
{
    for (const auto& makeRow : std::exchange(m_sealing, {})) {
        const SealedRow row = (*makeRow)();
        m_waiting.insert(row.id, row);
    }
}

bool SealedWriter::erase(const QUuid& id)
{
    return m_file.attempt(u"delete "_s + m_format.recordName, [&] {
        m_file.remove(uuidText(id));
        m_waiting.remove(id);
        m_sealing.remove(id);
    });
}

bool SealedWriter::eraseAll()
{
    return m_file.attempt(u"delete all %1s"_s.arg(m_format.recordName), [&] {
        m_file.removeAll();
        m_waiting.clear();
        m_sealing.clear();
    });
}
