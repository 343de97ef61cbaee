#pragma once

#include "platform/linux/wayland/UserActivity.h"
#include "platform/linux/wayland/WaylandInputClock.h"

class ShellWindows;
class X11Keyboard;

/// KWin tells of the mouse, of keys that are pressed with a modifier, and when the user does anything. Whatever else
/// they do is typing.
class PlasmaActivity : public QObject, public UserActivity
{
    Q_OBJECT

public:
    PlasmaActivity(ShellWindows& windows, X11Keyboard& keyboard);

    /// What the X server tells more about isn't noted here: keys for X11 programs, and those pressed with a modifier.
    TimePoint lastTyped() override;
    /// Without its effects, for which it needs a graphics card, KWin only tells where the pointer has moved.
    TimePoint lastClicked(quint32 window) override;
    std::optional<uint> modifiers() const override;
    void noteChord(bool) override {} // the X server tells of its keys
    void noteOwnKeys(bool areComing) override;

private:
    void begin(TimePoint moment);
    void end(TimePoint moment);
    /// Takes it for typing unless somebody tells otherwise.
    void settle(TimePoint moment);
    /// Something else than typing was going on.
    void explain(TimePoint from, TimePoint to);

    ShellWindows& m_windows;
    X11Keyboard& m_keyboard;
    WaylandInputClock m_clock;

    struct Span
    {
        TimePoint from;
        TimePoint to;
    };
    QList<Span> m_explained; ///< of the last seconds
    TimePoint m_typed;
    TimePoint m_begun; ///< what the user is doing now, or did last
    bool m_isDoing = false;
    TimePoint m_ownBegin = TimePoint::max(); ///< of the keys that Quorin is pressing

    QHash<quint32, TimePoint> m_clicked; ///< by window
    quint32 m_clickedLast = 0;
    TimePoint m_clickedBefore; ///< there
};
