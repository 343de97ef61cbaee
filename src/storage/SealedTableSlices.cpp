/*
 * Returns one page of an append-only table, taken first from the rows in `m_waiting` and then from
 * the file. `slice` filters and sorts the waiting rows on the calling thread, and `storedSlice`
 * brings the selection up to date on a worker thread and reads the rest there.
 */
#include "base/Error.h"
#include "base/Log.h"
#include "storage/SealedTable.h"

#include <algorithm>
#include <QPointer>

using namespace Qt::StringLiterals;

Task<SealedTable::Slice> SealedTable::slice(std::shared_ptr<SealedSelection> selection, qsizetype limit,
                                            qsizetype offset, std::stop_token stop)
{
    QList<SealedRow> waiting = m_waiting.values();
    waiting.removeIf([&](const SealedRow& row) { return !selection->passes(row.content); });
    std::ranges::sort(waiting, std::greater{}, [](const SealedRow& row) { return row.dates.first(); });
    QList<QJsonObject> contents;
    for (const SealedRow& row : waiting.mid(offset, limit))
        contents.append(row.content);

    // If 4 waiting rows pass and the caller wants 5 from offset 1, 3 come from memory and the file
    // supplies up to 2 from offset 0.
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
        const auto read = [path = m_file.prepare(), format, crypto = *m_crypto, rows = *selection, limit, offset,
                           stop]() mutable {
            SqliteDatabase database(path); // a connection of its own: the main thread goes on writing
            rows.catchUp(database, format, crypto, stop);
            return std::pair(rows, Slice{rows.read(database, format, crypto, limit, offset), rows.size()});
        };
        // Assigned after the worker is done, so an error leaves the caller's selection as it was
        // and `found` empty, which counts as a failed read.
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
