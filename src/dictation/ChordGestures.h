#pragma once

#include "platform/KeyWatcher.h"

#include <optional>

/// Distinguishes the user's gestures from the shortcuts of other applications, which may begin with the same keys. A
/// gesture is a single chord without any other keys, and there's only one for each press of the hold key.
class ChordGestures
{
public:
    /// Returns `dictate` when its chord is pressed, although it may still become another program's shortcut, but
    /// `typeCommand` and `rewrite` only when all keys have been released.
    std::optional<KeyWatcher::Chord> update(HeldKeys keys);
    /// Another key or a mouse button was pressed.
    void interrupt();

private:
    HeldKeys m_heldKeys;
    std::optional<KeyWatcher::Chord> m_pressed;
    bool m_isUsed = false; ///< other chords are ignored until the hold key is pressed again
    /// Another key was down before the hold key. Some desktops miss that a key is released, so it must not prevent a
    /// dictation.
    bool m_mayKeyBeUp = false;
};
