#include "platform/SocketPeer.h"

#include "base/Files.h"

#include <netinet/in.h>
#include <poll.h>
#include <QList>
#include <unistd.h>

namespace {

/// Formats an address as in /proc/net/tcp6: words in the processor's byte order, a colon, and the port.
QByteArray formatted(const in6_addr& address, in_port_t port)
{
    const auto& words = address.s6_addr32;
    return QString::asprintf("%08X%08X%08X%08X:%04X", words[0], words[1], words[2], words[3], ntohs(port)).toLatin1();
}

in6_addr mappedToIPv6(quint32 ipv4)
{
    in6_addr address{};
    address.s6_addr32[2] = htonl(0xFFFF);
    address.s6_addr32[3] = ipv4;
    return address;
}

/// Maps IPv4 addresses to IPv6, because the two sockets of a connection can use different protocols.
QByteArray addressOf(qintptr descriptor, decltype(&::getsockname) getAddress)
{
    union {
        sockaddr any;
        sockaddr_in ipv4;
        sockaddr_in6 ipv6;
    } address{};
    socklen_t size = sizeof address;
    if (getAddress(int(descriptor), &address.any, &size) != 0)
        return {};
    if (address.any.sa_family == AF_INET)
        return formatted(mappedToIPv6(address.ipv4.sin_addr.s_addr), address.ipv4.sin_port);
    return formatted(address.ipv6.sin6_addr, address.ipv6.sin6_port);
}

enum Column { localAddress = 1, remoteAddress = 2, owner = 7, inode = 9 };

} // namespace

SocketPeer::SocketPeer(qintptr descriptor)
    : m_peerAddress(addressOf(descriptor, ::getpeername)), m_ownAddress(addressOf(descriptor, ::getsockname))
{
}

bool SocketPeer::isSameUser() const
{
    const QByteArray mappingPrefix = formatted(mappedToIPv6(0), 0).first(24);
    const std::pair<const char*, QByteArray> tables[] = {{"/proc/net/tcp", mappingPrefix}, {"/proc/net/tcp6", {}}};
    for (const auto& [path, prefix] : tables) {
        for (const QByteArray& line : readFileIfPossible(QString::fromLatin1(path)).split('\n')) {
            const QList<QByteArray> row = line.simplified().split(' ');
            if (row.size() <= inode || prefix + row[localAddress] != m_peerAddress ||
                prefix + row[remoteAddress] != m_ownAddress)
                continue;
            // A closed socket has no inode, and is listed as root's, whoever owned it.
            if (row[inode] != "0")
                return row[owner] == QByteArray::number(::geteuid());
        }
    }
    return false;
}

bool SocketPeer::hasDisconnected(qintptr descriptor)
{
    pollfd socket{.fd = int(descriptor), .events = POLLRDHUP};
    return ::poll(&socket, 1, 0) > 0;
}
