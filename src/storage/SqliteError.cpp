/*
 * Sorts SQLite's result codes into a few kinds.
 */
#include "storage/SqliteError.h"

#include <sqlite3.h>

namespace {
SqliteError::Kind kindOf(int code)
{
    if (code == SQLITE_CONSTRAINT_PRIMARYKEY || code == SQLITE_CONSTRAINT_UNIQUE)
        return SqliteError::Kind::duplicate;
    // An extended code has its primary code in the low byte: SQLITE_BUSY_SNAPSHOT is 517, and 517
    // & 0xff is 5, SQLITE_BUSY.
    switch (code & 0xff) {
    case SQLITE_CORRUPT:
    case SQLITE_NOTADB:
        return SqliteError::Kind::damaged;
    case SQLITE_BUSY:
    case SQLITE_LOCKED:
        return SqliteError::Kind::busy;
    default:
        return SqliteError::Kind::other;
    }
}
} // namespace

SqliteError::SqliteError(int code, const char* message) : Error(QString::fromUtf8(message)), kind(kindOf(code)) {}
