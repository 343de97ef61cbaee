#pragma once

#include "platform/linux/secrets/Keyring.h"

#define SECRET_API_SUBJECT_TO_CHANGE // needed to show a prompt by its path
#include <libsecret/secret.h>

/// A connection to a service for a single call. After a keyring restarts, it no longer knows its earlier sessions, so
/// they can't be reused.
class SecretConnection
{
public:
    explicit SecretConnection(const QString& name);
    ~SecretConnection();
    Q_DISABLE_COPY_MOVE(SecretConnection)

    /// Null if the service isn't available.
    SecretService* service() const { return m_service; }
    /// Why there's no service.
    Keyring::Status status() const { return m_status; }

private:
    GMainContext* m_context = g_main_context_new();
    SecretService* m_service = nullptr;
    Keyring::Status m_status = Keyring::Status::noService;
};

/// Returns `noService` or `unavailable`, and logs the message.
Keyring::Status failure(const GError* error);
