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
    /// Whether the last check passed; nothing when there was no tool to check with.
    std::optional<bool> buildValidated = {};
    QStringList createdFilePaths = {};
    std::optional<QString> warningMessage = {};
};
