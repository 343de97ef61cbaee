#pragma once

#include "platform/linux/x11/X11Connection.h"
#include "platform/PointerWatcher.h"

class LinuxPointerWatcher : public PointerWatcher
{
    Q_OBJECT

public:
    explicit LinuxPointerWatcher(X11Connection& server);
};
