#pragma once

#include "base/Error.h"
#include "base/Task.h"

#include <QMap>
#include <QProcess>
#include <QStringList>

/// A program and how to start it. A name without a slash is looked up in Quorin's own PATH.
struct ProcessCommand
{
    QString program;
    QStringList arguments = {};
    QString folder = {};                     ///< The working directory. If empty, it's Quorin's own.
    QMap<QString, QString> environment = {}; ///< Added to Quorin's environment.

    /// A command that runs the text with bash. Quote anything in it that comes from outside.
    static ProcessCommand shell(const QString& text);
};

/// The program couldn't be started: "npm: No such file or directory".
class ProcessError : public Error
{
public:
    using Error::Error;
};

/// Starts the program as the leader of its own process group, without a terminal. Throws a ProcessError.
Task<> startInOwnGroup(QProcess* process, ProcessCommand command);

/// Sends SIGTERM to a process group. If that isn't enough, sends SIGKILL after `patience` or when Quorin quits, and
/// returns false.
QFuture<bool> endProcessGroup(qint64 group, std::chrono::milliseconds patience);
