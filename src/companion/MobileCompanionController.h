#pragma once

#include "companion/CompanionDispatcher.h"
#include "companion/http/CompanionServer.h"
#include "companion/pairing/CompanionPairingSession.h"

enum class CompanionServerMode {
    off,
    extensionOnly, ///< on the loopback address, for the editor on this computer
    full,          ///< on all interfaces and advertised, for paired devices, too
};

/// Runs the companion server in the mode that the settings ask for, and restarts it when they change.
class MobileCompanionController : public QObject
{
    Q_OBJECT

public:
    static MobileCompanionController& shared();

    explicit MobileCompanionController(std::chrono::milliseconds retryInterval = 10s);

    /// If the server can't start, `serverError` says why. Keeps trying, because the port may become free.
    Task<> applySettings();
    /// Stops the server for good, and saves pending changes to the paired devices and the audit log.
    Task<> shutDown();

    /// Makes a code that is valid for 60 seconds. The code contains the address for the connection mode, or the local
    /// address if that one can't be found. Starts the server first if it isn't serving devices. Throws an Error.
    Task<CompanionPairingSession> beginPairingSession(std::stop_token stop = {});

    /// What the server is serving now.
    CompanionServerMode mode() const { return m_mode; }
    const CompanionServer& server() const { return m_server; }
    /// Why the last start failed, or empty if it succeeded.
    QString serverError() const { return m_serverError; }

Q_SIGNALS:
    void serverErrorChanged();

private:
    CompanionServerMode wantedMode() const;
    void startServer(CompanionServerMode mode, const QSslConfiguration& identity);
    void stopServer();
    void setServerError(const QString& error);

    CompanionDispatcher m_dispatcher;
    CompanionServer m_server;
    CompanionServerMode m_mode = CompanionServerMode::off;
    QString m_serverError;
    OneAtATime m_turns;
    int m_requests = 0; ///< calls of `applySettings`; only the latest counts
    const std::chrono::milliseconds m_retryInterval;
    SingleShotTimer m_retryTimer;
    bool m_isEnding = false;
};
