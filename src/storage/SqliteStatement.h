#pragma once

#include <memory>
#include <QByteArray>
#include <QList>
#include <QString>
#include <variant>

struct sqlite3_stmt;
class SqliteDatabase;

using SqliteValue = std::variant<std::monostate, qint64, double, QString, QByteArray>;

/// A prepared statement and its current row. What fails throws a SqliteError.
class SqliteStatement
{
public:
    /// The values stand for the question marks, in their order.
    SqliteStatement(SqliteDatabase& database, const QString& sql, const QList<SqliteValue>& values = {});

    /// Goes to the first or next row; false when there is none.
    bool next();

    // The columns of the current row, counted from 0; what is NULL reads as 0 or empty.
    qint64 integer(int column) const;
    double number(int column) const;
    QString text(int column) const;
    QByteArray bytes(int column) const;

private:
    struct Finalize
    {
        void operator()(sqlite3_stmt* statement) const;
    };

    std::unique_ptr<sqlite3_stmt, Finalize> m_handle;
};
