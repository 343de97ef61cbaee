#pragma once

#include "base/http/HttpHeaders.h"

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

    /// Until a request can be sent. A machine that sleeps or is in another network refuses nothing, and the system
    /// would try for over two minutes.
    std::chrono::milliseconds connectLimit = std::chrono::seconds(8);
    /// Timeouts: without any traffic, also while connecting, and for the whole exchange. Zero is no limit.
    std::chrono::milliseconds idleLimit = std::chrono::seconds(60);
    std::chrono::milliseconds totalLimit = {};

    /// Certificate pinning: SHA-256 of the only certificate to accept, in lower-case hexadecimal digits. Its issuer
    /// isn't checked then.
    std::optional<QByteArray> certificateHash = {};
    /// SHA-256 of the certificate's public key, if that is known: then a renewed certificate is accepted, too.
    QByteArray certificateKeyHash = {};
};
