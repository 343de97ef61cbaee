#pragma once

#include "base/Task.h"

#include <QHash>
#include <QSocketNotifier>

/// Reports when the user does anything, including in Wayland programs. It uses the protocol `ext_idle_notifier_v1`,
/// which Plasma supports. That only takes a few messages to the compositor, so it doesn't need a library.
class WaylandInputClock : public QObject
{
    Q_OBJECT

public:
    using TimePoint = std::chrono::steady_clock::time_point;

    WaylandInputClock();
    ~WaylandInputClock() override;

Q_SIGNALS:
    /// After a pause, the user has pressed, released, or moved something.
    void begun(TimePoint moment);
    /// The user has paused since then. While a program keeps the screen on, for example for a video, this is never
    /// emitted, unless KWin can ignore such programs.
    void ended(TimePoint moment);

private:
    void send(quint32 object, quint16 request, const QByteArray& arguments);
    /// Binds an object that the compositor offers to every program.
    void bind(const QByteArray& interface, quint32 version, quint32 object);
    void askForPauses();
    void read();
    void handle(quint32 object, quint16 event, const QByteArray& arguments);
    void close();

    int m_socket = -1;
    std::unique_ptr<QSocketNotifier> m_notifier;
    QByteArray m_received;
    struct Offer
    {
        quint32 number = 0; ///< the compositor's number for the interface
        quint32 version = 0;
    };
    QHash<QByteArray, Offer> m_offers; ///< by interface
};
