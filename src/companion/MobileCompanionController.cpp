/*
 * Keeps the server in line with the settings. Changes of settings, retries, pairing and shutdown
 * all go through applySettings(), which takes turns, stops the old server, loads the identity and
 * starts the new one. m_mode records what is running, while wantedMode() says what should be. A
 * failed start leaves the mode off, stores the message and starts the retry timer.
 */
#include "companion/MobileCompanionController.h"

#include "base/EnumTable.h"
#include "base/Error.h"
#include "base/Log.h"
#include "companion/CompanionBonjour.h"
#include "companion/identity/CompanionCrypto.h"
#include "companion/network/LANIPDetector.h"
#include "companion/network/PublicIPDetector.h"
#include "companion/network/TailscaleDetector.h"
#include "companion/pairing/CompanionPairingHandler.h"
#include "config/Settings.h"
#include "platform/Desktop.h"

#include <QCoreApplication>

using namespace Qt::StringLiterals;
using enum CompanionServerMode;

namespace {

// Names for the log, indexed by the value of the mode.
constexpr auto modeNames = enumTable<CompanionServerMode, QStringView>({
    {CompanionServerMode::off, u"off"},
    {CompanionServerMode::extensionOnly, u"extensionOnly"},
    {CompanionServerMode::full, u"full"},
});

quint16 configuredPort()
{
    const int port = Settings::shared().mobileCompanionPort();
    // Checked before the conversion, which would otherwise wrap: 65536 would become 0.
    if (port < 1 || port > 65535)
        throw Error(qtTrId("companion.error.port").arg(port));
    return quint16(port);
}

CompanionConnectionMode connectionMode()
{
    return connectionModeFrom(Settings::shared().mobileCompanionMode());
}

Task<QString> hostForPairing(CompanionConnectionMode mode, std::stop_token stop)
{
    // If Tailscale reports no address, or the public address can't be found, control falls through
    // to the local address below.
    if (mode == CompanionConnectionMode::tailscale) {
        if (const TailscaleStatus status = co_await TailscaleDetector::detect(stop); status.ip)
            co_return *status.ip;
    } else if (mode == CompanionConnectionMode::portForward) {
        try {
            co_return co_await PublicIPDetector::fetch(PublicIPDetector::lookUpServices(), stop);
        } catch (const PublicIPDetector::DetectError&) {
            // a device on the same network can still pair
        }
    }
    const std::optional<InterfaceAddress> local = LANIPDetector::detect();
    if (!local)
        throw Error(qtTrId("companion.error.noAddress"));
    co_return local->ip;
}

CompanionBonjour::Config advertisement()
{
    const QString name = Desktop::shared().computerName();
    const QString version = QCoreApplication::applicationVersion();
    // Empty values are replaced, because a reader treats an empty entry as missing.
    return {.deviceName = name.isEmpty() ? u"Mac"_s : name,
            .appVersion = version.isEmpty() ? u"0.0"_s : version,
            .tailscaleAvailable = connectionMode() == CompanionConnectionMode::tailscale};
}

} // namespace

MobileCompanionController& MobileCompanionController::shared()
{
    static auto* const instance = new MobileCompanionController;
    return *instance;
}

MobileCompanionController::MobileCompanionController(std::chrono::milliseconds retryInterval)
    : m_dispatcher(companionRoutes(), CompanionPairedDevices::shared(), CompanionAuditLog::shared()),
      m_server([this](CompanionHTTPRequest request, std::stop_token stop) {
          return m_dispatcher.dispatch(std::move(request), m_mode == full, std::move(stop));
      }),
      m_retryInterval(retryInterval)
{
    // Used for changed settings and for retries, so both follow the same path.
    const auto apply = [this] { start(applySettings(), "following the companion's settings"); };
    connect(&Settings::shared(), &Settings::mobileCompanionSettingsChanged, this, apply);
    m_retryTimer.callOnTimeout(this, apply);
}

Task<> MobileCompanionController::applySettings()
{
    // If calls 2 and 3 arrive while call 1 has the turn, call 2 later sees that the counter is 3
    // and returns, and call 3 applies the settings as they are by then.
    const int request = ++m_requests;
    const auto turn = co_await m_turns.turn();
    const CompanionServerMode mode = wantedMode();
    // A full server restarts after every change, because the change may affect what it advertises.
    const bool isUpToDate =
        mode == extensionOnly && m_mode == mode && m_server.port() == Settings::shared().mobileCompanionPort();
    if (request != m_requests || isUpToDate)
        co_return;
    // A retry that is still due would repeat the work of this call.
    m_retryTimer.stop();
    stopServer();
    if (mode == off)
        co_return;
    try {
        const QSslConfiguration identity = co_await CompanionCrypto::shared().loadIdentity();
        // The settings may have changed while the identity was loading. In that case the newer
        // call is waiting for its turn and will start the server.
        if (request == m_requests)
            startServer(mode, identity);
    } catch (const Error& error) {
        // Compare before the new message is stored. Retries that fail for the same reason are then
        // logged once and not at each interval.
        if (error.message() != m_serverError)
            logLine(u"Companion: transition to %1 failed: %2"_s.arg(modeNames[int(mode)], error.message()));
        setServerError(error.message());
        m_retryTimer.start(m_retryInterval);
    }
}

Task<CompanionPairingSession> MobileCompanionController::beginPairingSession(std::stop_token stop)
{
    // The server may be off or serving just the editor, for example while a failed start waits for
    // its retry.
    if (m_mode != full)
        co_await applySettings();
    // Checked after the wait, because the setting may have changed during it. The next check
    // covers a server that is wanted but couldn't start.
    if (wantedMode() != full)
        throw Error(qtTrId("companion.error.switchedOff"));
    if (m_mode != full)
        throw Error(qtTrId("companion.error.notStarted").arg(m_serverError));
    const CompanionConnectionMode mode = connectionMode();
    const QString host = co_await hostForPairing(mode, stop);
    // The pairing code names the certificate on disk, which may be newer than the one the server is using.
    m_server.setIdentity(co_await CompanionCrypto::shared().loadIdentity());
    co_return co_await CompanionPairingHandler::shared().beginSession(host, configuredPort(), mode, 60s, stop);
}

Task<> MobileCompanionController::shutDown()
{
    // Set this first: wantedMode() then returns off, so this call and later ones stop the server
    // instead of starting it.
    m_isEnding = true;
    // Also waits for a key that is being generated, because OpenSSL must not be working while the process ends.
    co_await applySettings();
    co_await CompanionAuditLog::shared().flush();
    co_await CompanionPairedDevices::shared().flush();
}

CompanionServerMode MobileCompanionController::wantedMode() const
{
    if (m_isEnding)
        return off;
    return Settings::shared().mobileCompanionEnabled() ? full : extensionOnly;
}

void MobileCompanionController::startServer(CompanionServerMode mode, const QSslConfiguration& identity)
{
    m_mode = mode; // before the server signals its start
    try {
        m_server.start(identity, configuredPort(), mode != full);
    } catch (const Error&) {
        // Nothing is running, so the mode must not claim otherwise. The error goes on to
        // applySettings(), which reports it and plans the retry.
        m_mode = off;
        throw;
    }
    setServerError({});
    // Advertise after the start has succeeded, with the port that the server reports.
    if (mode == full)
        ServiceAdvertiser::shared().advertise(CompanionBonjour::service(advertisement(), m_server.port()));
}

void MobileCompanionController::stopServer()
{
    // The mode is reset in the same step that reads it. Other modes weren't advertised, so there
    // is nothing to withdraw for them.
    if (std::exchange(m_mode, off) == full)
        ServiceAdvertiser::shared().withdraw();
    if (m_server.isRunning())
        m_server.stop();
}

void MobileCompanionController::setServerError(const QString& error)
{
    // Listeners hear about a changed text, not about a repeated one.
    if (std::exchange(m_serverError, error) != error)
        Q_EMIT serverErrorChanged();
}
