/*
 * Combines two sources: the command's answer comes first, and the interface list fills in when
 * there is none. Failures of the command become an empty result instead of an exception, so that
 * `detect` can go on to the second source.
 */
#include "companion/network/TailscaleDetector.h"

#include "base/process/Process.h"
#include "companion/network/LANIPDetector.h"

#include <QStandardPaths>

using namespace Qt::StringLiterals;

namespace {

Task<std::optional<QString>> runTailscaleIP(QString executable, std::stop_token stop)
{
    try {
        const ProcessResult result = co_await runProcess({executable, {u"ip"_s, u"-4"_s}}, {.limit = 2s}, stop);
        // Keeps only the first line, in case the command prints several addresses.
        const QString ip = QString::fromUtf8(result.output).trimmed().section(u'\n', 0, 0).trimmed();
        co_return result.succeeded() && !ip.isEmpty() ? std::optional(ip) : std::nullopt;
    } catch (const ProcessError&) {
        co_return std::nullopt;
    }
}

std::optional<QString> addressOfInterface()
{
    for (const InterfaceAddress& address : NetworkInterfaces::shared().addresses()) {
        if (address.kind == InterfaceAddress::Kind::tailscale && LANIPDetector::isTailscaleCGNAT(address.ip))
            return address.ip;
    }
    return {};
}

} // namespace

Task<TailscaleStatus> TailscaleDetector::detect(std::stop_token stop)
{
    const QString tool = QStandardPaths::findExecutable(u"tailscale"_s);
    TailscaleStatus status{.installed = !tool.isEmpty()};
    if (status.installed)
        status.ip = co_await runTailscaleIP(tool, stop);
    // This also runs if the command wasn't found, so `signedIn()` can be true while `installed` is
    // false.
    if (!status.ip)
        status.ip = addressOfInterface();
    co_return status;
}
