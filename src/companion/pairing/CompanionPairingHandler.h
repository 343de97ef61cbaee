#pragma once

#include "companion/devices/CompanionPairedDevices.h"
#include "companion/http/CompanionHTTPRequest.h"
#include "companion/http/CompanionHTTPResponse.h"
#include "companion/pairing/CompanionPairingSession.h"

/// Keeps the one pairing code that is valid, and admits the device that brings its token.
class CompanionPairingHandler : public QObject
{
    Q_OBJECT

public:
    static CompanionPairingHandler& shared();

    explicit CompanionPairingHandler(CompanionPairedDevices& devices);

    /// A new code in place of the current one. Throws an Error when the server's identity can't be had or the stop
    /// came; the current code then stays.
    Task<CompanionPairingSession> beginSession(QString host, quint16 port, CompanionConnectionMode mode,
                                               std::chrono::seconds ttl, std::stop_token stop = {});
    /// Withdraws the code without a signal.
    void cancelSession();

    /// Answers POST /pair.
    Task<CompanionHTTPResponse> handle(CompanionHTTPRequest request);

Q_SIGNALS:
    void pairingDidComplete(const PairedDevice& device);
    /// The code is used up, but its device couldn't be stored.
    void pairingDidFail();
    void pairingDidExpire();

private:
    /// Uses the code up, if it has this token.
    std::optional<CompanionPairingSession> claim(const QString& token);

    CompanionPairedDevices& m_devices;
    std::optional<CompanionPairingSession> m_session;
    QTimer m_expiryTimer;
};
