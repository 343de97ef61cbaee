#include "screenshots/ScreenshotMonitor.h"

#include "base/Error.h"
#include "base/Log.h"
#include "config/Settings.h"
#include "platform/Workspace.h"
#include "screen/ScreenContextPrivacy.h"
#include "screenshots/ScreenshotRenameService.h"

#include <QDirIterator>
#include <QRegion>
#include <QScopeGuard>

using namespace Qt::StringLiterals;

namespace {
/// If a file is older than this, it was moved or copied here, not just taken.
constexpr auto maxAge = 5s;

/// The paths of all files that may be screenshots.
QSet<QString> existingPNGFiles(const QList<ScreenshotFolder>& folders)
{
    QSet<QString> paths;
    for (const ScreenshotFolder& folder : folders) {
        for (QDirIterator files(folder.path, QDir::Files | QDir::NoSymLinks); files.hasNext();) {
            const QString path = files.next();
            if (path.endsWith(u".png", Qt::CaseInsensitive) &&
                (!folder.isShared || ScreenshotTools::isScreenshotName(files.fileName())))
                paths << path;
        }
    }
    return paths;
}

QStringList pathsOf(const QList<ScreenshotFolder>& folders)
{
    QStringList paths;
    std::ranges::transform(folders, std::back_inserter(paths), &ScreenshotFolder::path);
    return paths;
}

struct Listing
{
    QSet<QString> paths;
    QMap<QString, FileIdentity> newFiles;
};

Listing listFiles(const QList<ScreenshotFolder>& folders, const QSet<QString>& knownPaths)
{
    Listing listing{existingPNGFiles(folders), {}};
    for (const QString& path : listing.paths - knownPaths) {
        if (const auto identity = FileIdentity::of(path))
            listing.newFiles[path] = *identity;
    }
    return listing;
}

/// The active application or, if that's a screenshot tool, the one behind it.
QString effectiveFrontmostApp()
{
    const auto isWorkWindow = [](const Application& application) {
        return !application.name.isEmpty() && !ScreenshotTools::isTool(application);
    };
    if (const auto front = Workspace::shared().frontmostApplication(); front && isWorkWindow(*front))
        return front->name;
    const QList<Application> shown = Workspace::shared().shownApplications();
    const auto behind = std::ranges::find_if(shown, isWorkWindow);
    return behind == shown.end() ? u"unknown"_s : behind->name;
}

/// Whether the picture may show a window that Quorin must never read. That window doesn't have to be the active one.
bool isPrivateWindowShown()
{
    QRegion covered;
    for (const Application& application : Workspace::shared().shownApplications()) {
        const QRect area = Workspace::shared().geometry(application);
        if (ScreenContextPrivacy::isAppBlocked(application) && (area.isEmpty() || !(QRegion(area) - covered).isEmpty()))
            return true;
        if (!ScreenshotTools::isTool(application)) // some tools cover the screen, but show what's behind them
            covered += area;
    }
    return false;
}
} // namespace

ScreenshotMonitor& ScreenshotMonitor::shared()
{
    static auto* const monitor = new ScreenshotMonitor;
    return *monitor;
}

void ScreenshotMonitor::followSettings()
{
    const auto follow = [this] {
        Settings::shared().screenshotRenamerEnabled() ? startMonitoring() : stopMonitoring();
    };
    Settings::shared().screenshotRenamerEnabled.whenChanged(this, follow);
    follow();
}

void ScreenshotMonitor::startMonitoring()
{
    if (m_watcher)
        return;
    m_folders = ScreenshotTools::folders();
    logLine(u"[Quorin-Screenshot] Starting monitor on: "_s + pathsOf(m_folders).join(u", "_s));
    try {
        m_watcher = std::make_unique<FolderWatcher>(pathsOf(m_folders) + ScreenshotTools::settingsFolders());
    } catch (const Error& error) {
        return logLine(u"Failed to watch: "_s + error.message());
    }
    m_monitoringStop = {};
    m_knownFiles = existingPNGFiles(m_folders);
    connect(m_watcher.get(), &FolderWatcher::changed, this, &ScreenshotMonitor::findNewFiles);
}

void ScreenshotMonitor::findNewFiles()
{
    // Xfce's tool stores a new folder only after it has saved a screenshot there, so look for that screenshot, too.
    if (QList<ScreenshotFolder> folders = ScreenshotTools::folders(); folders != m_folders) {
        m_folders = std::move(folders);
        m_watcher->setFolders(pathsOf(m_folders) + ScreenshotTools::settingsFolders());
    }
    start(handleDirectoryChange(m_monitoringStop.get_token()), "looking for new screenshots");
}

void ScreenshotMonitor::stopMonitoring()
{
    if (!std::exchange(m_watcher, nullptr))
        return;
    m_monitoringStop.request_stop();
    m_knownFiles.clear();
    m_processed.clear();
    logLine(u"[Quorin-Screenshot] Stopped monitor"_s);
}

Task<> ScreenshotMonitor::shutDown()
{
    stopMonitoring();
    if (m_waitingCount > 0)
        co_await happened(this, &ScreenshotMonitor::becameIdle, 1min);
    co_await m_listingTurns.turn();
}

Task<> ScreenshotMonitor::handleDirectoryChange(std::stop_token stop)
{
    const auto isOld = [limit = std::chrono::system_clock::now() - maxAge](const FileIdentity& file) {
        return file.creationTime <= limit;
    };
    const auto turn = co_await m_listingTurns.turn();
    const Listing listing = co_await onWorker(std::bind_front(listFiles, m_folders, m_knownFiles));
    if (stop.stop_requested())
        co_return;
    m_knownFiles = listing.paths;
    m_processed.removeIf(isOld);
    for (const auto& [path, identity] : listing.newFiles.asKeyValueRange()) {
        if (isOld(identity) || m_processed.contains(identity))
            continue;
        m_processed << identity;
        start(rename(path, stop), "renaming a screenshot");
    }
}

Task<> ScreenshotMonitor::rename(QString path, std::stop_token stop)
{
    ++m_waitingCount;
    const auto done = qScopeGuard([this] {
        if (--m_waitingCount == 0)
            Q_EMIT becameIdle();
    });
    const QString appName = effectiveFrontmostApp();
    const bool isPrivate = isPrivateWindowShown();
    logLine(u"[Quorin-Screenshot] New screenshot detected: %1 (app: %2)"_s.arg(QFileInfo(path).fileName(), appName));
    if (!co_await ScreenshotRenameService::processScreenshot(path, appName, isPrivate, stop))
        co_return;
    // A new screenshot may already have taken the renamed one's old name, before any listing noticed that the name was
    // free.
    const auto turn = co_await m_listingTurns.turn();
    if (m_knownFiles.remove(path))
        start(handleDirectoryChange(stop), "looking for new screenshots");
}
