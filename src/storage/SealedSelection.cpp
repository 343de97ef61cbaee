/*
 * Collects the rows of a table that pass a test, and decrypts them page by page. `catchUp` scans
 * the row IDs after the last one it has seen and notes the matches, which `read` then looks up
 * again. So `catchUp` has to run first, and a stopped scan continues with the next call.
 */
#include "storage/SealedSelection.h"

#include "storage/SqliteDatabase.h"
#include "storage/StoreCrypto.h"

#include <algorithm>

using namespace Qt::StringLiterals;

void SealedSelection::catchUp(SqliteDatabase& database, const SealedTableFormat& format, StoreCrypto& crypto,
                              std::stop_token stop)
{
    const qsizetype previousCount = m_matches.size();
    qsizetype unopened = 0;
    // Sort by row ID, which always grows if nothing is ever deleted. Dates can go back with the clock.
    SqliteStatement select(database,
                           u"SELECT rowid, %1, encrypted_data FROM %2 WHERE rowid > ? ORDER BY rowid"_s.arg(
                               format.dates.first(), format.table),
                           {m_lastRowId});
    while (!stop.stop_requested() && select.next()) {
        // Also moves past rows that don't match or can't be decrypted, so they aren't tested or
        // counted again.
        m_lastRowId = select.integer(0);
        const std::optional<QJsonObject> content = crypto.decryptObject(select.bytes(2));
        if (!content)
            ++unopened;
        else if (m_test(*content))
            m_matches.append({select.number(1), m_lastRowId});
    }
    if (m_matches.size() > previousCount)
        std::ranges::sort(m_matches, std::greater{});
    if (unopened > 0) {
        m_hasSkippedRows = true;
        crypto.logUnreadableRows(unopened);
    }
}

QList<QJsonObject> SealedSelection::read(SqliteDatabase& database, const SealedTableFormat& format, StoreCrypto& crypto,
                                         qsizetype limit, qsizetype offset) const
{
    const QString sql = u"SELECT encrypted_data FROM %1 WHERE rowid = ?"_s.arg(format.table);
    QList<QJsonObject> contents;
    // A row that's gone or can't be decrypted is left out, so a page may be shorter than `limit`.
    for (const Match& match : m_matches.mid(offset, limit)) {
        SqliteStatement select(database, sql, {match.rowId});
        if (const auto content = select.next() ? crypto.decryptObject(select.bytes(0)) : std::nullopt)
            contents.append(*content);
    }
    return contents;
}
