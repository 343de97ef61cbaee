#pragma once

#include <optional>
#include <QDateTime>
#include <QStringList>

/// What a run has done so far.
struct GenerationStats
{
    QDateTime startTime = QDateTime::currentDateTimeUtc();
    std::optional<QDateTime> endTime = {}; ///< empty while the run goes on
    int filesCreated = 0;
    int filesFailed = 0;
    qint64 totalBytes = 0;
    QString outputPath = {};
    QString appName = {};
    int errorsFixed = 0;
    /// False if a part failed its last check. Otherwise, empty if a part couldn't be checked.
    std::optional<bool> buildValidated = {};
    QStringList createdFilePaths = {};
    QStringList failedFiles = {};  ///< planned paths of the files counted in `filesFailed`
    QStringList removedFiles = {}; ///< written by earlier runs and now dropped, relative to `outputPath`
    std::optional<QString> warningMessage = {};
    QString scope = {}; ///< for the user: what the project stores; empty if it stores no records

    /// "59 seconds", "1 minute", or "2m 5s". Counts up to now while the run goes on.
    QString formattedDuration() const;
};
