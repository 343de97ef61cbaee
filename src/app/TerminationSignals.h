#pragma once

#include <QSocketNotifier>

/// Tells the event loop when the system asks the process to end (SIGTERM, SIGINT). Quorin keeps running if the terminal
/// that started it closes (SIGHUP), or if the program that reads its log ends (SIGPIPE).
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
