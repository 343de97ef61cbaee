#pragma once

#include "storage/SqliteStatement.h"

#include <functional>
#include <memory>

struct sqlite3;

/// A database file. What fails throws a SqliteError.
class SqliteDatabase
{
public:
    /// Opens the file; a new one is readable by the user alone.
    explicit SqliteDatabase(const QString& path);

    enum ReadOnly { readOnly };
    /// Opens a file of another program, and changes nothing in it. A query waits two seconds for one that is writing.
    SqliteDatabase(const QString& path, ReadOnly);

    void execute(const QString& sql, const QList<SqliteValue>& values = {});
    /// Commits what the work does, or rolls it back and throws its error on.
    void transaction(const std::function<void()>& work);
    /// Throws when the file is damaged. A flipped bit can hide rows without an error elsewhere. Takes less time than
    /// reading them.
    void check();

private:
    friend class SqliteStatement;

    struct Close
    {
        void operator()(sqlite3* database) const;
    };

    void open(const QString& path, int flags, int busyMilliseconds);

    std::unique_ptr<sqlite3, Close> m_handle;
};
