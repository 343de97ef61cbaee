/*
 * Reports presses of mouse buttons 1 to 3, using the given connection.
 */
#pragma once

#include "platform/linux/x11/X11Connection.h"
#include "platform/PointerWatcher.h"

class LinuxPointerWatcher : public PointerWatcher
{
public:
    explicit LinuxPointerWatcher(X11Connection& server);
};
