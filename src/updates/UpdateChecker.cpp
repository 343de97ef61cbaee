/*
 * Keeps the state of update checks and downloads, and announces its changes with signals. A check
 * fetches the manifest and compares its version with the running one. A download fetches the
 * package for the update found and then opens it or tells the user where it is. At most one check
 * and one current download exist at a time, each marked by an optional that is filled while it
 * runs. These are emptied before `changed` is emitted, so that listeners see the finished state.
 */
#include "updates/UpdateChecker.h"

#include "base/Error.h"
#include "base/Log.h"
#include "base/text/TextTemplateFilter.h"
#include "config/Settings.h"
#include "platform/Desktop.h"
#include "ui/windows/Alert.h"
#include "ui/windows/Attention.h"

#include <QCoreApplication>
#include <QFileInfo>

using namespace Qt::StringLiterals;

namespace {

constexpr std::chrono::hours checkInterval = 24h;

// Events can contain text from the server, so long ones are cut to 300 characters.
void logEvent(const QString& event)
{
    logLine(u"[UpdateChecker] "_s + event.left(300));
}

// A package that isn't verified is never opened here: the user only gets a warning with its path.
// A verified one is opened, and the user is told its path only if no program handles it or opening
// it fails.
Task<> openPackage(SavedPackage package, Attention attention)
{
    Desktop& desktop = Desktop::shared();
    const QString quotedPath = textTemplateFilter(u"shell")(package.path);
    if (!package.isVerified)
        co_await warn(qtTrId("update.unverified.title"), qtTrId("update.unverified.message").arg(quotedPath), nullptr,
                      {}, !attention.isUserWaiting());
    else if (!co_await desktop.hasProgramFor(QUrl::fromLocalFile(package.path)) || !desktop.openFile(package.path))
        co_await tell(qtTrId("update.saved.title"), qtTrId("update.saved.message").arg(quotedPath), nullptr, {},
                      !attention.isUserWaiting());
}

} // namespace

UpdateChecker& UpdateChecker::shared()
{
    // Created on the first call and never deleted, so no destructor runs while the program exits.
    static auto* const instance = new UpdateChecker(UpdateSource::forThisBuild());
    return *instance;
}

UpdateChecker::UpdateChecker(UpdateSource source, QString program)
    : m_source(std::move(source)), m_program(std::move(program))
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
    // A second caller waits for the running check and then finds the same results in the checker.
    if (m_currentCheck) {
        co_await m_currentCheck->future();
        co_return;
    }
    // This copy is still there after `m_currentCheck` is reset, so those who wait can be woken at
    // the very end, when `isChecking` is false again.
    const FirstEvent finishCheck = m_currentCheck.emplace();
    m_lastError.reset();
    Q_EMIT changed();
    logEvent(u"Checking for updates from: "_s + m_source.versionURL());
    try {
        if (!m_source.exists())
            throw Error(qtTrId("update.error.noSite"));
        const UpdateInfo update = co_await UpdateServer::fetchManifest(m_source);
        // The versions are compared by number, so 2.10 is newer than 2.9.
        const bool isNewer = compareVersions(update.latest, currentVersion()) > 0;
        logEvent(u"Server version: %1, Current version: %2"_s.arg(update.latest, currentVersion()));
        logEvent((isNewer ? u"Update available! %1 > %2"_s : u"No update needed. %1 <= %2"_s)
                     .arg(update.latest, currentVersion()));
        // A check that finds nothing newer also removes an update found earlier.
        m_availableUpdate = isNewer ? std::optional(update) : std::nullopt;
        m_lastError.reset(); // a download may have failed in the meantime
    } catch (const Error& error) {
        logEvent(u"Check failed: "_s + error.message());
        m_lastError = error.message();
    }
    m_currentCheck.reset();
    // Failed checks are stored too, so this is the time of the last attempt.
    Settings::shared().lastUpdateCheck.set(QDateTime::currentDateTimeUtc().toString(Qt::ISODate));
    Q_EMIT changed();
    finishCheck(true);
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
    // Skipping applies to one version: after 2.4 is skipped, 2.5 is announced again.
    return m_availableUpdate && m_availableUpdate->latest != Settings::shared().dismissedUpdateVersion();
}

// With a minimum of 2.0, version 1.9 must be updated, but 2.0 itself needn't be.
bool UpdateChecker::isUpdateRequired() const
{
    return m_availableUpdate && m_availableUpdate->minimumVersion &&
           compareVersions(currentVersion(), *m_availableUpdate->minimumVersion) < 0;
}

// On Linux, the target of `/proc/self/exe` gets " (deleted)" appended once the file has been
// removed or replaced, so no file is found under that path.
bool UpdateChecker::isUpdateInstalled() const
{
    // Whatever has installed another version has also replaced the file that this one was started from.
    return m_availableUpdate && !QFileInfo::exists(QFile::symLinkTarget(m_program));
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
    if (!m_availableUpdate || m_currentDownload)
        return;
    // Filling the optional makes `isDownloading` true. The token stays tied to this download, even
    // when a later one gets its own stop source.
    const std::stop_token stop = m_currentDownload.emplace().get_token();
    m_downloadProgress = 0;
    Q_EMIT changed();
    // The download works on its own copy of the update, because a check may replace
    // `m_availableUpdate` in the meantime.
    start(download(*m_availableUpdate, stop), "downloading an update");
}

void UpdateChecker::cancelDownload()
{
    if (!m_currentDownload)
        return;
    // Empties the member before requesting the stop, because stop callbacks run inside
    // `request_stop` and should find no download running.
    std::exchange(m_currentDownload, {})->request_stop();
    m_downloadProgress = 0;
    logEvent(u"Download cancelled"_s);
    Q_EMIT changed();
}

Task<> UpdateChecker::download(UpdateInfo update, std::stop_token stop)
{
    const auto updateProgress = [this](double fraction) {
        m_downloadProgress = fraction;
        Q_EMIT progressChanged();
    };
    // Created before the download, because it's asked afterwards whether the user is still
    // waiting.
    const Attention attention;
    SavedPackage package;
    std::optional<QString> errorMessage;
    try {
        package = co_await UpdateServer::fetchPackage(m_source, update, updateProgress, stop);
    } catch (const Error& error) {
        // Only remembered here. Whether it's shown depends on the check for a stop below, as a
        // cancelled download ends without a message.
        errorMessage = error.message();
    }
    if (stop.stop_requested())
        co_return; // the state may already belong to a new download

    m_currentDownload.reset();
    if (errorMessage)
        m_lastError = errorMessage;
    logEvent(errorMessage ? u"Download failed: "_s + *errorMessage : u"PKG saved to: "_s + package.path);
    Q_EMIT changed();
    if (errorMessage)
        co_await warn(qtTrId("update.downloadFailed"), *errorMessage, nullptr, {}, !attention.isUserWaiting());
    else
        co_await openPackage(package, attention);
}
