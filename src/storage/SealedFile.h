#pragma once

#include "storage/SealedTableFormat.h"
#include "storage/SqliteFile.h"

#include <QDateTime>
#include <QUuid>

/// A row as it's stored in the file.
struct SealedBox
{
    QString id;
    QList<QDateTime> dates;
    QByteArray data;
    bool isIgnored = false; ///< the user agreed to work without this row while it can't be decrypted
};

/// The database file for a table of encrypted rows. Calls `onRestored` after replacing a damaged file.
class SealedFile
{
public:
    SealedFile(SealedTableFormat format, const QString& folder, std::function<void()> onRestored);

    /// Returns all rows in no particular order.
    static QList<SealedBox> read(SqliteDatabase& database, const SealedTableFormat& format);
    /// Whether it only takes a few milliseconds to read and decrypt all rows.
    bool isSmall() const;
    /// Replaces the row with this ID. If the table is append-only and already has the row, throws a SqliteError of the
    /// kind `duplicate`.
    void write(const SealedBox& box);
    /// Writes either all boxes or none.
    void writeAll(const QList<SealedBox>& boxes);
    void remove(const QStringList& ids);
    void removeAll();
    /// Makes sure that the file and its table exist. Returns the path, so that a worker thread can open its own
    /// connection.
    QString prepare();
    /// Call this if a worker's connection found damage.
    void restore() { m_file.restore(); }
    bool hasRows();
    /// Replaces the contents of these rows, except for rows that have changed since they were read.
    void replace(const QList<SealedBox>& boxes, const QList<QByteArray>& data);
    /// Marks rows that the user can do without while they can't be decrypted. The rows stay in the table.
    void ignoreRows(const QStringList& ids);
    /// Whether a damaged version of the file was set aside and still exists. Rows may be missing then.
    bool hasDamagedCopy() const;
    /// Moves the damaged file to the trash, and removes the rows with these IDs. A copy of the table with these rows
    /// also goes to the trash.
    void discardDamaged(const QStringList& ids);
    void checkpoint() { m_file.checkpoint(); }

    /// Runs the function. If it throws, returns false and logs "Failed to <purpose>".
    bool attempt(const QString& purpose, const std::function<void()>& work) const;

private:
    void insert(SqliteDatabase& database, const SealedBox& box) const;

    const SealedTableFormat m_format;
    SqliteFile m_file;
};
