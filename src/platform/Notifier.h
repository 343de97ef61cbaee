#pragma once

#include "base/Task.h"
#include "platform/Service.h"

#include <functional>
#include <QString>

/// Short messages that are shown by the desktop.
class Notifier : public Service<Notifier>
{
public:
    enum class Sound { none, standard, alarm }; ///< an `alarm` stays on the screen until the user closes it

    static std::unique_ptr<Notifier> forThisDesktop();
    virtual ~Notifier() = default;

    virtual bool isAvailable() const = 0;
    /// Asks the desktop each time. False if the desktop has no such switch, or doesn't answer.
    virtual Task<bool> isDoNotDisturbOn() = 0;
    /// Shows plain text, and calls `clicked` when the user clicks it. Does nothing if notifications aren't available.
    /// Throws an Error if the desktop refuses.
    virtual Task<> show(QString title, QString body, std::function<void()> clicked = {}, Sound sound = Sound::none) = 0;
};
