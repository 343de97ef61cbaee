#pragma once

#include "companion/devices/CompanionPairedDevices.h"
#include "companion/http/CompanionHTTPRequest.h"
#include "companion/http/CompanionHTTPResponse.h"
#include "companion/pairing/CompanionPairingSession.h"

/// Keeps the one valid pairing code, and pairs the device that sends its token.
class CompanionPairingHandler : public QObject
{
    Q_OBJECT

public:
    static CompanionPairingHandler& shared();

    explicit CompanionPairingHandler(CompanionPairedDevices& devices);

    /// Makes a new code, which replaces the current one. Throws an Error if the server's identity isn't available or a
    /// stop is requested; the current code then stays valid.
    Task<CompanionPairingSession> beginSession(QString host, quint16 port, CompanionConnectionMode mode,
                                               std::chrono::seconds ttl, std::stop_token stop = {});
    /// Invalidates the current code, if there is one. Doesn't send a signal.
    void cancelSession();

    /// Answers POST /pair.
    Task<CompanionHTTPResponse> handle(CompanionHTTPRequest request);

Q_SIGNALS:
    void pairingDidComplete(const PairedDevice& device);
    /// The code has been used, but the device couldn't be saved.
    void pairingDidFail();
    void pairingDidExpire();

private:
    /// Returns the session if this is its token. The code can't be used again.
    std::optional<CompanionPairingSession> claim(const QString& token);

    CompanionPairedDevices& m_devices;
    std::optional<CompanionPairingSession> m_session;
    QTimer m_expiryTimer;
};
