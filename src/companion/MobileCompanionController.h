#pragma once

#include "companion/CompanionDispatcher.h"
#include "companion/http/CompanionServer.h"
#include "companion/pairing/CompanionPairingSession.h"

enum class CompanionServerMode {
    off,
    extensionOnly, ///< on the loopback address, for the editor on this machine
    full,          ///< on all interfaces and advertised, for paired devices too
};

/// Runs the companion server in the mode that the settings ask for, and follows them.
class MobileCompanionController : public QObject
{
    Q_OBJECT

public:
    static MobileCompanionController& shared();

    explicit MobileCompanionController(std::chrono::milliseconds retryInterval = 10s);

    /// A server that can't start leaves its `serverError` and is tried again, since the port may become free.
    Task<> applySettings();
    /// Stops the server for good, and writes what its stores have pending.
    Task<> shutDown();

    /// A code for 60 seconds that names the address of the connection mode or, when that can't be found, the local
    /// one. A server that isn't serving devices is started first. Throws an Error.
    Task<CompanionPairingSession> beginPairingSession(std::stop_token stop = {});

    /// What is served now.
    CompanionServerMode mode() const { return m_mode; }
    const CompanionServer& server() const { return m_server; }
    /// Why the last start failed; empty when it didn't.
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
    int m_requests = 0; ///< calls of `applySettings`, of which only the last one counts
    const std::chrono::milliseconds m_retryInterval;
    QTimer m_retry;
    bool m_isEnding = false;
};
