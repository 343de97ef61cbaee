#pragma once

#include <chrono>
#include <QTimer>

/// Tells when the user types again, in whichever program.
class NextKey : public QObject
{
    Q_OBJECT

public:
    NextKey();

    /// From now on, and once.
    void await();
    void forget() { m_looking.stop(); }

Q_SIGNALS:
    void pressed();

private:
    QTimer m_looking;
    std::chrono::steady_clock::time_point m_since;
};
