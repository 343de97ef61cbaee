#pragma once

#include <QSocketNotifier>

/// Reports when this computer connects to a network or leaves one. On a laptop, the first connection may be some
/// seconds after the start.
class NetworkWatcher : public QObject
{
    Q_OBJECT

public:
    NetworkWatcher();
    ~NetworkWatcher() override;

Q_SIGNALS:
    /// The computer has joined a network, which has given it an address.
    void joined();
    /// The computer has been given an address, or has lost one.
    void changed();

private:
    void readMessages();

    const int m_descriptor;
    QSocketNotifier m_notifier{QSocketNotifier::Read};
};
