#include "storage/SqliteFile.h"

#include "base/Files.h"
#include "base/Log.h"
#include "storage/SqliteError.h"

#include <QFileInfo>

using namespace Qt::StringLiterals;

namespace {
QStringList withJournalFiles(const QString& path)
{
    return {path, path + u"-wal"_s, path + u"-shm"_s};
}

/// The query's rows in a damaged file. If there's damage in the middle, also reads the file from the end, so that it
/// only costs the rows there.
QList<QList<SqliteValue>> readableRows(const QString& file, const QString& query)
{
    QList<QList<SqliteValue>> rows;
    for (const QString& order : {u" ASC"_s, u" DESC"_s}) {
        try {
            SqliteDatabase database(file, SqliteDatabase::readOnly);
            // Otherwise, SQLite rejects a file that has lost its end.
            database.execute(u"PRAGMA writable_schema = ON"_s);
            for (SqliteStatement row(database, query + order); row.next();)
                rows.append(row.values());
            break;
        } catch (const SqliteError& error) {
            logLine(u"%1 can only be read in part: %2"_s.arg(QFileInfo(file).fileName(), error.message()));
        }
    }
    return rows;
}

/// Copies a damaged file's rows to the only table in this database.
void copyRows(const QString& damagedFile, SqliteDatabase& database)
{
    SqliteStatement table(database, u"SELECT t.name, group_concat(c.name) FROM sqlite_master t, "
                                    "pragma_table_info(t.name) c WHERE t.type = 'table'"_s);
    table.next();
    const QString columns = u"rowid,"_s + table.text(1);
    const QString query = u"SELECT %1 FROM %2 ORDER BY rowid"_s.arg(columns, table.text(0));
    const QString insert = u"INSERT OR IGNORE INTO %1 (%2) VALUES (?%3)"_s.arg(table.text(0), columns,
                                                                               u", ?"_s.repeated(columns.count(u',')));
    database.transaction([&] {
        for (const QList<SqliteValue>& row : readableRows(damagedFile, query))
            database.execute(insert, row);
    });
}
} // namespace

SqliteFile::SqliteFile(QString path, QStringList definitions, std::function<void()> onRestored)
    : m_path(std::move(path)), m_definitions(std::move(definitions)), m_onRestored(std::move(onRestored))
{
}

void SqliteFile::run(const std::function<void(SqliteDatabase&)>& work)
{
    try {
        return work(database());
    } catch (const SqliteError& error) {
        if (error.kind != SqliteError::Kind::damaged)
            throw;
    }
    restore();
    work(database());
}

void SqliteFile::restore()
{
    m_database.reset(); // closing the database also moves the journal into the file
    const QString restored = m_path + u".restored"_s;
    for (const QString& leftOver : withJournalFiles(restored))
        QFile::remove(leftOver);
    {
        SqliteDatabase database = open(restored);
        copyRows(m_path, database);
    }
    // If a journal were left, SQLite would apply it to the new file.
    for (const QString& file : withJournalFiles(m_path)) {
        if (QFile::exists(file))
            setAside(file);
    }
    moveFile(restored, m_path);
    logLine(u"Restored the intact rows of %1"_s.arg(QFileInfo(m_path).fileName()));
    m_onRestored();
}

void SqliteFile::checkpoint()
{
    try {
        if (m_database)
            m_database->execute(u"PRAGMA wal_checkpoint(TRUNCATE)"_s);
    } catch (const SqliteError& error) {
        logLine(u"Failed to checkpoint %1: %2"_s.arg(QFileInfo(m_path).fileName(), error.message()));
    }
}

SqliteDatabase& SqliteFile::database()
{
    if (!m_database)
        m_database = open(m_path);
    return *m_database;
}

SqliteDatabase SqliteFile::open(const QString& path) const
{
    SqliteDatabase opened(path);
    for (const QString& definition : m_definitions)
        opened.execute(definition);
    return opened;
}
