#pragma once

#include "base/Task.h"
#include "platform/Service.h"

#include <functional>
#include <QString>

/// Short messages that the desktop shows the user.
class Notifier : public Service<Notifier>
{
public:
    enum class Sound { none, standard, alarm }; ///< what comes with an alarm stays until it is closed

    static std::unique_ptr<Notifier> forThisDesktop();
    virtual ~Notifier() = default;

    virtual bool isAvailable() const = 0;
    /// Asks the desktop each time. False where it has no such switch, or doesn't tell.
    virtual Task<bool> isDoNotDisturbOn() = 0;
    /// Shows plain text, and calls `clicked` when the user clicks it. Does nothing where this isn't available; throws
    /// an Error when the desktop refuses.
    virtual Task<> show(QString title, QString body, std::function<void()> clicked = {}, Sound sound = Sound::none) = 0;
};
