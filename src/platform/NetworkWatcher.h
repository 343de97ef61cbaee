#pragma once

#include <QSocketNotifier>

/// Reports when this computer connects to a network. On a laptop, that may be some seconds after it starts.
class NetworkWatcher : public QObject
{
    Q_OBJECT

public:
    NetworkWatcher();
    ~NetworkWatcher() override;

Q_SIGNALS:
    /// An interface has been given an address.
    void joined();

private:
    void read();

    const int m_descriptor;
    QSocketNotifier m_notifier{QSocketNotifier::Read};
};
