#pragma once

#include "base/Task.h"

#include <QJsonObject>

// The messages of JSON-RPC 2.0, as far as a client needs them.

struct MCPJSONRPCRequest
{
    QString method;
    std::optional<QJsonObject> params = {};

    /// Returns one line of JSON. The transport chooses the ID.
    QByteArray encoded(qint64 id) const;
};

struct MCPJSONRPCNotification
{
    QString method;

    QByteArray encoded() const;
};

struct MCPJSONRPCError
{
    qint64 code = 0;
    QString message;
};

struct MCPJSONRPCResponse
{
    std::optional<qint64> id;
    std::optional<QJsonValue> result;
    std::optional<MCPJSONRPCError> error;
    bool isLarge = false; ///< so large that extracting its text would freeze the windows
};

/// A message from a server. For a notification, both fields are empty.
struct MCPServerMessage
{
    std::optional<MCPJSONRPCResponse> response;
    /// The answer to send if the message is a request. The server's tool may be waiting for it.
    std::optional<QByteArray> reply;

    /// Large messages are parsed on a worker thread. Throws a JsonError.
    static Task<MCPServerMessage> read(QByteArray text);
};
