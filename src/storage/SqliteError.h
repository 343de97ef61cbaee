#pragma once

#include "base/Error.h"

/// What SQLite reported, in its own words.
class SqliteError : public Error
{
public:
    enum class Kind { damaged, busy, duplicate, other };

    SqliteError(int code, const char* message);

    const Kind kind;
};
