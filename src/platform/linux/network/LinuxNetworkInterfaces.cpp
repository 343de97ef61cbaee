#include "platform/NetworkInterfaces.h"

#include <arpa/inet.h>
#include <ifaddrs.h>
#include <net/if.h>
#include <QFile>

using namespace Qt::StringLiterals;

namespace {

using enum InterfaceAddress::Kind;
constexpr std::pair<QStringView, InterfaceAddress::Kind> namePrefixes[] = {
    {u"en", local}, {u"eth", local}, {u"wl", local}, {u"tailscale", tailscale}};

class LinuxNetworkInterfaces : public NetworkInterfaces
{
public:
    QList<InterfaceAddress> addresses() const override
    {
        ifaddrs* first = nullptr;
        if (getifaddrs(&first) != 0)
            return {};
        const std::unique_ptr<ifaddrs, decltype(&freeifaddrs)> list(first, freeifaddrs);
        QList<InterfaceAddress> found;
        for (const ifaddrs* entry = first; entry; entry = entry->ifa_next) {
            if (!entry->ifa_addr || entry->ifa_addr->sa_family != AF_INET || !(entry->ifa_flags & IFF_RUNNING))
                continue;
            char ip[INET_ADDRSTRLEN] = {};
            inet_ntop(AF_INET, &reinterpret_cast<const sockaddr_in*>(entry->ifa_addr)->sin_addr, ip, sizeof ip);
            const QString name = QString::fromUtf8(entry->ifa_name).section(u':', 0, 0); // "eth0:1" is an alias
            for (const auto& [prefix, kind] : namePrefixes) {
                if (name.startsWith(prefix))
                    found.append({kind, name, QString::fromLatin1(ip)});
            }
        }
        return found;
    }

    bool isWakingDisabled(const QString& interface) const override
    {
        QFile setting(u"/sys/class/net/%1/device/power/wakeup"_s.arg(interface));
        return setting.open(QIODevice::ReadOnly) && setting.readAll().trimmed() == "disabled";
    }
};

} // namespace

std::unique_ptr<NetworkInterfaces> NetworkInterfaces::forThisDesktop()
{
    return std::make_unique<LinuxNetworkInterfaces>();
}
