#pragma once

#include "base/Error.h"

#include <openssl/err.h>

/// A failed OpenSSL call. Also clears the thread's error queue, because an error in it would make the next read from
/// any TLS connection fail.
class OpenSSLError : public Error
{
public:
    explicit OpenSSLError(const QString& message) : Error(message) { ERR_clear_error(); }
};
