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

    /// Copies all readable rows to the only table in this database, and keeps their row IDs. Returns how many there
    /// were.
    qsizetype copyRows(SqliteDatabase& database);

private:
    QByteArray page(quint32 number);
    /// Each row begins with its row ID.
    QList<QList<SqliteValue>> rowsIn(const QByteArray& page);
    std::optional<QList<SqliteValue>> rowAt(QByteArrayView place);

    QFile m_file;
};
