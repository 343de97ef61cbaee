#pragma once

#include "base/OneAtATime.h"
#include "platform/FileIdentity.h"
#include "platform/FolderWatcher.h"
#include "platform/ScreenshotTools.h"

/// Watches the folders of the screenshot tools, and has each new screenshot renamed.
class ScreenshotMonitor : public QObject
{
    Q_OBJECT

public:
    static ScreenshotMonitor& shared();

    /// From now on it watches while `screenshotRenamerEnabled` is on.
    void followSettings();
    /// Screenshots that are there already keep their names.
    void startMonitoring();
    /// So do those that are still waiting for theirs.
    void stopMonitoring();
    /// Stops, and waits for the picture that is being read.
    Task<> shutDown();

Q_SIGNALS:
    /// No screenshot is waiting for its name any more.
    void becameIdle();

private:
    void lookForNewOnes();
    Task<> handleDirectoryChange(std::stop_token stop);
    Task<> rename(QString path, std::stop_token stop);

    std::unique_ptr<FolderWatcher> m_watcher; ///< null while stopped
    std::stop_source m_monitoring;
    QList<ScreenshotFolder> m_folders;
    QSet<QString> m_knownFiles;      ///< the paths of the last listing
    QList<FileIdentity> m_processed; ///< the young files that were handed on, which turn up again under their new names
    OneAtATime m_listings;
    int m_waitingCount = 0;
};
