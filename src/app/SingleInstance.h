#pragma once

#include <QFile>
#include <QFileSystemWatcher>
#include <QLocalServer>

/// Lets one Quorin at a time use the user's data: the first start listens, a later one only calls it.
class SingleInstance : public QObject
{
    Q_OBJECT

public:
    /// How long a start waits for the lock of one that has hung up.
    static constexpr std::chrono::milliseconds lockLimit{500};

    /// The lock lies beside the data, since two sessions may have runtime folders of their own.
    SingleInstance(const QString& dataFolder, const QString& runtimeFolder);

    /// False when another process runs already; that one has then been told, unless it belongs to another session.
    /// Waits for one that is ending.
    bool begin();
    /// From now on a later start waits until this is destroyed, and then takes its place.
    void end();

Q_SIGNALS:
    void startedAgain();

private:
    bool tryLock();
    void listen();

    QString m_address;
    QFile m_lock;
    QLocalServer m_server;
    QFileSystemWatcher m_socket;
};
