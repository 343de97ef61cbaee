#pragma once

#include "platform/Service.h"

/// Whether somebody has to enter a password before they can use this session.
class SessionLock : public Service<SessionLock>
{
public:
    static std::unique_ptr<SessionLock> forThisDesktop();
    virtual ~SessionLock() = default;

    virtual bool isLocked() = 0;
};
