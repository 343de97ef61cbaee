/*
 * An SQLite failure with its message and a kind to branch on.
 */
#pragma once

#include "base/Error.h"

class SqliteError : public Error
{
public:
    enum class Kind { damaged, busy, duplicate, other };

    SqliteError(int code, const char* message);

    const Kind kind;
};
