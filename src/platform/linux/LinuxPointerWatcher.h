#pragma once

#include "platform/linux/X11Connection.h"
#include "platform/PointerWatcher.h"

class LinuxPointerWatcher : public PointerWatcher
{
    Q_OBJECT

public:
    explicit LinuxPointerWatcher(X11Connection& server);
};
