#include "companion/MobileCompanionController.h"

#include "base/Error.h"
#include "base/Log.h"
#include "companion/CompanionBonjour.h"
#include "companion/identity/CompanionCrypto.h"
#include "config/Settings.h"
#include "platform/Desktop.h"

#include <QCoreApplication>

using namespace Qt::StringLiterals;
using enum CompanionServerMode;

namespace {

constexpr QStringView modeNames[] = {u"off", u"extensionOnly", u"full"};

quint16 configuredPort()
{
    const int port = Settings::shared().mobileCompanionPort();
    if (port < 1 || port > 65535)
        throw Error(qtTrId("companion.error.port").arg(port));
    return quint16(port);
}

CompanionBonjour::Config advertisement()
{
    const QString name = Desktop::shared().computerName();
    const QString version = QCoreApplication::applicationVersion();
    return {.deviceName = name.isEmpty() ? u"Mac"_s : name,
            .appVersion = version.isEmpty() ? u"0.0"_s : version,
            .tailscaleAvailable = Settings::shared().mobileCompanionMode() == "tailscale"_L1};
}

} // namespace

MobileCompanionController& MobileCompanionController::shared()
{
    static auto* const instance = new MobileCompanionController;
    return *instance;
}

MobileCompanionController::MobileCompanionController()
    : m_dispatcher(companionRoutes(), CompanionPairedDevices::shared(), CompanionAuditLog::shared()),
      m_server([this](CompanionHTTPRequest request, std::stop_token stop) {
          return m_dispatcher.dispatch(std::move(request), m_mode == full, std::move(stop));
      })
{
    connect(&Settings::shared(), &Settings::mobileCompanionSettingsChanged, this,
            [this] { start(applySettings(), "following the companion's settings"); });
}

Task<> MobileCompanionController::applySettings()
{
    const int request = ++m_requests;
    const auto turn = co_await m_turns.turn();
    const CompanionServerMode mode = wantedMode();
    // A full server starts anew with every change, which may concern its advertisement.
    const bool isAsWanted =
        mode == extensionOnly && m_mode == mode && m_server.port() == Settings::shared().mobileCompanionPort();
    if (request != m_requests || isAsWanted)
        co_return;
    stopServer();
    if (mode == off)
        co_return;
    try {
        const QSslConfiguration identity = co_await CompanionCrypto::shared().loadIdentity();
        if (request == m_requests)
            startServer(mode, identity);
    } catch (const Error& error) {
        logLine(u"[Quorin] Companion: transition to %1 failed: %2"_s.arg(modeNames[int(mode)], error.message()));
    }
}

Task<> MobileCompanionController::shutDown()
{
    m_isEnding = true;
    // Waits also for a key that is being made: OpenSSL must not be at work while the process ends.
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
        m_mode = off;
        throw;
    }
    if (mode == full)
        ServiceAdvertiser::shared().advertise(CompanionBonjour::service(advertisement(), m_server.port()));
}

void MobileCompanionController::stopServer()
{
    if (std::exchange(m_mode, off) == full)
        ServiceAdvertiser::shared().withdraw();
    if (m_server.isRunning())
        m_server.stop();
}
