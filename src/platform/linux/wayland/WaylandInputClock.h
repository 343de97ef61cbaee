#pragma once

#include "base/Task.h"

#include <QHash>
#include <QSocketNotifier>

/// When the user does anything, in Wayland programs too. It asks the compositor over a line of a few messages that
/// needs no library: `ext_idle_notifier_v1`, which Plasma has.
class WaylandInputClock : public QObject
{
    Q_OBJECT

public:
    using TimePoint = std::chrono::steady_clock::time_point;

    WaylandInputClock();
    ~WaylandInputClock() override;

Q_SIGNALS:
    /// They have pressed, let go of, or moved something, after a pause.
    void begun(TimePoint moment);
    /// That was the last of it. This never comes while a program keeps the screen on, as for a video, unless KWin can
    /// leave that aside.
    void ended(TimePoint moment);

private:
    void send(quint32 object, quint16 request, const QByteArray& arguments);
    /// Binds an object that the compositor offers to all.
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
        quint32 number = 0; ///< the compositor's
        quint32 version = 0;
    };
    QHash<QByteArray, Offer> m_offers; ///< by interface
};
