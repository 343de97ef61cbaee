/*
 * Reads the table's encrypted rows and hands them out as a list, as the records made by
 * `m_reader`, or as a slice. The first two go through `storedRows`, which loads the boxes and
 * decrypts them, on a worker thread if there's a lot of data. Slices go through `storedSlice`,
 * where a worker reads the file itself. `rows` and `slice` add what is in `m_waiting`. The table
 * can be destroyed during a `co_await`, so members are used afterward only behind a QPointer
 * check.
 */
#include "base/Error.h"
#include "base/Log.h"
#include "storage/SealedTable.h"

#include <algorithm>
#include <numeric>
#include <QPointer>

using namespace Qt::StringLiterals;

namespace {
struct OpenedRows
{
    QList<SealedRow> rows;
    QStringList unopened;
};

// Needs at least one date in each row. Rows with equal dates end up in no particular order.
bool isNewer(const SealedRow& row, const SealedRow& other)
{
    return row.dates.first() > other.dates.first();
}

OpenedRows openAll(StoreCrypto crypto, const QList<SealedBox>& boxes)
{
    OpenedRows opened;
    for (const SealedBox& box : boxes) {
        // Malformed text gives a null ID. Such a box counts as unopened, like one that doesn't
        // decrypt, and is listed by its stored text.
        const QUuid id = QUuid::fromString(box.id);
        const std::optional<QJsonObject> content = crypto.decryptObject(box.data);
        if (!id.isNull() && content)
            opened.rows.append({id, box.dates, *content});
        else
            opened.unopened.append(box.id);
    }
    std::ranges::sort(opened.rows, isNewer);
    return opened;
}
} // namespace

Task<QList<SealedRow>> SealedTable::rows()
{
    const QPointer<SealedTable> self(this);
    QList<SealedRow> rows = (co_await storedRows()).value_or(QList<SealedRow>());
    if (self && !m_waiting.isEmpty()) {
        // A waiting row replaces its stored version. With A and B stored, and a new B and C
        // waiting, the result has A, the new B and C.
        rows.removeIf([this](const SealedRow& row) { return m_waiting.contains(row.id); });
        rows.append(m_waiting.values());
        std::ranges::sort(rows, isNewer);
    }
    co_return rows;
}

void SealedTable::readOnce(Reader reader)
{
    m_reader = std::move(reader);
    start(read(), "reading a store");
}

Task<> SealedTable::read()
{
    if (!m_reader || m_isReading)
        co_return;
    const QPointer<SealedTable> self(this);
    std::function<void()> take;
    int erasures = 0;
    m_isReading = true;
    do {
        // If the count is 4 here and a deletion makes it 5 during the wait, the result is thrown
        // away and the table is read again.
        erasures = m_erasures;
        take = co_await storedRecords();
        if (!self)
            co_return;
    } while (erasures != m_erasures); // what was deleted meanwhile would come back
    m_isReading = false;
    // The reader stays set, so a later call can try again.
    if (!take)
        co_return;
    // Cleared first, so that a call to `read` from `take` or from a slot of `changed` returns at
    // once.
    m_reader = nullptr;
    take();
    Q_EMIT changed();
}

/// What `m_reader` has made of the table, or nothing when it can't be read now.
Task<std::function<void()>> SealedTable::storedRecords()
{
    const Reader reader = m_reader;
    std::optional<QList<SealedRow>> rows = co_await storedRows();
    if (!rows)
        co_return std::function<void()>();
    if (rows->size() < 100) // a few milliseconds
        co_return reader(*rows);
    co_return co_await onWorker([reader, rows = *std::exchange(rows, {})]() mutable {
        return reader(std::exchange(rows, {})); // to free them takes long, too
    });
}

/// Nothing when the table can't be read now.
Task<std::optional<QList<SealedRow>>> SealedTable::storedRows()
{
    const QPointer<SealedTable> self(this);
    QList<SealedBox> boxes;
    if (!m_crypto->hasKey())
        co_return std::nullopt;
    m_hasReadFailed = !attempt(u"open %1 database"_s.arg(m_format.databaseName), [&] { boxes = m_file.read(); });
    updateState();
    if (m_hasReadFailed)
        co_return std::nullopt;

    const auto open = [crypto = *m_crypto, boxes] { return openAll(crypto, boxes); };
    const qsizetype size = std::accumulate(boxes.begin(), boxes.end(), qsizetype(0),
                                           [](qsizetype sum, const auto& box) { return sum + box.data.size(); });
    // What takes a few milliseconds is there at once; more would hold up the windows.
    const OpenedRows opened = size < 512 * 1024 ? open() : co_await onWorker(open);
    if (self) {
        // If 2 rows were unopened last time, another 2 aren't logged, but 3 are, with the full
        // count of 3.
        if (opened.unopened.size() > m_unopenedRows.size()) // once, not with each reading
            m_crypto->logUnopened(opened.unopened.size());
        m_unopenedRows = opened.unopened;
    }
    co_return opened.rows;
}

Task<SealedTable::Slice> SealedTable::slice(std::shared_ptr<SealedSelection> selection, qsizetype limit,
                                            qsizetype offset, std::stop_token stop)
{
    QList<SealedRow> waiting = m_waiting.values();
    waiting.removeIf([&](const SealedRow& row) { return !selection->passes(row.content); });
    std::ranges::sort(waiting, isNewer);
    QList<QJsonObject> contents;
    // With 3 waiting rows, limit 10 and offset 2, one row comes from here, and the stored part
    // gets limit 9 and offset 0. With offset 5, none do, and it gets limit 10 and offset 2.
    for (const SealedRow& row : waiting.mid(offset, limit))
        contents.append(row.content);

    const Slice stored =
        co_await storedSlice(selection, limit - contents.size(), std::max<qsizetype>(0, offset - waiting.size()), stop);
    co_return Slice{contents + stored.contents, waiting.size() + stored.totalCount};
}

/// Empty when the table can't be read now.
Task<SealedTable::Slice> SealedTable::storedSlice(std::shared_ptr<SealedSelection> selection, qsizetype limit,
                                                  qsizetype offset, std::stop_token stop)
{
    if (!m_crypto->hasKey())
        co_return Slice{};
    const QPointer<SealedTable> self(this);
    const SealedTableFormat format = m_format;
    std::optional<Slice> found;
    try {
        // The worker gets copies, so it doesn't depend on the table, and the caller's selection
        // stays as it was if an error is thrown.
        const auto read = [path = m_file.prepare(), format, crypto = *m_crypto, rows = *selection, limit, offset,
                           stop]() mutable {
            SqliteDatabase database(path); // a connection of its own: the main thread goes on writing
            rows.catchUp(database, format, crypto, stop);
            return std::pair(rows, Slice{rows.read(database, format, crypto, limit, offset), rows.size()});
        };
        std::tie(*selection, found) = co_await onWorker(read);
    } catch (const Error& error) {
        logLine(u"%1 Failed to read %2 database: %3"_s.arg(format.logPrefix, format.databaseName, error.message()));
    }
    if (self) {
        m_hasReadFailed = !found;
        updateState();
    }
    co_return found.value_or(Slice{});
}
