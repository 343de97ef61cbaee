#pragma once

#include <QLocalServer>
#include <QLockFile>

/// Lets one Quorin run in a session: the first start listens, a later one only calls it.
class SingleInstance : public QObject
{
    Q_OBJECT

public:
    explicit SingleInstance(const QString& folder);

    /// False when another process runs already; that one has then been told. Waits for one that is ending.
    bool begin();
    /// From now on a later start waits until this is destroyed, and then takes its place.
    void end();

Q_SIGNALS:
    void startedAgain();

private:
    QString m_address;
    QLockFile m_lock;
    QLocalServer m_server;
};
