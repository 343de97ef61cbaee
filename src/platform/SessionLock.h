#pragma once

#include "platform/Service.h"

/// Whether this session is locked, so that it can't be used without a password.
class SessionLock : public Service<SessionLock>
{
public:
    static std::unique_ptr<SessionLock> forThisDesktop();
    virtual ~SessionLock() = default;

    virtual bool isLocked() = 0;
};
