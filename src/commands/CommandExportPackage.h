#pragma once

#include "commands/CustomVoiceCommand.h"

/// Commands for another computer, or for an editor's extension.
struct CommandExportPackage
{
    qint64 version = 1;
    QString author = {};
    QString description = {};
    QDateTime exportedAt = QDateTime::currentDateTimeUtc();
    QList<CustomVoiceCommand> commands = {};

    QJsonObject toJson() const;
};

// Both functions block, can be called on any thread, and throw an Error with a message for the user.

/// The keys are sorted, so the same commands always result in the same text.
void writeExportPackage(const CommandExportPackage& package, const QString& path);
/// If a single command can't be read, the whole package is refused. So is a file that is too large to be a package.
CommandExportPackage readImportPackage(const QString& path);
