#include "storage/SqliteDatabase.h"

#include "base/Files.h"
#include "storage/SqliteError.h"

#include <QFile>
#include <sqlite3.h>

using namespace Qt::StringLiterals;

void SqliteDatabase::Close::operator()(sqlite3* database) const
{
    sqlite3_close_v2(database);
}

SqliteDatabase::SqliteDatabase(const QString& path)
{
    // SQLite gives its journals the same permissions as the database. Don't open an existing file here: closing it
    // would release the locks that this process has on it.
    (void)QFile(path).open(QIODevice::WriteOnly | QIODevice::NewOnly, ownerOnly);
    QFile::setPermissions(path, ownerOnly);

    open(path, SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE, 100);
    // With these two settings, writing doesn't wait for the disk. A power failure may cost the latest changes, but
    // never damages the file.
    execute(u"PRAGMA journal_mode = WAL"_s);
    execute(u"PRAGMA synchronous = NORMAL"_s);
    execute(u"PRAGMA secure_delete = ON"_s); // otherwise, deleted rows would stay in the file's free pages
}

SqliteDatabase::SqliteDatabase(const QString& path, ReadOnly)
{
    open(path, SQLITE_OPEN_READONLY, 2000);
}

void SqliteDatabase::open(const QString& path, int flags, int busyMilliseconds)
{
    sqlite3* handle = nullptr;
    const int code = sqlite3_open_v2(path.toUtf8().constData(), &handle, flags, nullptr);
    m_handle.reset(handle);
    if (code != SQLITE_OK)
        throw SqliteError(code, sqlite3_errmsg(handle));
    sqlite3_extended_result_codes(handle, 1);
    sqlite3_busy_timeout(handle, busyMilliseconds);
}

void SqliteDatabase::execute(const QString& sql, const QList<SqliteValue>& values)
{
    SqliteStatement statement(*this, sql, values);
    while (statement.next()) {
    }
}

void SqliteDatabase::check()
{
    SqliteStatement check(*this, u"PRAGMA quick_check(1)"_s);
    if (const QString result = check.next() ? check.text(0) : QString(); result != u"ok")
        throw SqliteError(SQLITE_CORRUPT, result.toUtf8().constData());
}

void SqliteDatabase::transaction(const std::function<void()>& work)
{
    execute(u"BEGIN IMMEDIATE"_s);
    try {
        work();
        execute(u"COMMIT"_s);
    } catch (...) {
        // Ignore the result, because after some errors, SQLite has already rolled back.
        sqlite3_exec(m_handle.get(), "ROLLBACK", nullptr, nullptr, nullptr);
        throw;
    }
}
