#pragma once

#include "support/ReservedPort.h"

#include <QJsonObject>
#include <QProcess>
#include <QTemporaryDir>

/// The built program, used from outside: with a home of its own, in the X session of the test. `User` clicks in its
/// windows.
class Program
{
public:
    Program();
    ~Program();

    /// Before the start: the settings of somebody who has run it before, and these.
    void writeSettings(QJsonObject settings = {});
    /// The same for somebody who has chosen the Ollama at this address.
    void useOllama(const QString& url, QJsonObject settings = {});
    void addToEnvironment(const QProcessEnvironment& variables);
    /// Through a command that ends by becoming the program, such as nsenter.
    void launchThrough(QStringList command);
    /// As the login does.
    void start();
    void startByHand();
    /// As a user does who doesn't see that it runs. That process ends by itself.
    void startAgain();
    /// False when it still runs after `patience`.
    bool hasEnded();
    /// From the next dictation on. The usual engine takes many seconds to load under the sanitizers.
    void listenWithPocketSphinx(bool isOn = true);
    int exitCode() const { return m_process.exitCode(); }
    qint64 processId() const { return m_process.processId(); }

    QString home() const { return m_home.path(); }
    /// Of its companion server: a port of its own, so that many programs can run side by side.
    quint16 port() const { return m_port.number(); }

private:
    QString settingsFile() const { return home() + QStringLiteral("/.local/share/Quorin/settings.json"); }

    ReservedPort m_port;
    QTemporaryDir m_home;
    QProcess m_process;
};

/// What a tool such as xdotool prints, without its last line break. The event loop runs meanwhile.
QString output(const QString& tool, const QStringList& arguments);
