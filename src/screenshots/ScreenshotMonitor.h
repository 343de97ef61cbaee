#pragma once

#include "base/Task.h"
#include "platform/FileIdentity.h"
#include "platform/FolderWatcher.h"
#include "platform/ScreenshotTools.h"

/// Watches the folders of the screenshot tools, and renames new screenshots.
class ScreenshotMonitor : public QObject
{
    Q_OBJECT

public:
    static ScreenshotMonitor& shared();

    /// From now on, watches whenever `screenshotRenamerEnabled` is on.
    void followSettings();
    /// Existing screenshots keep their names.
    void startMonitoring();
    /// Screenshots that are still waiting for a new name keep their old one.
    void stopMonitoring();
    /// Stops watching, and waits for the picture that is currently being read.
    Task<> shutDown();

Q_SIGNALS:
    /// No more screenshots are waiting for a new name.
    void becameIdle();

private:
    /// The user may have chosen a new folder in a screenshot tool.
    void followTools();
    Task<> renameNewPictures(std::stop_token stop);
    Task<> rename(QString path, std::stop_token stop);

    std::unique_ptr<FolderWatcher> m_watcher; ///< null while stopped
    std::stop_source m_monitoringStop;
    QList<ScreenshotFolder> m_folders;
    QSet<QString> m_knownPaths;    ///< a new file at one of these paths is an edited picture, not a new screenshot
    QList<FileIdentity> m_handled; ///< these pictures show up again under their new names
    int m_waitingCount = 0;        ///< screenshots that don't have their new name yet
};
