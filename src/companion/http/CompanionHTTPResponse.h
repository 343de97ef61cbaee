#pragma once

#include "companion/http/CompanionResponseWriter.h"

#include <functional>
#include <QJsonObject>
#include <QMap>

/// A handler's answer: either all of it in `body`, or written by `stream`, which ends by closing the connection.
struct CompanionHTTPResponse
{
    using Stream = std::function<Task<>(CompanionResponseWriter*, std::stop_token)>;

    int status = 200;
    QMap<QByteArray, QByteArray> headers;
    QByteArray body;
    Stream stream;
    /// Called once. `wasSent` is true if the head and `body` were sent while the peer was still connected.
    std::function<void(bool wasSent)> onSent;

    static CompanionHTTPResponse json(const QJsonObject& members, int status = 200);
    /// `code` is a fixed word for programs, and `detail` a sentence for people. Both are part of the protocol, so they
    /// aren't translated.
    static CompanionHTTPResponse refusal(int status, const QString& code, const QString& detail);
    static CompanionHTTPResponse badRequest(const QString& detail);
    /// Status 200 and newline-delimited JSON. `frame` makes the lines.
    static CompanionHTTPResponse frames(Stream stream);
    static QByteArray frame(const QJsonObject& members);

    /// The status line, the headers, and the empty line.
    QByteArray head() const;
};
