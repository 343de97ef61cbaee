#pragma once

#include "commands/CustomVoiceCommand.h"

/// Commands on their way to another machine, or to an editor's extension.
struct CommandExportPackage
{
    qint64 version = 1;
    QString author = {};
    QString description = {};
    QDateTime exportedAt = QDateTime::currentDateTimeUtc();
    QList<CustomVoiceCommand> commands = {};

    QJsonObject toJson() const;
};

// Both block, may be called from any thread, and throw an Error in words for the user.

/// With sorted keys, so that the same commands always give the same text.
void writeExportPackage(const CommandExportPackage& package, const QString& path);
/// One unreadable command makes the package unreadable. A file too large to be a package is refused unread.
CommandExportPackage readImportPackage(const QString& path);
