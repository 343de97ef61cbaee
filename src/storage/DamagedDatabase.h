#pragma once

#include "storage/SqliteStatement.h"

#include <optional>
#include <QFile>

/// A database file that SQLite no longer reads. Its pages are read one by one, so that a damaged one costs the rows
/// that lie in it, and no others.
class DamagedDatabase
{
public:
    /// Throws a FileError when the file can't be opened.
    explicit DamagedDatabase(const QString& path);

    /// Adds the rows that can be read to the only table of this database, under their old row ids. Returns how many.
    qsizetype copyRows(SqliteDatabase& database);

private:
    QByteArray page(quint32 number);
    /// Each row begins with its row id.
    QList<QList<SqliteValue>> rowsIn(const QByteArray& page);
    std::optional<QList<SqliteValue>> rowAt(QByteArrayView place);

    QFile m_file;
};
