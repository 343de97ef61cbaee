#include "app/SingleInstance.h"

#include "base/Log.h"

#include <QLocalSocket>

using namespace Qt::StringLiterals;
using namespace std::chrono_literals;

SingleInstance::SingleInstance(const QString& folder) : m_address(folder + u"/quorin"_s), m_lock(m_address + u".lock"_s)
{
    m_lock.setStaleLockTime(0);
    m_server.setSocketOptions(QLocalServer::UserAccessOption);
    connect(&m_server, &QLocalServer::newConnection, this, [this] {
        delete m_server.nextPendingConnection();
        Q_EMIT startedAgain();
    });
}

bool SingleInstance::begin()
{
    if (!m_lock.tryLock()) {
        if (m_lock.error() != QLockFile::LockFailedError) {
            logLine(u"[Quorin] Can't tell whether Quorin runs already: the runtime folder can't be written"_s);
            return true; // two icons are better than none
        }
        QLocalSocket running;
        running.connectToServer(m_address);
        // One that stays hangs up at once; one that is ending does so just before it gives up the lock.
        if (running.waitForConnected(1000))
            running.waitForDisconnected(60'000);
        if (!m_lock.tryLock(500ms))
            return false;
    }
    QLocalServer::removeServer(m_address); // left behind by a process that was killed
    m_server.listen(m_address);
    return true;
}

void SingleInstance::end()
{
    m_server.disconnect(this);
}
