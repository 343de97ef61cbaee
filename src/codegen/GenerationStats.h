#pragma once

#include <optional>
#include <QDateTime>
#include <QMap>
#include <QStringList>

/// What a run has done so far.
struct GenerationStats
{
    QDateTime startTime = QDateTime::currentDateTimeUtc();
    std::optional<QDateTime> endTime = {}; ///< empty while the run is in progress
    int filesCreated = 0;
    int filesFailed = 0;
    qint64 totalBytes = 0;
    QString outputPath = {};
    QString appName = {};
    int errorsFixed = 0;
    /// False if any part failed its last check. Empty if none failed, but one couldn't be checked.
    std::optional<bool> buildValidated = {};
    QStringList createdFilePaths = {};
    QStringList failedFiles = {};  ///< planned paths of the files counted in `filesFailed`
    QStringList removedFiles = {}; ///< files from earlier runs that this run removed, relative to `outputPath`
    QMap<QString, QStringList> lostFields = {}; ///< that changed screens no longer show, by their planned paths
    std::optional<QString> warningMessage = {};
    QString scope = {}; ///< for the user: what the project stores; empty if it stores no records

    /// "59 seconds", "1 minute", or "2m 5s". While the run is in progress, this is the time so far.
    QString formattedDuration() const;
};
