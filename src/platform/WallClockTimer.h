#pragma once

#include <QDateTime>
#include <QSocketNotifier>

/// Tells when a time of day has come, also after the machine has slept or the clock was set meanwhile.
class WallClockTimer : public QObject
{
    Q_OBJECT

public:
    WallClockTimer();
    ~WallClockTimer() override;

    /// In place of the earlier time.
    void start(const QDateTime& time);

Q_SIGNALS:
    void timeout();

private:
    const int m_descriptor;
    QSocketNotifier m_notifier;
};
