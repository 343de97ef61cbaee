#pragma once

#include "platform/KeyWatcher.h"

enum class Gesture {
    none,
    dictate, ///< its chord is down; it may still turn out to be the start of a shortcut
    typeCommand,
    rewrite,
    refuse, ///< the chord to dictate is down while another request is being answered
};

/// Tells the user's gestures from the shortcuts of other applications, which begin with the same keys. A gesture is one
/// chord with no other key in it, at most one for each press of the hold key. `typeCommand` and `rewrite` come when all
/// their keys have been let go.
class ChordGestures
{
public:
    /// While `isBusy`, another request is being answered, and nothing can be dictated.
    Gesture update(HeldKeys keys, bool isBusy);
    /// It has been: a chord that was refused and is still held counts now.
    Gesture resume() { return update(m_keys, false); }
    /// Another key or a mouse button was pressed.
    void interrupt();

private:
    HeldKeys m_keys;
    Gesture m_chord = Gesture::none; ///< the one that is down
    bool m_isSpent = false;          ///< no further chord counts until the hold key is pressed anew
};
