#pragma once

#include "platform/linux/secrets/Keyring.h"

#define SECRET_API_SUBJECT_TO_CHANGE // for questions that are known by their path
#include <libsecret/secret.h>

/// A connection to one service for one call, so that a keyring that was restarted is never asked in a session it has
/// forgotten.
class SecretConnection
{
public:
    explicit SecretConnection(const QString& name);
    ~SecretConnection();
    Q_DISABLE_COPY_MOVE(SecretConnection)

    /// Null when it isn't there.
    SecretService* service() const { return m_service; }
    /// Why there is no service.
    Keyring::Status status() const { return m_status; }

private:
    GMainContext* m_context = g_main_context_new();
    SecretService* m_service = nullptr;
    Keyring::Status m_status = Keyring::Status::noService;
};

/// `noService` or `unavailable`, and the log has the words.
Keyring::Status failure(const GError* error);
