#pragma once

#include "storage/SqliteStatement.h"

#include <memory>

struct sqlite3;

/// A database file. What fails throws a SqliteError.
class SqliteDatabase
{
public:
    /// Opens the file; a new one is readable by the user alone.
    explicit SqliteDatabase(const QString& path);

    void execute(const QString& sql, const QList<SqliteValue>& values = {});

private:
    friend class SqliteStatement;

    struct Close
    {
        void operator()(sqlite3* database) const;
    };

    std::unique_ptr<sqlite3, Close> m_handle;
};
