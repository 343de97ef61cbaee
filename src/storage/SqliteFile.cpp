#include "storage/SqliteFile.h"

#include "base/Files.h"
#include "base/Log.h"
#include "storage/SqliteError.h"

#include <QFileInfo>

using namespace Qt::StringLiterals;

SqliteFile::SqliteFile(QString path, QStringList tables, std::function<void()> begunAnew)
    : m_path(std::move(path)), m_tables(std::move(tables)), m_begunAnew(std::move(begunAnew))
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
    m_database.reset(); // this also writes its journal into the file and removes it
    setAside(m_path);
    m_begunAnew();
    work(database());
}

void SqliteFile::checkpoint()
{
    try {
        if (m_database)
            m_database->execute(u"PRAGMA wal_checkpoint(TRUNCATE)"_s);
    } catch (const SqliteError& error) {
        logLine(u"[Quorin] Failed to checkpoint %1: %2"_s.arg(QFileInfo(m_path).fileName(), error.message()));
    }
}

SqliteDatabase& SqliteFile::database()
{
    if (!m_database) {
        SqliteDatabase opened(m_path);
        for (const QString& table : m_tables)
            opened.execute(table);
        m_database = std::move(opened);
    }
    return *m_database;
}
