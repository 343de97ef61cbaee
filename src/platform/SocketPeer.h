#pragma once

#include <QByteArray>

/// The other end of a TCP connection, as far as the system knows it.
class SocketPeer
{
public:
    /// An unknown peer that doesn't belong to any user.
    SocketPeer() = default;
    /// The peer of this connected socket. This object can outlive the socket.
    explicit SocketPeer(qintptr descriptor);

    /// Whether the peer is a program on this computer that runs as this user and still has its socket open. Blocks for
    /// a few milliseconds. Can be called on any thread.
    bool isSameUser() const;

    /// Whether the peer has closed the connection, even if the event loop hasn't noticed yet.
    static bool hasDisconnected(qintptr descriptor);

private:
    // Both addresses are in the format of /proc/net/tcp6.
    QByteArray m_peerAddress;
    QByteArray m_ownAddress;
};
