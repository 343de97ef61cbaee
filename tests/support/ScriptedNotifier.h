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
    bool isQuiet = false;
    bool isBroken = false;
    int timesAskedIfQuiet = 0;

    bool isAvailable() const override { return true; }

    Task<bool> isDoNotDisturbOn() override
    {
        ++timesAskedIfQuiet;
        co_return std::as_const(isQuiet);
    }

    Task<> show(QString title, QString body, std::function<void()> clicked, Sound sound) override
    {
        if (isBroken)
            throw Error(QStringLiteral("no answer"));
        shown.append({title, body, std::move(clicked), sound});
        co_return;
    }
};
