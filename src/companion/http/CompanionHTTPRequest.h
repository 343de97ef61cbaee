#pragma once

#include "platform/SocketPeer.h"

#include <QJsonObject>
#include <QMap>

struct CompanionHTTPRequest
{
    QByteArray method;
    QByteArray path;                      ///< without the query, not percent-decoded
    QMap<QByteArray, QByteArray> query;   ///< only the values are percent-decoded
    QMap<QByteArray, QByteArray> headers; ///< the names keep the case in which they were sent
    QByteArray body;
    bool isLoopback = false;
    SocketPeer peer;

    /// Parses everything before the empty line. Throws an Error for a bad request line.
    static CompanionHTTPRequest fromHead(const QByteArray& head);

    /// Ignores the case of the name. Empty if there's no such header.
    QByteArray header(QByteArrayView name) const;
    /// Zero if the length is missing or invalid.
    qint64 contentLength() const;
    /// The members of the body. Empty if it isn't a JSON object.
    QJsonObject members() const;
};
