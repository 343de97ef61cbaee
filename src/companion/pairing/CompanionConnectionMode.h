#pragma once

#include <algorithm>
#include <QString>

/// How paired devices reach this machine.
enum class CompanionConnectionMode { lan, tailscale, portForward };

/// As they stand in the settings and in a pairing code.
inline constexpr QStringView connectionModeNames[] = {u"lan", u"tailscale", u"port_forward"};

inline QString rawValue(CompanionConnectionMode mode)
{
    return connectionModeNames[int(mode)].toString();
}

/// An unknown text counts as `lan`.
inline CompanionConnectionMode connectionModeFrom(QStringView text)
{
    const auto found = std::ranges::find(connectionModeNames, text);
    return CompanionConnectionMode(found == std::end(connectionModeNames) ? 0 : found - connectionModeNames);
}
