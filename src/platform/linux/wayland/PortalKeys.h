#pragma once

#include "base/Task.h"

/// Presses keys in the program in front by way of the desktop's portal for remote control. Its session is open only
/// while that happens, or the panel would show a sign of it.
class PortalKeys
{
public:
    static PortalKeys& shared();

    /// Whether the user has allowed it, for good.
    bool isAllowed() const;
    /// Has the desktop ask them.
    Task<bool> ask();
    /// Strikes the last of these keys while the others are held, whatever the user holds. By their evdev codes. Ends
    /// when the program in front gets them; false when the desktop refuses.
    Task<bool> strike(QList<quint32> keys);
};
