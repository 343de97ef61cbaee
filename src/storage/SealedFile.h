#pragma once

#include "storage/SealedTableFormat.h"
#include "storage/SqliteDatabase.h"

#include <functional>
#include <optional>
#include <QDateTime>
#include <QUuid>

/// A row as it lies in the file.
struct SealedBox
{
    QString id;
    QList<QDateTime> dates;
    QByteArray data;
};

/// The database file of one table of sealed rows. What fails throws an Error.
///
/// It is opened when it is first needed. When it turns out to be damaged, it is set aside and the work done on a new
/// one.
class SealedFile
{
public:
    SealedFile(SealedTableFormat format, const QString& folder, std::function<void()> begunAnew);

    /// Every row, in no order.
    QList<SealedBox> read();
    /// Replaces the row with this id, unless the table is append-only: then it throws a SqliteError, a `duplicate`.
    void write(const SealedBox& box);
    void remove(const QString& id);
    void removeAll();

private:
    void run(const std::function<void(SqliteDatabase&)>& work);
    SqliteDatabase& database();

    const SealedTableFormat m_format;
    const QString m_path;
    const std::function<void()> m_begunAnew;
    std::optional<SqliteDatabase> m_database;
};
