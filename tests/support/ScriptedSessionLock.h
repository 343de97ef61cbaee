/*
 * Reports the screen as locked while `isScreenLocked` is set.
 */
#pragma once

#include "platform/SessionLock.h"

class ScriptedSessionLock : public SessionLock
{
public:
    bool isScreenLocked = false;

    bool isLocked() override { return isScreenLocked; }
};
