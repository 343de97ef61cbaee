/*
 * Accepts TCP connections, applies the limits by peer address, and leaves each accepted one to a
 * CompanionConnection that manages its own lifetime. `m_peers` has one entry per living connection
 * object and is the basis for all the counts. A connection receives its own copy of the TLS
 * configuration, so a new identity affects only later ones.
 */
#include "companion/http/CompanionServer.h"

#include "base/Error.h"
#include "base/Log.h"
#include "base/Task.h"

#include <sys/socket.h>

using namespace Qt::StringLiterals;

namespace {
/// Null if the peer has already disconnected.
QHostAddress peerOf(qintptr descriptor)
{
    // Stays zeroed if `getpeername` fails, which makes the resulting address null.
    sockaddr_storage address = {};
    socklen_t size = sizeof address;
    ::getpeername(int(descriptor), reinterpret_cast<sockaddr*>(&address), &size);
    return QHostAddress(reinterpret_cast<sockaddr*>(&address));
}

bool isThisComputer(const QHostAddress& peer)
{
    return peer.isEqual(QHostAddress::LocalHost);
}
} // namespace

CompanionServer::CompanionServer(Dispatch dispatch, ConnectionLimits limits)
    : m_dispatch(std::move(dispatch)), m_limits(limits)
{
    setListenBacklogSize(limits.maxConnections);
    // Qt stops accepting connections after an error. Resuming at once would loop for as long as the process is out of
    // file descriptors.
    connect(this, &QTcpServer::acceptError, this, [this] {
        logLine(u"[Quorin] Companion proxy failed: "_s + errorString());
        // If the server is stopped during this second, it isn't resumed.
        callAfter(1s, this, [this] {
            if (isRunning())
                resumeAccepting();
        });
    });
}

void CompanionServer::start(const QSslConfiguration& identity, quint16 port, bool loopbackOnly)
{
    if (isRunning())
        return;
    if (!listen(loopbackOnly ? QHostAddress::LocalHost : QHostAddress::Any, port))
        throw Error(serverError() == QAbstractSocket::AddressInUseError ? qtTrId("companion.error.portTaken").arg(port)
                                                                        : errorString());
    // Early enough even though the port is already open: connections are accepted from the event
    // loop, after this function has returned.
    m_identity = identity;
    logLine(u"[Quorin] Companion proxy listening on port %1"_s.arg(serverPort()));
    Q_EMIT stateChanged();
}

void CompanionServer::stop()
{
    if (isRunning())
        logLine(u"[Quorin] Companion proxy cancelled"_s);
    close();
    Q_EMIT stateChanged();
}

void CompanionServer::incomingConnection(qintptr descriptor)
{
    const QHostAddress peer = peerOf(descriptor);
    const qsizetype localConnections = std::ranges::count_if(m_peers, isThisComputer);
    // With the default limits, 210 entries of which 15 are local mean 195 network connections.
    // Another one is accepted unless its own address already has 32.
    const bool isRefused = isThisComputer(peer) ? localConnections >= m_limits.maxConnections
                                                : m_peers.count(peer) >= m_limits.maxConnectionsPerPeer ||
                                                      m_peers.size() - localConnections >= m_limits.maxConnections;
    if (isRefused) {
        QTcpSocket refused; // closes the descriptor
        refused.setSocketDescriptor(descriptor);
        return;
    }
    auto* const connection = new CompanionConnection(m_limits);
    m_peers.append(peer);
    // Removes a single entry, because the same peer may have other connections open.
    connect(connection, &QObject::destroyed, this, [this, peer] { m_peers.removeOne(peer); });
    ::start(connection->serve(descriptor, m_identity, m_dispatch), "serving a companion request");
}
