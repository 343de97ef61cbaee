/*
 * Translates between the server's description of itself and the text entries of a network service.
 * Both directions share the key constants, so a change to a key affects what other computers can
 * read.
 */
#include "companion/CompanionBonjour.h"

using namespace Qt::StringLiterals;

namespace {
const QByteArray versionKey = "version=";
const QByteArray nameKey = "device_name=";
const QByteArray tailscaleKey = "tailscale_available=";
} // namespace

NetworkService CompanionBonjour::service(const Config& config, quint16 port)
{
    // A DNS text entry has a one-byte length, so key and value together can't exceed 255 bytes.
    const auto entry = [](const QByteArray& key, const QString& value) { return (key + value.toUtf8()).left(255); };
    return {.name = config.deviceName,
            .type = serviceType.toString(),
            .port = port,
            .text = {entry(versionKey, config.appVersion), entry(nameKey, config.deviceName),
                     entry(tailscaleKey, config.tailscaleAvailable ? u"true"_s : u"false"_s)}};
}

CompanionBonjour::Config CompanionBonjour::config(const NetworkService& service)
{
    const auto value = [&](const QByteArray& key, const QString& defaultValue = {}) {
        for (const QByteArray& entry : service.text) {
            // An entry with nothing after the key counts as missing, so "device_name=" gives the
            // service's name.
            if (entry.startsWith(key) && entry != key)
                return QString::fromUtf8(entry.sliced(key.size()));
        }
        return defaultValue;
    };
    return {value(nameKey, service.name), value(versionKey), value(tailscaleKey) == "true"_L1};
}
