#pragma once

#include "platform/Service.h"

#include <QString>

/// Whether the desktop starts Quorin when the user logs in.
class LoginItem : public Service<LoginItem>
{
public:
    /// Tells the program that the login has started it, not the user.
    static inline const QString option = QStringLiteral("at-login");

    static std::unique_ptr<LoginItem> forThisDesktop();
    virtual ~LoginItem() = default;

    virtual bool isEnabled() const = 0;
    /// Throws an Error when it stays as it was.
    virtual void setEnabled(bool enabled) = 0;
};
