#pragma once

#include "updates/UpdateServer.h"

#include <QDateTime>

/// Checks for a newer version, and downloads it. Then opens the package, or tells the user why it can't.
class UpdateChecker : public QObject
{
    Q_OBJECT

public:
    static UpdateChecker& shared();
    /// `program` is a link to the file that this process was started from.
    explicit UpdateChecker(UpdateSource source, QString program = QStringLiteral("/proc/self/exe"));

    static QString currentVersion();

    /// Sets `availableUpdate` or `lastError`. If another check is already running, waits for it.
    Task<> checkForUpdates();
    /// Checks once a day from now on.
    void startPeriodicChecks();

    /// The newest version that was found. Doesn't change if a check fails.
    const std::optional<UpdateInfo>& availableUpdate() const { return m_availableUpdate; }
    bool isChecking() const { return m_currentCheck.has_value(); }
    QDateTime lastCheckDate() const;
    /// The error of the last check, or of a download since then.
    const std::optional<QString>& lastError() const { return m_lastError; }

    /// Whether there's an update that the user hasn't skipped.
    bool shouldShowUpdateNotification() const;
    bool isUpdateRequired() const;
    /// Whether another version is installed by now, which only needs a restart.
    bool isUpdateInstalled() const;
    void dismissUpdate();

    /// Does nothing if a download is already running.
    void downloadUpdate();
    void cancelDownload();
    bool isDownloading() const { return m_currentDownload.has_value(); }
    /// Between 0 and 1.
    double downloadProgress() const { return m_downloadProgress; }

Q_SIGNALS:
    /// Emitted for any change except progress.
    void changed();
    void progressChanged();

private:
    Task<> download(UpdateInfo update, std::stop_token stop);

    const UpdateSource m_source;
    const QString m_program;
    QTimer m_checkTimer;
    std::optional<FirstEvent> m_currentCheck;
    std::optional<UpdateInfo> m_availableUpdate;
    std::optional<QString> m_lastError;
    std::optional<std::stop_source> m_currentDownload;
    double m_downloadProgress = 0;
};
