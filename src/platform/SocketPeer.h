#pragma once

#include <QByteArray>

/// The other end of a TCP connection, as far as the system knows it.
class SocketPeer
{
public:
    /// A peer that belongs to nobody.
    SocketPeer() = default;
    /// The peer of this connected socket. The object may outlive the socket.
    explicit SocketPeer(qintptr descriptor);

    /// Whether it is a program on this machine that runs as this user and still has its socket open. Blocks for some
    /// milliseconds; may be called from any thread.
    bool isThisUser() const;

    /// Whether the peer of this socket has closed it, also when the event loop hasn't noticed yet.
    static bool hasHungUp(qintptr descriptor);

private:
    QByteArray m_peerEnd;
    QByteArray m_ownEnd;
};
