#pragma once

#include "base/http/HttpHeaders.h"

#include <chrono>
#include <functional>
#include <optional>
#include <QString>

struct HttpRequest
{
    QByteArray method = "GET";
    QString url;
    /// Sent unchanged. Only Host and Content-Length are added.
    HttpHeaders headers = {};
    QByteArray body = {};

    /// How long connecting may take. A computer that is asleep or on another network doesn't refuse the connection, and
    /// the system would keep trying for more than two minutes.
    std::chrono::milliseconds connectLimit = std::chrono::seconds(8);
    /// The longest time without any traffic, including while connecting, and the longest time for the whole exchange.
    /// Zero means no limit.
    std::chrono::milliseconds idleLimit = std::chrono::seconds(60);
    std::chrono::milliseconds totalLimit = {};
    /// Called when the idle limit is over, for servers that may be busy with other requests. Returns how much longer to
    /// wait.
    std::function<std::chrono::milliseconds()> extraTime = {};

    /// Certificate pinning: the SHA-256 of the only certificate to accept, in lowercase hexadecimal. Its issuer isn't
    /// checked.
    std::optional<QByteArray> certificateHash = {};
    /// The SHA-256 of the certificate's public key, if known. If it's set, a renewed certificate with the same key is
    /// also accepted.
    QByteArray certificateKeyHash = {};
};
