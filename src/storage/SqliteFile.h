#pragma once

#include "storage/SqliteDatabase.h"

#include <functional>
#include <optional>
#include <QStringList>

/// A database that is opened on first use, and gets its table if it doesn't have one. If the file turns out to be
/// damaged, it's set aside. A new file gets all rows that can still be read, and the work continues there.
class SqliteFile
{
public:
    /// `definitions` are the SQL statements that create the only table and its indexes.
    SqliteFile(QString path, QStringList definitions, std::function<void()> onRestored = [] {});

    /// Failures are thrown as an Error. If the work finds damage, it starts over with the restored file.
    void run(const std::function<void(SqliteDatabase&)>& work);

    /// Restores a damaged file, as `run` does. Call this if another connection found the damage.
    void restore();

    /// Moves everything from the journal into the file. After that, a copy of the file alone is complete, and deleted
    /// rows are in neither. Waits for the disk. A failure is logged, and nothing is lost.
    void checkpoint();

    const QString& path() const { return m_path; }

private:
    SqliteDatabase& database();
    SqliteDatabase open(const QString& path) const;

    const QString m_path;
    const QStringList m_definitions;
    const std::function<void()> m_onRestored;
    std::optional<SqliteDatabase> m_database;
};
