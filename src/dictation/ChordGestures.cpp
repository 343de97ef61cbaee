#include "dictation/ChordGestures.h"

#include <algorithm>
#include <utility>

namespace {
struct Chord
{
    bool HeldKeys::* key; ///< in addition to the hold key
    Gesture gesture;
};

/// If several of these are already down when the hold key is pressed, the first one in this list wins.
constexpr Chord chords[] = {
    {&HeldKeys::control, Gesture::typeCommand},
    {&HeldKeys::shift, Gesture::dictate},
    {&HeldKeys::alt, Gesture::rewrite},
};
} // namespace

Gesture ChordGestures::update(HeldKeys keys)
{
    const HeldKeys before = std::exchange(m_heldKeys, keys);
    // Dictation begins when its chord is pressed. The other gestures wait until all keys are released, because until
    // then, the chord may still become a shortcut.
    if (keys == HeldKeys{}) {
        const Gesture chord = std::exchange(m_pressedGesture, Gesture::none);
        return chord == Gesture::dictate ? Gesture::none : chord;
    }
    if (keys.hold && !before.hold) {
        m_pressedGesture = Gesture::none;
        m_isUsed = false;
        m_mayKeyBeUp = before != HeldKeys{};
    }
    if (m_pressedGesture != Gesture::none) {
        const auto interferes = [&](const Chord& other) {
            return other.gesture != m_pressedGesture && keys.*other.key && !(before.*other.key);
        };
        // A second chord means that this was a shortcut. During a dictation, ignore it: the user may brush a modifier
        // by accident, and a real shortcut also has a key that isn't a modifier, which calls `interrupt`.
        if (m_pressedGesture == Gesture::dictate || !std::ranges::any_of(chords, interferes))
            return Gesture::none;
        interrupt();
        return m_mayKeyBeUp && keys.shift ? m_pressedGesture = Gesture::dictate : Gesture::none;
    }

    const auto chord = std::ranges::find_if(chords, [&](const Chord& chord) { return keys.*chord.key; });
    if (!keys.hold || chord == std::end(chords) || m_isUsed)
        return Gesture::none;
    m_isUsed = true;
    m_pressedGesture = chord->gesture;
    return m_pressedGesture == Gesture::dictate ? Gesture::dictate : Gesture::none;
}

void ChordGestures::interrupt()
{
    m_isUsed = true;
    m_pressedGesture = Gesture::none;
}
