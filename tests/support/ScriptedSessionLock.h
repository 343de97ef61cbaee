#pragma once

#include "platform/SessionLock.h"

class ScriptedSessionLock : public SessionLock
{
public:
    bool locked = false;

    bool isLocked() override { return locked; }
};
