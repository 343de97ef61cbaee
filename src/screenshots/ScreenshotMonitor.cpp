/*
 * Finds new PNG files in the screenshot folders and passes them to `ScreenshotRenameService`. Each
 * change that the watcher reports updates the list of folders and starts a scan on a worker. The
 * scan's result is compared with `m_knownPaths` and `m_handled`, and every recently created
 * picture that is in neither gets its own rename task. `m_monitoringStop` stops the scans and
 * renames of one monitoring period, and `m_waitingCount` lets `shutDown` wait for the renames.
 */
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
/// Finds all pictures that may be screenshots.
QMap<QString, FileIdentity> picturesIn(const QList<ScreenshotFolder>& folders)
{
    // This runs on a worker, so it uses its argument and none of the monitor's members.
    QMap<QString, FileIdentity> pictures;
    for (const ScreenshotFolder& folder : folders) {
        for (QDirIterator files(folder.path, {u"*.png"_s}, QDir::Files | QDir::NoSymLinks); files.hasNext();) {
            const QString path = files.next();
            const auto identity = FileIdentity::of(path);
            // A shared folder also holds other pictures, so there the name has to look like a
            // screenshot's. In other folders, every PNG file counts.
            if (identity && (!folder.isShared || ScreenshotTools::isScreenshotName(files.fileName())))
                pictures[path] = *identity;
        }
    }
    return pictures;
}

QStringList pathsOf(const QList<ScreenshotFolder>& folders)
{
    QStringList paths;
    std::ranges::transform(folders, std::back_inserter(paths), &ScreenshotFolder::path);
    return paths;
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
    // Goes through the windows and collects the area covered so far. If an editor covers a blocked
    // window except for a strip of 20 pixels, the strip remains after the subtraction, and the
    // answer is true. If it covers the whole window, the search goes on. A blocked window with an
    // empty area counts as shown, since nothing proves that it's covered.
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
        // The folders with the tools' settings are watched too, so that a change there leads to
        // `followTools`. If this throws, `m_watcher` stays null, and the next start tries again.
        m_watcher = std::make_unique<FolderWatcher>(pathsOf(m_folders) + ScreenshotTools::settingsFolders());
    } catch (const Error& error) {
        return logLine(u"Failed to watch: "_s + error.message());
    }
    // A requested stop can't be withdrawn, so each monitoring period needs a new source.
    m_monitoringStop = {};
    const auto look = [this] {
        followTools();
        start(renameNewPictures(m_monitoringStop.get_token()), "looking for new screenshots");
    };
    connect(m_watcher.get(), &FolderWatcher::changed, this, look);
    look(); // existing pictures aren't new, even if an editor replaces them later
}

void ScreenshotMonitor::followTools()
{
    QList<ScreenshotFolder> folders = ScreenshotTools::folders();
    if (folders == m_folders)
        return;
    m_folders = std::move(folders);
    m_watcher->setFolders(pathsOf(m_folders) + ScreenshotTools::settingsFolders());
}

void ScreenshotMonitor::stopMonitoring()
{
    // Destroys the watcher and tells whether there was one. With the watcher gone, no further
    // change can start a scan.
    if (!std::exchange(m_watcher, nullptr))
        return;
    m_monitoringStop.request_stop();
    logLine(u"[Quorin-Screenshot] Stopped monitor"_s);
}

Task<> ScreenshotMonitor::shutDown()
{
    stopMonitoring();
    // `becameIdle` is emitted only when the count drops to zero. Without this check, an idle
    // monitor would wait the whole minute.
    if (m_waitingCount > 0)
        co_await happened(this, &ScreenshotMonitor::becameIdle, 1min);
}

Task<> ScreenshotMonitor::renameNewPictures(std::stop_token stop)
{
    // Taken before the scan, so that a slow scan doesn't make a picture look old. If the scan
    // starts at 12:00:04, a picture from 12:00:00 is new, because the limit is 11:59:59.
    const auto earliest = std::chrono::system_clock::now() - 5s;
    const QMap<QString, FileIdentity> pictures = co_await onWorker(std::bind_front(picturesIn, m_folders));
    if (stop.stop_requested())
        co_return;
    for (const auto& [path, identity] : pictures.asKeyValueRange()) {
        // Scans can overlap and find the same picture. The first one to get here records its path,
        // and the others skip it.
        if (m_knownPaths.contains(path) || m_handled.contains(identity))
            continue;
        m_knownPaths << path;
        if (identity.creationTime > earliest) { // otherwise, it was moved or copied here, or had been here before
            m_handled << identity;
            start(rename(path, stop), "renaming a screenshot");
        }
    }
}

Task<> ScreenshotMonitor::rename(QString path, std::stop_token stop)
{
    ++m_waitingCount;
    const auto done = qScopeGuard([this] {
        if (--m_waitingCount == 0)
            Q_EMIT becameIdle();
    });
    // The windows are examined before the first wait, while they're still most likely to be the
    // ones in the picture.
    const QString appName = effectiveFrontmostApp();
    const bool isPrivate = isPrivateWindowShown();
    logLine(u"[Quorin-Screenshot] New screenshot detected: %1 (app: %2)"_s.arg(QFileInfo(path).fileName(), appName));
    const QString newPath = co_await ScreenshotRenameService::processScreenshot(path, appName, isPrivate, stop);
    m_knownPaths.remove(path); // the next screenshot may get the same name
    // If the service returns the old path, it's simply known again.
    m_knownPaths << newPath;
}
