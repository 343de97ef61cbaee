#pragma once

#include <QTcpSocket>

/// A port for a server. As long as this object exists, the system doesn't give it to anybody else.
class ReservedPort
{
public:
    ReservedPort() { m_socket.bind(QHostAddress::Any, 0, QAbstractSocket::ShareAddress); }

    quint16 number() const { return m_socket.localPort(); }
    /// Connections are refused until a server listens there.
    QString url() const { return QStringLiteral("http://127.0.0.1:%1").arg(number()); }

private:
    QTcpSocket m_socket; ///< bound, but never listening
};
