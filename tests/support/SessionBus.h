#pragma once

#include "support/MessageBus.h"

#include <QTemporaryDir>

/// A D-Bus session of this test process alone, without any service until one is started. Make one for the whole
/// process, before anything asks for the session: D-Bus clients stay with the first one they find.
class SessionBus
{
public:
    SessionBus();

    const MessageBus& bus() const { return m_bus; }

    /// With a password, the user's keyring is open, and made when there is none. Without one, the keyring is locked, or
    /// the user has none.
    void startKeyring(const QByteArray& password = {});
    void stopKeyring();
    void lockKeyring();
    void unlockKeyring(const QByteArray& password);
    void deleteKeyring();
    /// Between these two it takes calls and answers none.
    void hangKeyring();
    void wakeKeyring();

private:
    QTemporaryDir m_folder;
    MessageBus m_bus;
    ServerProcess m_keyring;
};
