#pragma once

#include "platform/linux/wayland/WaylandConnection.h"

/// Reports when the user does anything, including in Wayland programs. It uses the protocol `ext_idle_notifier_v1`,
/// which Plasma supports.
class WaylandInputClock : public QObject
{
    Q_OBJECT

public:
    using TimePoint = std::chrono::steady_clock::time_point;

    WaylandInputClock();

    /// See `UserActivity::modifiers`.
    uint modifiers() const { return m_modifiers; }

Q_SIGNALS:
    /// After a pause, the user has pressed, released, or moved something.
    void activityStarted(TimePoint moment);
    /// The user has paused since then. While a program keeps the screen on, for example for a video, this is never
    /// emitted, unless KWin can ignore such programs.
    void activityEnded(TimePoint moment);
    /// The user has let go of all modifiers.
    void modifiersReleased();

private:
    void askForPauses();
    void noteKeyState(quint32 key, quint32 state);

    WaylandConnection m_compositor;
    quint32 m_notification = 0;
    quint32 m_keyStates = 0;
    uint m_modifiers = 0;
};
