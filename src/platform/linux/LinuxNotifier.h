#pragma once

#include "platform/Notifier.h"

#include <QHash>
#include <QObject>

/// Notifications through the desktop's notification server.
class LinuxNotifier : public QObject, public Notifier
{
    Q_OBJECT

public:
    LinuxNotifier();

    bool isAvailable() const override;
    Task<bool> isDoNotDisturbOn() override;
    Task<> show(QString title, QString body, std::function<void()> clicked, Sound sound) override;

private Q_SLOTS:
    void actionInvoked(uint id);
    void notificationClosed(uint id);

private:
    QHash<uint, std::function<void()>> m_clickHandlers; ///< by notification ID
};
