#pragma once

#include "platform/linux/wayland/InputClock.h"

#include <QHash>
#include <QSocketNotifier>

/// Asks the compositor, over a line of a few messages that needs no library: `ext_idle_notifier_v1`, which Plasma has.
class WaylandInputClock : public InputClock
{
    Q_OBJECT

public:
    WaylandInputClock();
    ~WaylandInputClock() override;

    std::optional<TimePoint> last() override;
    std::optional<uint> modifiers() const override;
    void watch() override;

private:
    void send(quint32 object, quint16 request, const QByteArray& arguments);
    /// Binds an object that the compositor offers to all.
    void bind(const QByteArray& interface, quint32 object);
    /// Reads until the compositor has answered all before, for a tenth of a second at most.
    bool synchronize();
    void read();
    void handle(quint32 object, quint16 event, const QByteArray& arguments);
    void close();

    int m_socket = -1;
    std::unique_ptr<QSocketNotifier> m_notifier;
    QByteArray m_received;
    QHash<QByteArray, quint32> m_offers; ///< the compositor's numbers, by interface
    bool m_isAsking = false;
    std::optional<TimePoint> m_still; ///< the last move, unless the user is still moving something
    bool m_isWatching = false;
};
