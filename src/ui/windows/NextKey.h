#pragma once

#include <chrono>
#include <QTimer>

/// Reports when the user types again, in any program.
class NextKey : public QObject
{
    Q_OBJECT

public:
    NextKey();

    /// Waits for the next key, and reports only that one.
    void await();
    void cancel() { m_pollTimer.stop(); }

Q_SIGNALS:
    void pressed();

private:
    QTimer m_pollTimer;
    std::chrono::steady_clock::time_point m_start; ///< earlier keys don't count
};
