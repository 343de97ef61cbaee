#pragma once

#include "base/Task.h"
#include "platform/SessionLock.h"

#include <QObject>
#include <QVariantMap>

/// Desktops tell logind when they lock the session. Most separate lock screen programs don't, so they're recognized by
/// what they do to the screen and the keyboard.
class LinuxSessionLock : public QObject, public SessionLock
{
    Q_OBJECT

public:
    LinuxSessionLock();

    bool isLocked() override;

private Q_SLOTS:
    void sessionChanged(const QString& interface, const QVariantMap& changed, const QStringList& unread);

private:
    Task<> readHint();

    bool m_isLockedHint = false; ///< whether logind says that the session is locked
};
