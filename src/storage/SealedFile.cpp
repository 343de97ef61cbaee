/*
 * Keeps encrypted records in an SQLite table whose name and columns come from a
 * `SealedTableFormat`. The IDs and dates are readable, while the data is stored as it is given and
 * never decrypted here. Access to the database goes through `m_file.run`, and changes to several
 * rows share a transaction, so that they take effect together or not at all. Rows that the user
 * gave up on stay in the table, and a second table lists their IDs, which `read` uses to mark
 * them.
 */
#include "storage/SealedFile.h"

#include "base/Files.h"
#include "base/Log.h"
#include "base/ReferenceDate.h"

#include <QFileInfo>
#include <QSet>

using namespace Qt::StringLiterals;

namespace {
// `dates` needs at least one name: the text after the join completes the last column, and the
// index covers the first one.
QStringList tablesOf(const SealedTableFormat& format)
{
    QStringList tables{
        u"CREATE TABLE IF NOT EXISTS %1 (\n    id TEXT PRIMARY KEY,\n    %2 REAL NOT NULL,\n"
        "    encrypted_data BLOB NOT NULL\n)"_s.arg(format.table, format.dates.join(u" REAL NOT NULL,\n    "))};
    if (!format.index.isEmpty())
        tables << u"CREATE INDEX IF NOT EXISTS %1 ON %2 (%3)"_s.arg(format.index, format.table, format.dates.first());
    return tables;
}

/// The IDs of rows that the user agreed to do without. They're in a second table, which is only created when it's
/// needed: when a damaged file is restored, its rows are copied to the new file's only table.
QSet<QString> ignoredIds(SqliteDatabase& database)
{
    QSet<QString> ids;
    // Selecting from a table that doesn't exist is an error, so look for it first.
    if (SqliteStatement(database, u"SELECT 1 FROM sqlite_master WHERE name = 'put_aside'"_s).next()) {
        SqliteStatement select(database, u"SELECT id FROM put_aside"_s);
        while (select.next())
            ids.insert(select.text(0));
    }
    return ids;
}
} // namespace

// `m_file` is built from `m_format`, not from the parameter, which has been moved from by then.
// `m_format` must therefore be declared before `m_file`.
SealedFile::SealedFile(SealedTableFormat format, const QString& folder, std::function<void()> onRestored)
    : m_format(std::move(format)), m_file(folder + u'/' + m_format.file, tablesOf(m_format), std::move(onRestored))
{
}

QList<SealedBox> SealedFile::read(SqliteDatabase& database, const SealedTableFormat& format)
{
    database.check();
    const QSet<QString> aside = ignoredIds(database);
    QList<SealedBox> boxes;
    // Don't let SQLite sort the rows: it would move their contents around, which takes several times as long as reading
    // them.
    SqliteStatement select(database,
                           u"SELECT id, encrypted_data, %1 FROM %2"_s.arg(format.dates.join(u", "), format.table));
    while (select.next()) {
        SealedBox box{.id = select.text(0), .dates = {}, .data = select.bytes(1)};
        // The ID and the data are columns 0 and 1, so the dates begin at 2, in the order of
        // `format.dates`.
        for (int i = 0; i < format.dates.size(); ++i)
            box.dates.append(ReferenceDate::date(select.number(2 + i)));
        // Ignored rows are returned as well, so it's up to the caller to treat them differently.
        box.isIgnored = aside.contains(box.id);
        boxes.append(box);
    }
    return boxes;
}

bool SealedFile::isSmall() const
{
    // A file that doesn't exist has the size 0, so it counts as small.
    return QFileInfo(m_file.path()).size() < 512 * 1024;
}

void SealedFile::write(const SealedBox& box)
{
    m_file.run([&](SqliteDatabase& database) { insert(database, box); });
}

void SealedFile::writeAll(const QList<SealedBox>& boxes)
{
    m_file.run([&](SqliteDatabase& database) {
        database.transaction([&] {
            for (const SealedBox& box : boxes)
                insert(database, box);
        });
    });
}

// `box.dates` must have as many entries as the format, in the same order, because values are
// matched by position. Two dates give `VALUES (?, ?, ?, ?)`. If the table is append-only, an ID
// that already exists is an error; otherwise, the new row replaces the old one.
void SealedFile::insert(SqliteDatabase& database, const SealedBox& box) const
{
    QList<SqliteValue> values{box.id};
    for (const QDateTime& date : box.dates)
        values.append(ReferenceDate::seconds(date));
    values.append(box.data);
    const QString sql = u"%1 INTO %2 (id, %3, encrypted_data) VALUES (?%4, ?)"_s.arg(
        m_format.isAppendOnly ? u"INSERT"_s : u"INSERT OR REPLACE"_s, m_format.table, m_format.dates.join(u", "),
        u", ?"_s.repeated(m_format.dates.size()));
    database.execute(sql, values);
}

void SealedFile::remove(const QStringList& ids)
{
    m_file.run([&](SqliteDatabase& database) {
        database.transaction([&] {
            for (const QString& id : ids)
                database.execute(u"DELETE FROM %1 WHERE id = ?"_s.arg(m_format.table), {id});
        });
    });
}

void SealedFile::removeAll()
{
    m_file.run([&](SqliteDatabase& database) { database.execute(u"DELETE FROM "_s + m_format.table); });
    QFile::remove(setAsidePath(m_file.path())); // the file that was set aside contains the same records
}

bool SealedFile::hasRows()
{
    bool hasRows = false;
    // Without a file there are no rows, so there's no need to run anything.
    if (QFile::exists(m_file.path())) {
        m_file.run([&](SqliteDatabase& database) {
            hasRows = SqliteStatement(database, u"SELECT 1 FROM "_s + m_format.table).next();
        });
    }
    return hasRows;
}

// `data[i]` is the new content for `boxes[i]`, so both lists must have the same length. An empty
// entry leaves its row as it is.
void SealedFile::replace(const QList<SealedBox>& boxes, const QList<QByteArray>& data)
{
    // The last condition compares the old content, so a row that was changed or deleted since it
    // was read isn't overwritten or brought back.
    const QString sql = u"UPDATE %1 SET encrypted_data = ? WHERE id = ? AND encrypted_data = ?"_s.arg(m_format.table);
    m_file.run([&](SqliteDatabase& database) {
        database.transaction([&] {
            for (int i = 0; i < boxes.size(); ++i) {
                if (!data[i].isEmpty())
                    database.execute(sql, {data[i], boxes[i].id, boxes[i].data});
            }
        });
    });
}

// The rows themselves aren't touched. Passing an ID again has no effect.
void SealedFile::ignoreRows(const QStringList& ids)
{
    m_file.run([&](SqliteDatabase& database) {
        database.transaction([&] {
            database.execute(u"CREATE TABLE IF NOT EXISTS put_aside (id TEXT PRIMARY KEY)"_s);
            for (const QString& id : ids)
                database.execute(u"INSERT OR IGNORE INTO put_aside VALUES (?)"_s, {id});
        });
    });
}

QString SealedFile::prepare()
{
    // The callback is empty because only what `run` does around it is wanted.
    m_file.run([](SqliteDatabase&) {});
    return m_file.path();
}

bool SealedFile::hasDamagedCopy() const
{
    return wasSetAside(m_file.path());
}

// Moves the damaged file to the trash, then removes the given rows from the current one. The rows
// go last, after a copy of the whole database that still contains them has been handed to the
// trash. If making the copy throws, nothing is deleted from the table.
void SealedFile::discardDamaged(const QStringList& ids)
{
    if (hasDamagedCopy())
        moveToTrash(setAsidePath(m_file.path()));
    if (ids.isEmpty())
        return;
    const QString copy = m_file.path() + u".removed"_s;
    // `VACUUM INTO` refuses to write to a file that already has content.
    QFile::remove(copy); // left over from a failure
    // This runs without a transaction, because SQLite doesn't allow `VACUUM` inside one.
    m_file.run([&](SqliteDatabase& database) { database.execute(u"VACUUM INTO ?"_s, {copy}); });
    moveToTrash(copy);
    remove(ids);
}

// Turns an `Error` into a log entry and `false`; other exceptions pass through. `purpose`
// continues the phrase "Failed to", so it should start with a verb.
bool SealedFile::attempt(const QString& purpose, const std::function<void()>& work) const
{
    try {
        work();
        return true;
    } catch (const Error& error) {
        logLine(u"%1 Failed to %2: %3"_s.arg(m_format.logPrefix, purpose, error.message()));
        return false;
    }
}
