#pragma once

#include "platform/KeyWatcher.h"

enum class Gesture { none, dictate, typeCommand, rewrite };

/// Tells from the keys that the user holds what they want. Each gesture comes at most once until the hold key is let
/// go.
class ChordGestures
{
public:
    /// While another request is being answered, keys mean nothing.
    Gesture update(HeldKeys keys, bool isBusy);

private:
    HeldKeys m_keys;
    bool m_mayDictate = false;
    bool m_mayType = false;
};
