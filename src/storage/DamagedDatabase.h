#pragma once

#include "storage/SqliteStatement.h"

#include <optional>
#include <QFile>

/// A database file that SQLite can no longer read. Reads its pages one by one, so that a damaged page only costs the
/// rows in it.
class DamagedDatabase
{
public:
    /// Throws a FileError if the file can't be opened.
    explicit DamagedDatabase(const QString& path);

    /// Copies all readable rows to the only table in this database, and keeps their row IDs. Returns the number of
    /// rows.
    qsizetype copyRows(SqliteDatabase& database);

private:
    QByteArray page(quint32 number);
    /// Each row begins with its row ID.
    QList<QList<SqliteValue>> rowsIn(const QByteArray& page);
    /// Takes the part of a page that begins with the row's cell. Returns nothing if the row is damaged.
    std::optional<QList<SqliteValue>> rowAt(QByteArrayView pageFromCell);

    QFile m_file;
};
