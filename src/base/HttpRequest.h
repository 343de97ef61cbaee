#pragma once

#include "base/HttpHeaders.h"

#include <chrono>
#include <optional>
#include <QString>

struct HttpRequest
{
    QByteArray method = "GET";
    QString url;
    /// Sent as they stand. Only Host and Content-Length are added.
    HttpHeaders headers = {};
    QByteArray body = {};

    /// The longest silence, also while connecting, and the longest whole exchange. Zero is no limit.
    std::chrono::milliseconds idleLimit = std::chrono::seconds(60);
    std::chrono::milliseconds totalLimit = {};

    /// SHA-256 of the only certificate to accept, in lower-case hexadecimal digits. Whoever signed it doesn't matter
    /// then.
    std::optional<QByteArray> certificateHash = {};
};
