#pragma once

#include <chrono>
#include <QString>
#include <QStringList>

/// What is specific to one table of encrypted rows.
struct SealedTableFormat
{
    QString file;
    QString table;
    QStringList dates;  // the date columns; rows are sorted by the first one, newest first
    QString index = {}; // the name of the index for that column, if there should be one
    bool isAppendOnly = false;

    QString keychainKeyName;
    QString encryptFailureLabel;
    QString decryptFailureLabel;
    // These appear in the log: "[Quorin] Failed to open <databaseName> database" and "[Quorin] Failed to save
    // <recordName>".
    QString databaseName;
    QString recordName;
    QString logPrefix = QStringLiteral("[Quorin]");

    std::chrono::milliseconds retryPause = std::chrono::minutes(1); // after a failed write
};
