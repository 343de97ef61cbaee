#pragma once

#include "support/ReservedPort.h"

#include <QJsonObject>
#include <QProcess>
#include <QTemporaryDir>

/// The built program, used from the outside. It has its own home folder, and runs in the test's X session. `User`
/// clicks in its windows.
class Program
{
public:
    Program();
    ~Program();

    /// Call this before the start. Writes these settings, in addition to those of somebody who has used the program
    /// before.
    void writeSettings(QJsonObject settings = {});
    /// The same for somebody who has chosen the Ollama server at this address.
    void useOllama(const QString& url, QJsonObject settings = {});
    void addToEnvironment(const QProcessEnvironment& variables);
    /// Uses a command that finally replaces itself with the program, such as nsenter.
    void launchThrough(QStringList command);
    /// Starts the program as if the user had logged in.
    void start();
    void startByHand();
    /// Like a user who doesn't notice that the program is running. The second process ends on its own.
    void startAgain();
    /// Returns false if the program is still running after `patience`.
    bool hasEnded();
    int exitCode() const { return m_process.exitCode(); }
    qint64 processId() const { return m_process.processId(); }

    QString home() const { return m_home.path(); }
    /// The port of its companion server. Every program has a different one, so that many can run at the same time.
    quint16 port() const { return m_port.number(); }

private:
    QString settingsFile() const { return home() + QStringLiteral("/.local/share/Quorin/settings.json"); }

    ReservedPort m_port;
    QTemporaryDir m_home;
    QProcess m_process;
};

/// The output of a tool such as xdotool, without the last line break. The event loop runs while it waits.
QString output(const QString& tool, const QStringList& arguments);
