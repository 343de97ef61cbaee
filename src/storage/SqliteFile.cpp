#include "storage/SqliteFile.h"

#include "base/Files.h"
#include "base/Log.h"
#include "storage/DamagedDatabase.h"
#include "storage/SqliteError.h"

#include <QFileInfo>

using namespace Qt::StringLiterals;

namespace {
QStringList withJournalFiles(const QString& path)
{
    return {path, path + u"-wal"_s, path + u"-shm"_s};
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
    qsizetype rows = 0;
    {
        SqliteDatabase database = open(restored);
        rows = DamagedDatabase(m_path).copyRows(database);
    }
    // If a journal were left, SQLite would apply it to the new file.
    for (const QString& file : withJournalFiles(m_path)) {
        if (QFile::exists(file))
            setAside(file);
    }
    moveFile(restored, m_path);
    logLine(u"Restored %1 rows of %2"_s.arg(rows).arg(QFileInfo(m_path).fileName()));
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
