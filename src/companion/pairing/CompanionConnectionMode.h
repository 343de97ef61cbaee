#pragma once

#include "base/EnumTable.h"

#include <algorithm>
#include <QString>

/// How paired devices reach this computer.
enum class CompanionConnectionMode { lan, tailscale, portForward };

/// The names of the modes in the settings and in pairing codes.
inline constexpr auto connectionModeNames = enumTable<CompanionConnectionMode, QStringView>({
    {CompanionConnectionMode::lan, u"lan"},
    {CompanionConnectionMode::tailscale, u"tailscale"},
    {CompanionConnectionMode::portForward, u"port_forward"},
});

inline QString rawValue(CompanionConnectionMode mode)
{
    return connectionModeNames[int(mode)].toString();
}

/// Returns `lan` for an unknown string.
inline CompanionConnectionMode connectionModeFrom(QStringView text)
{
    const auto found = std::ranges::find(connectionModeNames, text);
    return CompanionConnectionMode(found == std::end(connectionModeNames) ? 0 : found - connectionModeNames.begin());
}
