#pragma once

#include "base/Error.h"
#include "base/Task.h"

#include <QMap>
#include <QProcess>
#include <QStringList>

/// A program and how it starts. A name without a slash is looked up in our own PATH.
struct ProcessCommand
{
    QString program;
    QStringList arguments = {};
    QString folder = {};                     ///< The working directory; Quorin's own when empty.
    QMap<QString, QString> environment = {}; ///< Added to Quorin's environment.

    /// Runs the text with bash. Whatever comes from outside must be quoted in it.
    static ProcessCommand shell(const QString& text);
};

/// The program could not be started: "npm: No such file or directory".
class ProcessError : public Error
{
public:
    using Error::Error;
};

/// Starts the program as the leader of a process group of its own, without a terminal; throws a ProcessError.
Task<> startInOwnGroup(QProcess* process, ProcessCommand command);

/// Sends SIGTERM to a process group, and SIGKILL after `patience` or when Quorin ends. False when SIGKILL was needed.
QFuture<bool> endProcessGroup(qint64 group, std::chrono::milliseconds patience);
