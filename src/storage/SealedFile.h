#pragma once

#include "storage/SealedTableFormat.h"
#include "storage/SqliteFile.h"

#include <QDateTime>
#include <QUuid>

/// A row as it lies in the file.
struct SealedBox
{
    QString id;
    QList<QDateTime> dates;
    QByteArray data;
    bool isPutAside = false; ///< not missed while it doesn't open
};

/// The database file of one table of sealed rows. What fails throws an Error.
class SealedFile
{
public:
    SealedFile(SealedTableFormat format, const QString& folder, std::function<void()> begunAnew);

    /// Every row, in no order.
    QList<SealedBox> read();
    /// Replaces the row with this id, unless the table is append-only: then it throws a SqliteError, a `duplicate`.
    void write(const SealedBox& box);
    /// In one transaction: all of them or none.
    void writeAll(const QList<SealedBox>& boxes);
    void remove(const QString& id);
    void removeAll();
    /// Makes sure that file and table exist, and returns the path for a worker's own connection.
    QString prepare();
    /// For a worker whose connection has met damage.
    void restore() { m_file.restore(); }
    bool hasRows();
    /// Replaces what these rows hold, each unless it has changed since.
    void replace(const QList<SealedBox>& boxes, const QList<QByteArray>& data);
    /// These rows aren't missed while they don't open. They stay where they are.
    void putAside(const QStringList& ids);
    /// Whether rows may be missing, because the file was damaged once and the old one still lies there.
    bool hasLostRows() const;
    /// Moves the damaged file to the trash, and these rows, too.
    void discardDamaged(const QStringList& ids);
    void checkpoint() { m_file.checkpoint(); }

    /// Does work on the file. False when that throws, which the log tells as "Failed to <purpose>".
    bool attempt(const QString& purpose, const std::function<void()>& work) const;

private:
    void insert(SqliteDatabase& database, const SealedBox& box) const;

    const SealedTableFormat m_format;
    SqliteFile m_file;
};
