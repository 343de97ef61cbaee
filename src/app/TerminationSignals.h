#pragma once

#include <QSocketNotifier>

/// Tells the event loop when the system asks the process to end (SIGTERM, SIGINT, SIGHUP).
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
