/*
 * Lists the computer's IPv4 addresses, each marked as local or Tailscale, and tells whether
 * Wake-on-LAN is turned off for an interface. `addresses` walks through the system's interface
 * list and accepts an interface for its name or, failing that, because it's an Ethernet device
 * with a default route. Nothing is cached, so each call reads the current state from the kernel.
 */
#include "platform/NetworkInterfaces.h"

#include "base/Files.h"

#include <arpa/inet.h>
#include <ifaddrs.h>
#include <net/if.h>
#include <net/if_arp.h>

using namespace Qt::StringLiterals;

namespace {

using enum InterfaceAddress::Kind;
// Compared with the start of the name, so "enp3s0" and "eth0" are both local. A match here makes
// the route irrelevant.
constexpr std::pair<QStringView, InterfaceAddress::Kind> namePrefixes[] = {
    {u"en", local}, {u"eth", local}, {u"wl", local}, {u"tailscale", tailscale}};

/// Excludes tunnels. One to a company or a VPN provider may have the default route, but nobody on the local network can
/// reach its address.
bool isEthernet(const QByteArray& interface)
{
    // Text that isn't a number, such as an empty one, is converted to 0, which isn't the Ethernet
    // type, so the interface is left out.
    const QByteArray type = readFileIfPossible(u"/sys/class/net/%1/type"_s.arg(QString::fromUtf8(interface)));
    return type.trimmed().toInt() == ARPHRD_ETHER;
}

/// The interfaces that lead to a router, whatever their names are. With a bridge or a bond, the hardware itself has no
/// address.
QStringList routedInterfaces()
{
    QStringList names;
    for (const QByteArray& line : readFileIfPossible(u"/proc/net/route"_s).split('\n')) {
        const QByteArrayList columns = line.split('\t');
        // Columns 1 and 7 are the destination and the mask in hexadecimal. Only the default route
        // has zeros in both. The size check also skips the empty piece after the last line break.
        const bool isDefault = columns.size() > 7 && columns[1] == "00000000" && columns[7] == "00000000";
        if (isDefault && isEthernet(columns[0]))
            names << QString::fromUtf8(columns[0]);
    }
    return names;
}

class LinuxNetworkInterfaces : public NetworkInterfaces
{
public:
    QList<InterfaceAddress> addresses() const override
    {
        ifaddrs* first = nullptr;
        if (getifaddrs(&first) != 0)
            return {};
        // Frees the whole list on return. The entries point into it, so it has to outlive the
        // loop.
        const std::unique_ptr<ifaddrs, decltype(&freeifaddrs)> list(first, freeifaddrs);
        const QStringList interfacesWithRoutes = routedInterfaces();
        QList<InterfaceAddress> addresses;
        for (const ifaddrs* entry = first; entry; entry = entry->ifa_next) {
            // An interface without an address has a null pointer here, so this must be checked
            // before the family. Interfaces that aren't running, such as one without a cable, are
            // skipped.
            if (!entry->ifa_addr || entry->ifa_addr->sa_family != AF_INET || !(entry->ifa_flags & IFF_RUNNING))
                continue;
            char ip[INET_ADDRSTRLEN] = {};
            inet_ntop(AF_INET, &reinterpret_cast<const sockaddr_in*>(entry->ifa_addr)->sin_addr, ip, sizeof ip);
            const QString name = QString::fromUtf8(entry->ifa_name).section(u':', 0, 0); // "eth0:1" is an alias
            const auto named =
                std::ranges::find_if(namePrefixes, [&](const auto& row) { return name.startsWith(row.first); });
            // The name decides first, so a Tailscale interface is listed although it has no
            // Ethernet type.
            if (named != std::end(namePrefixes))
                addresses.append({named->second, name, QString::fromLatin1(ip)});
            else if (interfacesWithRoutes.contains(name))
                addresses.append({local, name, QString::fromLatin1(ip)});
        }
        return addresses;
    }

    bool isWakeOnLanDisabled(const QString& interface) const override
    {
        // Any other content, such as "enabled" or nothing at all, counts as not disabled.
        return readFileIfPossible(u"/sys/class/net/%1/device/power/wakeup"_s.arg(interface)).trimmed() == "disabled";
    }
};

} // namespace

std::unique_ptr<NetworkInterfaces> NetworkInterfaces::forThisDesktop()
{
    return std::make_unique<LinuxNetworkInterfaces>();
}
