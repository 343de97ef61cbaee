#pragma once

#include <optional>
#include <QDateTime>
#include <QStringList>

/// What has become of a run.
struct GenerationStats
{
    QDateTime startTime = QDateTime::currentDateTimeUtc();
    std::optional<QDateTime> endTime = {}; ///< none while it runs
    int filesCreated = 0;
    int filesFailed = 0;
    qint64 totalBytes = 0;
    QString outputPath = {};
    QString appName = {};
    int errorsFixed = 0;
    /// False when a part failed its last check, else nothing when one could not be checked.
    std::optional<bool> buildValidated = {};
    QStringList createdFilePaths = {};
    QStringList failedFiles = {};  ///< those that `filesFailed` counts, as they were planned
    QStringList removedFiles = {}; ///< that earlier runs wrote and the project no longer has, relative to `outputPath`
    std::optional<QString> warningMessage = {};
    QString scope = {}; ///< what a project of records keeps, in words for the user; empty for any other

    /// "59 seconds", "1 minute", "2m 5s"; until now while it runs.
    QString formattedDuration() const;
};
