#pragma once

#include "updates/UpdateServer.h"

#include <QDateTime>

/// Knows whether a newer version is published, and fetches it. How a download ended it tells the user itself.
class UpdateChecker : public QObject
{
    Q_OBJECT

public:
    static UpdateChecker& shared();
    explicit UpdateChecker(UpdateSource source);

    static QString currentVersion();

    /// Leaves its outcome in `availableUpdate` or `lastError`. During another check it waits for that one.
    Task<> checkForUpdates();
    /// Once a day from now on.
    void startPeriodicChecks();

    /// A check that fails leaves it as it was.
    const std::optional<UpdateInfo>& availableUpdate() const { return m_availableUpdate; }
    bool isChecking() const { return m_check.has_value(); }
    QDateTime lastCheckDate() const;
    /// Of the last check, or of a download since.
    const std::optional<QString>& lastError() const { return m_lastError; }

    /// There is an update, and the user hasn't skipped it.
    bool shouldShowUpdateNotification() const;
    bool isUpdateRequired() const;
    void dismissUpdate();

    /// Does nothing during another download.
    void downloadUpdate();
    void cancelDownload();
    bool isDownloading() const { return m_download.has_value(); }
    /// From 0 to 1.
    double downloadProgress() const { return m_downloadProgress; }

Q_SIGNALS:
    /// Anything above but the progress.
    void changed();
    void progressed();

private:
    Task<> download(UpdateInfo update, std::stop_token stop);

    const UpdateSource m_source;
    QTimer m_checkTimer;
    std::optional<FirstEvent> m_check;
    std::optional<UpdateInfo> m_availableUpdate;
    std::optional<QString> m_lastError;
    std::optional<std::stop_source> m_download;
    double m_downloadProgress = 0;
};
