#pragma once

#include <QSocketNotifier>

/// Tells the event loop when the system asks the process to end (SIGTERM, SIGINT). When the terminal closes from which
/// it was started (SIGHUP), or the program ends that reads its log (SIGPIPE), it goes on in the tray.
class TerminationSignals : public QObject
{
    Q_OBJECT

public:
    TerminationSignals();

Q_SIGNALS:
    void received();

private:
    QSocketNotifier m_notifier;
};
