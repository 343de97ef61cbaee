#pragma once

#include "platform/KeyWatcher.h"

enum class Gesture {
    none,
    dictate, ///< its chord is pressed, but it may still become another program's shortcut
    typeCommand,
    rewrite,
};

/// Distinguishes the user's gestures from the shortcuts of other applications, which may begin with the same keys. A
/// gesture is a single chord without any other keys, and there's only one for each press of the hold key. `dictate` is
/// returned when its chord is pressed, `typeCommand` and `rewrite` when all keys have been released.
class ChordGestures
{
public:
    Gesture update(HeldKeys keys);
    /// Another key or a mouse button was pressed.
    void interrupt();

private:
    HeldKeys m_heldKeys;
    Gesture m_pressedGesture = Gesture::none; ///< the gesture whose chord is pressed
    bool m_isUsed = false;                    ///< other chords are ignored until the hold key is pressed again
    /// Another key was down before the hold key. Some desktops miss that a key is released, so it must not prevent a
    /// dictation.
    bool m_mayKeyBeUp = false;
};
