#include "app/SingleInstance.h"

#include "base/Log.h"
#include "base/Task.h"

#include <cerrno>
#include <QDeadlineTimer>
#include <QLocalSocket>
#include <QThread>
#include <sys/file.h>

using namespace Qt::StringLiterals;

SingleInstance::SingleInstance(const QString& dataFolder, const QString& runtimeFolder)
    : m_socketPath(runtimeFolder + u"/quorin"_s), m_lockFile(dataFolder + u"/quorin.lock"_s)
{
    m_server.setSocketOptions(QLocalServer::UserAccessOption);
    connect(&m_server, &QLocalServer::newConnection, this, [this] {
        delete m_server.nextPendingConnection();
        Q_EMIT startedAgain();
    });
    // If the process runs out of file descriptors, QLocalServer stops listening and removes its socket, so listen
    // again.
    connect(&m_socketWatcher, &QFileSystemWatcher::fileChanged, this, &SingleInstance::listen);
}

bool SingleInstance::begin()
{
    if (!m_lockFile.open(QIODevice::ReadWrite)) {
        logLine(u"Can't tell whether Quorin is already running: "_s + m_lockFile.errorString());
        return true; // two icons are better than none
    }
    if (!tryLock()) {
        QLocalSocket runningInstance;
        runningInstance.connectToServer(m_socketPath);
        // A running Quorin disconnects immediately. One that is quitting only disconnects just before it releases the
        // lock.
        if (runningInstance.waitForConnected(1000))
            runningInstance.waitForDisconnected(60'000);
        const QDeadlineTimer limit(lockTimeout);
        while (!tryLock()) {
            if (limit.hasExpired()) {
                logLine(u"Quorin is already running"_s);
                return false;
            }
            QThread::msleep(10);
        }
    }
    listen();
    return true;
}

/// The system releases the lock when the process ends, even after a crash.
bool SingleInstance::tryLock()
{
    return flock(m_lockFile.handle(), LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK;
}

void SingleInstance::listen()
{
    if (m_server.isListening() && QFile::exists(m_socketPath))
        return;
    m_server.close();
    QLocalServer::removeServer(m_socketPath); // a killed process may have left it behind
    if (!m_server.listen(m_socketPath) || !m_socketWatcher.addPath(m_socketPath))
        callAfter(10s, this, [this] { listen(); });
}

void SingleInstance::end()
{
    m_server.disconnect(this);
}
