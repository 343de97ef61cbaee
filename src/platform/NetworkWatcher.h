#pragma once

#include <QSocketNotifier>

/// Tells when this machine joins a network, as a laptop does some seconds after its start.
class NetworkWatcher : public QObject
{
    Q_OBJECT

public:
    NetworkWatcher();
    ~NetworkWatcher() override;

Q_SIGNALS:
    /// An interface has got an address.
    void joined();

private:
    void read();

    const int m_descriptor;
    QSocketNotifier m_notifier{QSocketNotifier::Read};
};
