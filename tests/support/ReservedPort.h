#pragma once

#include <QTcpSocket>

/// A port on which a server can listen, and which the system gives to nobody else while this object lives.
class ReservedPort
{
public:
    ReservedPort() { m_socket.bind(QHostAddress::Any, 0, QAbstractSocket::ShareAddress); }

    quint16 number() const { return m_socket.localPort(); }
    /// Refuses connections until a server listens there.
    QString url() const { return QStringLiteral("http://127.0.0.1:%1").arg(number()); }

private:
    QTcpSocket m_socket; ///< bound, and never listening
};
