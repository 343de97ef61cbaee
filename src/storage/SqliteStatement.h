#pragma once

#include <memory>
#include <QByteArray>
#include <QList>
#include <QString>
#include <variant>

struct sqlite3_stmt;
class SqliteDatabase;

using SqliteValue = std::variant<std::monostate, qint64, double, QString, QByteArray>;

/// A prepared statement and its current row. Failures are thrown as a SqliteError.
class SqliteStatement
{
public:
    /// The values replace the question marks, in order.
    SqliteStatement(SqliteDatabase& database, const QString& sql, const QList<SqliteValue>& values = {});

    /// Goes to the first or next row. Returns false if there is none.
    bool next();

    // The columns of the current row, starting at 0. NULL is returned as 0 or empty.
    qint64 integer(int column) const;
    double number(int column) const;
    QString text(int column) const;
    QByteArray bytes(int column) const;
    /// All columns of the current row.
    QList<SqliteValue> values() const;

private:
    struct Finalize
    {
        void operator()(sqlite3_stmt* statement) const;
    };

    std::unique_ptr<sqlite3_stmt, Finalize> m_handle;
};
