#pragma once

#include "companion/http/CompanionResponseWriter.h"

#include <functional>
#include <QJsonObject>
#include <QMap>

/// A handler's answer: buffered in `body`, or written by `stream` and ended by closing the connection.
struct CompanionHTTPResponse
{
    using Stream = std::function<Task<>(CompanionResponseWriter*, std::stop_token)>;

    int status = 200;
    QMap<QByteArray, QByteArray> headers;
    QByteArray body;
    Stream stream;
    /// Learns, once, whether head and `body` went out on a live connection.
    std::function<void(bool wasSent)> onSent;

    static CompanionHTTPResponse json(const QJsonObject& members, int status = 200);
    /// `code` is a fixed word for programs, `detail` a sentence for people. Both are protocol, and not translated.
    static CompanionHTTPResponse refusal(int status, const QString& code, const QString& detail);
    static CompanionHTTPResponse badRequest(const QString& detail);
    /// Newline-delimited JSON under status 200, whose lines are made by `frame`.
    static CompanionHTTPResponse frames(Stream stream);
    static QByteArray frame(const QJsonObject& members);

    /// Status line, headers and the empty line.
    QByteArray head() const;
};
