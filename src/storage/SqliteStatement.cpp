/*
 * Runs SQL on a database connection and converts values between Qt and SQLite. The constructor
 * prepares the text and binds the values, `next` steps to a row, and the getters then read that
 * row's columns. The getters need a preceding `next` that returned true. Error codes from
 * preparing, binding and stepping become a SqliteError with the connection's message.
 */
#include "storage/SqliteStatement.h"

#include "storage/SqliteDatabase.h"
#include "storage/SqliteError.h"

#include <sqlite3.h>

namespace {
// The message belongs to the connection's latest call, so check a code before making another call
// on the same connection.
void check(int code, sqlite3* database)
{
    if (code != SQLITE_OK)
        throw SqliteError(code, sqlite3_errmsg(database));
}

// The `bind` overloads cover the alternatives of SqliteValue, and `std::visit` picks one by type.
// A new alternative needs its own overload here.
int bind(sqlite3_stmt* statement, int position, std::monostate)
{
    return sqlite3_bind_null(statement, position);
}

int bind(sqlite3_stmt* statement, int position, qint64 value)
{
    return sqlite3_bind_int64(statement, position, value);
}

int bind(sqlite3_stmt* statement, int position, double value)
{
    return sqlite3_bind_double(statement, position, value);
}

int bind(sqlite3_stmt* statement, int position, const QString& value)
{
    const QByteArray text = value.toUtf8();
    // SQLITE_TRANSIENT makes SQLite copy the bytes. That's necessary because `text` is destroyed
    // on return, before the statement runs.
    return sqlite3_bind_text64(statement, position, text.constData(), text.size(), SQLITE_TRANSIENT, SQLITE_UTF8);
}

int bind(sqlite3_stmt* statement, int position, const QByteArray& value)
{
    return sqlite3_bind_blob64(statement, position, value.constData(), value.size(), SQLITE_TRANSIENT);
}
} // namespace

void SqliteStatement::Finalize::operator()(sqlite3_stmt* statement) const
{
    sqlite3_finalize(statement);
}

SqliteStatement::SqliteStatement(SqliteDatabase& database, const QString& sql, const QList<SqliteValue>& values)
{
    sqlite3* const connection = database.m_handle.get();
    const QByteArray text = sql.toUtf8();
    sqlite3_stmt* statement = nullptr;
    check(sqlite3_prepare_v2(connection, text.constData(), int(text.size()), &statement, nullptr), connection);
    // Take ownership before binding: if a bind below throws, the member's destructor still
    // finalizes the statement.
    m_handle.reset(statement);
    int position = 0;
    for (const SqliteValue& value : values) {
        // SQLite counts parameters from 1, so the first value goes to position 1 and the second to
        // 2.
        ++position;
        check(std::visit([&](const auto& content) { return bind(statement, position, content); }, value), connection);
    }
}

bool SqliteStatement::next()
{
    const int code = sqlite3_step(m_handle.get());
    if (code != SQLITE_ROW && code != SQLITE_DONE)
        throw SqliteError(code, sqlite3_errmsg(sqlite3_db_handle(m_handle.get())));
    return code == SQLITE_ROW;
}

qint64 SqliteStatement::integer(int column) const
{
    return sqlite3_column_int64(m_handle.get(), column);
}

double SqliteStatement::number(int column) const
{
    return sqlite3_column_double(m_handle.get(), column);
}

QString SqliteStatement::text(int column) const
{
    // Get the text before its size. This call may convert the column to UTF-8, and the size has to
    // be that of the converted text. For NULL, the pointer is null and the size 0, which gives an
    // empty string.
    const auto* const text = reinterpret_cast<const char*>(sqlite3_column_text(m_handle.get(), column));
    return QString::fromUtf8(text, sqlite3_column_bytes(m_handle.get(), column));
}

QList<SqliteValue> SqliteStatement::values() const
{
    // Each element starts out as `std::monostate`, so NULL columns need no case below and can be
    // bound as NULL again.
    QList<SqliteValue> values(sqlite3_column_count(m_handle.get()));
    for (int column = 0; column < values.size(); ++column) {
        switch (sqlite3_column_type(m_handle.get(), column)) {
        case SQLITE_INTEGER:
            values[column] = integer(column);
            break;
        case SQLITE_FLOAT:
            values[column] = number(column);
            break;
        case SQLITE_TEXT:
            values[column] = text(column);
            break;
        case SQLITE_BLOB:
            values[column] = bytes(column);
            break;
        default:
            break;
        }
    }
    return values;
}

QByteArray SqliteStatement::bytes(int column) const
{
    const auto* const bytes = static_cast<const char*>(sqlite3_column_blob(m_handle.get(), column));
    return QByteArray(bytes, sqlite3_column_bytes(m_handle.get(), column));
}
