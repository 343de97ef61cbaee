#pragma once

#include <QFile>
#include <QFileSystemWatcher>
#include <QLocalServer>

/// Makes sure that only one Quorin at a time uses the user's data. The first one listens for connections, and any later
/// one connects to it.
class SingleInstance : public QObject
{
    Q_OBJECT

public:
    /// How long to wait for the lock after the other process has disconnected.
    static constexpr std::chrono::milliseconds lockTimeout{500};

    /// The lock is next to the data, because two sessions may have different runtime folders.
    SingleInstance(const QString& dataFolder, const QString& runtimeFolder);

    /// Returns false if another process is running. Notifies that process, unless it belongs to another session. If
    /// it's quitting, waits for it to finish.
    bool begin();
    /// From now on, a newly started Quorin waits until this object is destroyed, and then takes over.
    void end();

Q_SIGNALS:
    /// The user has tried to start Quorin a second time.
    void startedAgain();

private:
    bool tryLock();
    void listen();

    QString m_socketPath;
    QFile m_lockFile;
    QLocalServer m_server;
    QFileSystemWatcher m_socketWatcher;
};
