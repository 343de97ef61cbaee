#pragma once

#include "storage/SqliteDatabase.h"

#include <functional>
#include <optional>
#include <QStringList>

/// A database that is opened, and given the table it lacks, when it is first needed. When it turns out to be damaged,
/// it is set aside, and the work done on a new one with all rows that could still be read.
class SqliteFile
{
public:
    /// `definitions` are the statements that create its one table and the indexes.
    SqliteFile(QString path, QStringList definitions, std::function<void()> begunAnew = [] {});

    /// What fails throws an Error. Work that meets damage is done again from its start.
    void run(const std::function<void(SqliteDatabase&)>& work);

    /// Does what `run` does about damage, for another connection that has met it.
    void restore();

    /// Moves what stands in the journal into the file and empties the journal: a copy of the file alone is then
    /// complete, and what was deleted is in neither. Waits for the disk. A failure loses nothing and is logged.
    void checkpoint();

    const QString& path() const { return m_path; }

private:
    SqliteDatabase& database();
    SqliteDatabase open(const QString& path) const;

    const QString m_path;
    const QStringList m_definitions;
    const std::function<void()> m_begunAnew;
    std::optional<SqliteDatabase> m_database;
};
