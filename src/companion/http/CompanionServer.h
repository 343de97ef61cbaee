#pragma once

#include "companion/http/CompanionConnection.h"

#include <QSslConfiguration>
#include <QTcpServer>

/// An HTTPS server that answers one request per connection. Not a QSslServer, because that stops accepting connections
/// for good after 30 unfinished handshakes.
class CompanionServer : public QTcpServer
{
    Q_OBJECT

public:
    explicit CompanionServer(Dispatch dispatch, ConnectionLimits limits = {});

    /// Does nothing if the server is running. Throws an Error if the port isn't available.
    void start(const QSslConfiguration& identity, quint16 port, bool loopbackOnly);
    /// Uses this certificate from the next connection on.
    void setIdentity(const QSslConfiguration& identity) { m_identity = identity; }
    /// Stops listening. Connections that have already been accepted finish their request.
    void stop();

    bool isRunning() const { return isListening(); }
    quint16 port() const { return serverPort(); }

Q_SIGNALS:
    /// Sent after every successful `start` and every `stop`.
    void stateChanged();

private:
    void incomingConnection(qintptr descriptor) override;

    const Dispatch m_dispatch;
    const ConnectionLimits m_limits;
    QSslConfiguration m_identity;
    QList<QHostAddress> m_peers; ///< the other side of each open connection
};
