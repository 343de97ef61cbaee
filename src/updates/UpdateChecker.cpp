#include "updates/UpdateChecker.h"

#include "base/Error.h"
#include "base/Log.h"
#include "config/Settings.h"
#include "platform/Desktop.h"
#include "ui/windows/Alert.h"
#include "ui/windows/Attention.h"

#include <QCoreApplication>

using namespace Qt::StringLiterals;

namespace {

constexpr std::chrono::hours checkInterval = 24h;

void logEvent(const QString& event)
{
    logLine(u"[UpdateChecker] "_s + event.left(300));
}

Task<> handOver(SavedPackage package, Attention attention)
{
    Desktop& desktop = Desktop::shared();
    if (!package.isVerified)
        co_await warn(qtTrId("update.unverified.title"), qtTrId("update.unverified.message").arg(package.path), nullptr,
                      {}, !attention.isUserWaiting());
    else if (!co_await desktop.hasProgramFor(QUrl::fromLocalFile(package.path)) || !desktop.openFile(package.path))
        co_await tell(qtTrId("update.saved.title"), qtTrId("update.saved.message").arg(package.path), nullptr, {},
                      !attention.isUserWaiting());
}

} // namespace

UpdateChecker& UpdateChecker::shared()
{
    static auto* const instance = new UpdateChecker(UpdateSource::forThisBuild());
    return *instance;
}

UpdateChecker::UpdateChecker(UpdateSource source) : m_source(std::move(source))
{
    m_checkTimer.callOnTimeout(this, [this] { start(checkForUpdates(), "checking for updates"); });
}

QString UpdateChecker::currentVersion()
{
    const QString version = QCoreApplication::applicationVersion();
    return version.isEmpty() ? u"0.0.0"_s : version;
}

Task<> UpdateChecker::checkForUpdates()
{
    if (m_check) {
        co_await m_check->future();
        co_return;
    }
    const FirstEvent end = m_check.emplace();
    m_lastError.reset();
    Q_EMIT changed();
    logEvent(u"Checking for updates from: "_s + m_source.versionURL());
    try {
        if (!m_source.exists())
            throw Error(qtTrId("update.error.noSite"));
        const UpdateInfo update = co_await UpdateServer::fetchManifest(m_source);
        const bool isNewer = compareVersions(update.latest, currentVersion()) > 0;
        logEvent(u"Server version: %1, Current version: %2"_s.arg(update.latest, currentVersion()));
        logEvent((isNewer ? u"Update available! %1 > %2"_s : u"No update needed. %1 <= %2"_s)
                     .arg(update.latest, currentVersion()));
        m_availableUpdate = isNewer ? std::optional(update) : std::nullopt;
        m_lastError.reset(); // a download may have failed in the meantime
    } catch (const Error& error) {
        logEvent(u"Check failed: "_s + error.message());
        m_lastError = error.message();
    }
    m_check.reset();
    Settings::shared().lastUpdateCheck.set(QDateTime::currentDateTimeUtc().toString(Qt::ISODate));
    Q_EMIT changed();
    end(true);
}

void UpdateChecker::startPeriodicChecks()
{
    m_checkTimer.start(checkInterval);
}

QDateTime UpdateChecker::lastCheckDate() const
{
    return QDateTime::fromString(Settings::shared().lastUpdateCheck(), Qt::ISODate);
}

bool UpdateChecker::shouldShowUpdateNotification() const
{
    return m_availableUpdate && m_availableUpdate->latest != Settings::shared().dismissedUpdateVersion();
}

bool UpdateChecker::isUpdateRequired() const
{
    return m_availableUpdate && m_availableUpdate->minimumVersion &&
           compareVersions(currentVersion(), *m_availableUpdate->minimumVersion) < 0;
}

void UpdateChecker::dismissUpdate()
{
    if (!m_availableUpdate)
        return;
    Settings::shared().dismissedUpdateVersion.set(m_availableUpdate->latest);
    Q_EMIT changed();
}

void UpdateChecker::downloadUpdate()
{
    if (!m_availableUpdate || m_download)
        return;
    const std::stop_token stop = m_download.emplace().get_token();
    m_downloadProgress = 0;
    Q_EMIT changed();
    start(download(*m_availableUpdate, stop), "downloading an update");
}

void UpdateChecker::cancelDownload()
{
    if (!m_download)
        return;
    std::exchange(m_download, {})->request_stop();
    m_downloadProgress = 0;
    logEvent(u"Download cancelled"_s);
    Q_EMIT changed();
}

Task<> UpdateChecker::download(UpdateInfo update, std::stop_token stop)
{
    const auto noteProgress = [this](double fraction) {
        m_downloadProgress = fraction;
        Q_EMIT progressed();
    };
    const Attention attention;
    SavedPackage package;
    std::optional<QString> failure;
    try {
        package = co_await UpdateServer::fetchPackage(m_source, update, noteProgress, stop);
    } catch (const Error& error) {
        failure = error.message();
    }
    if (stop.stop_requested())
        co_return; // the state may already belong to a new download

    m_download.reset();
    if (failure)
        m_lastError = failure;
    logEvent(failure ? u"Download failed: "_s + *failure : u"PKG saved to: "_s + package.path);
    Q_EMIT changed();
    if (failure)
        co_await warn(qtTrId("update.downloadFailed"), *failure, nullptr, {}, !attention.isUserWaiting());
    else
        co_await handOver(package, attention);
}
