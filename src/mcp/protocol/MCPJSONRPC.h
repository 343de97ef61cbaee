#pragma once

#include "base/Task.h"

#include <QJsonObject>

// The messages of JSON-RPC 2.0, as far as a client writes and reads them.

struct MCPJSONRPCRequest
{
    QString method;
    std::optional<QJsonObject> params = {};

    /// One line of JSON. The id is the transport's to give.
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
    bool isLarge = false; ///< taking its texts out would hold up the windows
};

/// What a server has sent. A notification has neither field.
struct MCPServerMessage
{
    std::optional<MCPJSONRPCResponse> response;
    /// For a request of the server's own, what must be sent back: its tool waits for that.
    std::optional<QByteArray> reply;

    /// Parses a large text on a worker. Throws a JsonError.
    static Task<MCPServerMessage> read(QByteArray text);
};
