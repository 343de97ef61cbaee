#pragma once

#include "base/Error.h"

#include <openssl/err.h>

/// A failed call of OpenSSL. It empties the thread's error queue, where an entry would fail the next read of any TLS
/// connection.
class OpenSSLError : public Error
{
public:
    explicit OpenSSLError(const QString& message) : Error(message) { ERR_clear_error(); }
};
