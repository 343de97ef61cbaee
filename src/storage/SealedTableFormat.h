#pragma once

#include <QString>
#include <QStringList>

/// What is particular to one table of sealed rows.
struct SealedTableFormat
{
    QString file;
    QString table;
    QStringList dates;  // the date columns; rows are read newest first by the first of them
    QString index = {}; // the name of an index on that column, if there is to be one
    bool isAppendOnly = false;

    QString keychainKeyName;
    QString encryptFailureLabel;
    QString decryptFailureLabel;
    // The log says "[Quorin] Failed to open <databaseName> database" and "[Quorin] Failed to save <recordName>".
    QString databaseName;
    QString recordName;
    QString logPrefix = QStringLiteral("[Quorin]");
};
