#pragma once

#include "platform/SocketPeer.h"

#include <QJsonObject>
#include <QMap>

/// One request, as the server has read it.
struct CompanionHTTPRequest
{
    QByteArray method;
    QByteArray path;                      ///< without the query, not percent-decoded
    QMap<QByteArray, QByteArray> query;   ///< only the values are percent-decoded
    QMap<QByteArray, QByteArray> headers; ///< under their names as sent
    QByteArray body;
    bool isLoopback = false;
    SocketPeer peer;

    /// Parses what stands before the empty line; throws an Error for a bad request line.
    static CompanionHTTPRequest fromHead(const QByteArray& head);

    /// The value under this name, in whatever letter case; empty when there is none.
    QByteArray header(QByteArrayView name) const;
    /// Zero when none is announced, or it is no length.
    qint64 contentLength() const;
    /// The body's members; none when it is no JSON object.
    QJsonObject members() const;
};
