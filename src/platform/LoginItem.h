#pragma once

#include "platform/Service.h"

/// Whether the desktop starts Quorin when the user logs in.
class LoginItem : public Service<LoginItem>
{
public:
    static std::unique_ptr<LoginItem> forThisDesktop();
    virtual ~LoginItem() = default;

    virtual bool isEnabled() const = 0;
    /// Throws an Error when it stays as it was.
    virtual void setEnabled(bool enabled) = 0;
};
