#pragma once

#include "support/MessageBus.h"

#include <QTemporaryDir>

/// A D-Bus session bus for this test process. At first, there are no services on it. Create one for the whole process
/// before anything connects to the session bus, because D-Bus clients keep using the first one they find.
class SessionBus
{
public:
    SessionBus();

    const MessageBus& bus() const { return m_bus; }

    /// With a password, the user's keyring is unlocked, and it's created if there's none. Without a password, the
    /// keyring is locked, or there's none.
    void startKeyring(const QByteArray& password = {});
    void stopKeyring();
    void lockKeyring();
    void unlockKeyring(const QByteArray& password);
    void deleteKeyring();
    /// From `hangKeyring` to `wakeKeyring`, the keyring accepts calls but doesn't answer.
    void hangKeyring();
    void wakeKeyring();

private:
    QTemporaryDir m_folder;
    MessageBus m_bus;
    ServerProcess m_keyring;
};
