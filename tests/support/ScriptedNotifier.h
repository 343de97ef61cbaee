/*
 * Keeps each notification with its click handler in `shown`, in order of delivery. Do Not Disturb
 * is only reported and counted: `show` doesn't consult it, so a caller has to ask first.
 */
#pragma once

#include "base/Error.h"
#include "platform/Notifier.h"

#include <QList>

/// Collects notifications. A test clicks one by calling its `clicked`.
class ScriptedNotifier : public Notifier
{
public:
    struct Notification
    {
        QString title;
        QString body;
        std::function<void()> clicked;
        Sound sound;
    };

    QList<Notification> shown;
    bool isDoNotDisturbSet = false;
    bool isFailing = false;
    int doNotDisturbChecks = 0;

    bool isAvailable() const override { return true; }

    Task<bool> isDoNotDisturbOn() override
    {
        ++doNotDisturbChecks;
        co_return std::as_const(isDoNotDisturbSet);
    }

    Task<> show(QString title, QString body, std::function<void()> clicked, Sound sound) override
    {
        // Thrown before anything is appended, so `shown` has only the notifications that
        // succeeded.
        if (isFailing)
            throw Error(QStringLiteral("no answer"));
        shown.append({title, body, std::move(clicked), sound});
        co_return;
    }
};
