#pragma once

#include "companion/CompanionDispatcher.h"
#include "companion/http/CompanionServer.h"

enum class CompanionServerMode {
    off,
    extensionOnly, ///< on the loopback address, for the editor on this machine
    full,          ///< on all interfaces and advertised, for paired devices too
};

/// Runs the companion server in the mode that the settings ask for, and follows them.
class MobileCompanionController : public QObject
{
public:
    static MobileCompanionController& shared();

    MobileCompanionController();

    /// A server that can't start is logged, and stays off until the next call or change of the settings.
    Task<> applySettings();
    /// Stops the server for good, and writes what its stores have pending.
    Task<> shutDown();

    /// What is served now.
    CompanionServerMode mode() const { return m_mode; }
    const CompanionServer& server() const { return m_server; }

private:
    CompanionServerMode wantedMode() const;
    void startServer(CompanionServerMode mode, const QSslConfiguration& identity);
    void stopServer();

    CompanionDispatcher m_dispatcher;
    CompanionServer m_server;
    CompanionServerMode m_mode = CompanionServerMode::off;
    OneAtATime m_turns;
    int m_requests = 0; ///< calls of `applySettings`, of which only the last one counts
    bool m_isEnding = false;
};
