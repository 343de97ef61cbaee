/*
 * Runs the program under test as a child process with a home folder of its own. Settings,
 * environment and command line are prepared first and take effect at the next start, which also
 * writes the port into the settings file. The output() function at the end runs the command line
 * tools with which the tests operate the desktop.
 */
#include "e2e/Program.h"

#include "base/Files.h"
#include "base/Json.h"
#include "base/process/Process.h"
#include "support/Await.h"

#include "config/AIProvider.h"
#include <QCoreApplication>
#include <QFile>
#include <QJsonDocument>

using namespace Qt::StringLiterals;

Program::Program()
{
    QProcessEnvironment environment = QProcessEnvironment::systemEnvironment();
    environment.insert(u"HOME"_s, home());
    m_process.setProcessEnvironment(environment);
    m_process.setProcessChannelMode(QProcess::ForwardedChannels);
    m_process.setProgram(QCoreApplication::applicationDirPath() + u"/../src/quorin"_s);
    m_process.setArguments({u"--at-login"_s}); // or the settings would open if the test has no tray
}

Program::~Program()
{
    m_process.kill();
    m_process.waitForFinished();
}

void Program::writeSettings(QJsonObject settings)
{
    // Replaces a value given by the caller. The whole file is rewritten, so earlier settings are
    // lost.
    settings.insert(u"hasShownSettingsOnFirstLaunch", true);
    writeFile(settingsFile(), Json::compact(settings));
}

void Program::useOllama(const QString& url, QJsonObject settings)
{
    settings.insert(u"aiProvider", int(AIProvider::ollama));
    settings.insert(u"ollamaBaseURL", url);
    writeSettings(settings);
}

void Program::addToEnvironment(const QProcessEnvironment& variables)
{
    QProcessEnvironment environment = m_process.processEnvironment();
    // Variables that already exist are overwritten, and the others are kept.
    environment.insert(variables);
    m_process.setProcessEnvironment(environment);
}

void Program::launchThrough(QStringList command)
{
    // For example, {"nice", "-n", "5"} becomes nice -n 5, followed by the program and its
    // arguments. The old program must be read before the next line replaces it.
    command << m_process.program() << m_process.arguments();
    m_process.setProgram(command.takeFirst());
    m_process.setArguments(command);
}

void Program::start()
{
    const QString path = settingsFile();
    // Without a file, this starts from an empty object, so the port is stored even for a first
    // launch.
    const QJsonDocument stored = QJsonDocument::fromJson(QFile::exists(path) ? readFile(path) : "{}");
    if (stored.isObject()) { // a test may have damaged the settings on purpose
        QJsonObject settings = stored.object();
        settings.insert(u"mobileCompanionPort", port());
        writeFile(path, Json::compact(settings));
    }
    m_process.start();
    m_process.waitForStarted();
}

void Program::startByHand()
{
    // This lasts: a later start() also goes without --at-login.
    m_process.setArguments({});
    start();
}

void Program::startAgain()
{
    // A separate process, so processId() and hasEnded() still refer to the first one.
    QProcess second;
    second.setProcessEnvironment(m_process.processEnvironment());
    second.start(m_process.program(), m_process.arguments());
    second.waitForFinished(patience.count());
}

bool Program::hasEnded()
{
    // The state is checked first because waitForFinished() returns false for a process that has
    // already ended.
    return m_process.state() == QProcess::NotRunning || m_process.waitForFinished(patience.count());
}

QString output(const QString& tool, const QStringList& arguments)
{
    // Must not block: this process is also the editor, and Quorin doesn't wait long for a program to copy or paste.
    return QString::fromUtf8(await(runProcess({tool, arguments}, {.limit = patience})).output).trimmed();
}
