#pragma once

#include "storage/SqliteStatement.h"

#include <functional>
#include <memory>

struct sqlite3;

/// A database file. Failures are thrown as a SqliteError.
class SqliteDatabase
{
public:
    /// Opens the file. If it's new, only the user can read it.
    explicit SqliteDatabase(const QString& path);

    enum ReadOnly { readOnly };
    /// Opens another program's file without changing anything. If that program is writing, queries wait up to two
    /// seconds.
    SqliteDatabase(const QString& path, ReadOnly);

    void execute(const QString& sql, const QList<SqliteValue>& values = {});
    /// Runs the function and commits its changes. If it throws, rolls them back and rethrows the error.
    void transaction(const std::function<void()>& work);
    /// Throws if the file is damaged. This is necessary because a flipped bit can hide rows without causing an error.
    /// Takes less time than reading the rows.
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
