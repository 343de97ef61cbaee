/*
 * Reports changes of the computer's IPv4 addresses, which the kernel announces on a netlink
 * socket. The constructor subscribes to them and lets the notifier call `readMessages` from the
 * event loop. If the socket can't be set up, the notifier stays off and no signal is emitted.
 */
#include "platform/NetworkWatcher.h"

#include <linux/rtnetlink.h>
#include <sys/socket.h>
#include <unistd.h>

NetworkWatcher::NetworkWatcher()
    : m_descriptor(::socket(AF_NETLINK, SOCK_RAW | SOCK_CLOEXEC | SOCK_NONBLOCK, NETLINK_ROUTE))
{
    // Only watch IPv4, because routers keep announcing IPv6 addresses.
    const sockaddr_nl groups{.nl_family = AF_NETLINK, .nl_pad = 0, .nl_pid = 0, .nl_groups = RTMGRP_IPV4_IFADDR};
    if (m_descriptor < 0 || ::bind(m_descriptor, reinterpret_cast<const sockaddr*>(&groups), sizeof groups) != 0)
        return; // a sandbox may not allow it
    connect(&m_notifier, &QSocketNotifier::activated, this, &NetworkWatcher::readMessages);
    m_notifier.setSocket(m_descriptor);
    m_notifier.setEnabled(true);
}

NetworkWatcher::~NetworkWatcher()
{
    // Turn off the notifier before closing the descriptor, or it would watch a number that may
    // soon belong to another file.
    m_notifier.setEnabled(false);
    if (m_descriptor >= 0)
        ::close(m_descriptor);
}

void NetworkWatcher::readMessages()
{
    alignas(nlmsghdr) char buffer[8192];
    bool hasJoined = false;
    bool hasLeft = false;
    // The socket doesn't block, so `recv` fails once everything is read, which ends the loop. A
    // burst of messages thus leads to one round of signals.
    for (ssize_t size = 0; (size = ::recv(m_descriptor, buffer, sizeof buffer, 0)) > 0;) {
        auto length = unsigned(size);
        for (auto* message = reinterpret_cast<nlmsghdr*>(buffer); NLMSG_OK(message, length);
             message = NLMSG_NEXT(message, length)) {
            hasJoined |= message->nlmsg_type == RTM_NEWADDR;
            hasLeft |= message->nlmsg_type == RTM_DELADDR;
        }
    }
    // A removed address only causes `changed`. A new one causes `changed` and then `joined`.
    if (hasJoined || hasLeft)
        Q_EMIT changed();
    if (hasJoined)
        Q_EMIT joined();
}
