#pragma once

#include "platform/Service.h"

#include <QString>

/// Makes the desktop start Quorin when the user logs in.
class LoginItem : public Service<LoginItem>
{
public:
    /// The command-line option for when Quorin is started automatically at login, not by the user.
    static inline const QString option = QStringLiteral("at-login");

    static std::unique_ptr<LoginItem> forThisDesktop();
    virtual ~LoginItem() = default;

    virtual bool isEnabled() const = 0;
    /// Throws an Error if the setting can't be changed.
    virtual void setEnabled(bool enabled) = 0;
    /// After an update, makes the desktop start the new version, at login and from its menu. A login item that the user
    /// has turned off stays off. Throws an Error if that fails.
    virtual void renew() = 0;
};
