/*
 * Filters the shared interface list down to local addresses outside loopback and the Tailscale
 * range, then returns the one with the lowest rank.
 */
#include "companion/network/LANIPDetector.h"

#include <QHostAddress>

using namespace Qt::StringLiterals;

namespace {
/// Lower is better. A 169.254 address is one that the computer gave itself because no router assigned any.
int rank(const InterfaceAddress& address)
{
    constexpr std::pair<QStringView, int> ranks[] = {{u"192.168.", 0}, {u"10.", 1}, {u"172.", 2}, {u"169.254.", 9}};
    for (const auto& [prefix, rank] : ranks) {
        if (address.ip.startsWith(prefix))
            return rank;
    }
    return 5;
}
} // namespace

std::optional<InterfaceAddress> LANIPDetector::detect()
{
    QList<InterfaceAddress> addresses = NetworkInterfaces::shared().addresses();
    addresses.removeIf([](const InterfaceAddress& address) {
        return address.kind != InterfaceAddress::Kind::local || address.ip.startsWith("127."_L1) ||
               isTailscaleCGNAT(address.ip);
    });
    // Of equally ranked addresses, the first in the list wins. `min` needs at least one element,
    // hence the check for an empty list.
    return addresses.isEmpty() ? std::nullopt : std::optional(std::ranges::min(addresses, {}, rank));
}

bool LANIPDetector::isTailscaleCGNAT(const QString& ip)
{
    return QHostAddress(ip).isInSubnet(QHostAddress(u"100.64.0.0"_s), 10);
}
