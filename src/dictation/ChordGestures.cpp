#include "dictation/ChordGestures.h"

#include <algorithm>
#include <utility>

namespace {
struct Modifier
{
    bool HeldKeys::* key; ///< in addition to the hold key
    KeyWatcher::Chord chord;
};

/// If several of these are already down when the hold key is pressed, the first one in this list wins.
constexpr Modifier modifiers[] = {
    {&HeldKeys::control, KeyWatcher::Chord::typeCommand},
    {&HeldKeys::shift, KeyWatcher::Chord::dictate},
    {&HeldKeys::alt, KeyWatcher::Chord::rewrite},
};
} // namespace

std::optional<KeyWatcher::Chord> ChordGestures::update(HeldKeys keys)
{
    using enum KeyWatcher::Chord;
    const HeldKeys before = std::exchange(m_heldKeys, keys);
    // Dictation begins when its chord is pressed. The other gestures wait until all keys are released, because until
    // then, the chord may still become a shortcut.
    if (keys == HeldKeys{}) {
        const auto released = std::exchange(m_pressed, std::nullopt);
        return released == dictate ? std::nullopt : released;
    }
    if (keys.hold && !before.hold) {
        m_pressed.reset();
        m_isUsed = false;
        m_mayKeyBeUp = before != HeldKeys{};
    }
    if (m_pressed) {
        const auto interferes = [&](const Modifier& other) {
            return other.chord != m_pressed && keys.*other.key && !(before.*other.key);
        };
        // A second chord means that this was a shortcut. During a dictation, ignore it: the user may brush a modifier
        // by accident, and a real shortcut also has a key that isn't a modifier, which calls `interrupt`.
        if (m_pressed == dictate || !std::ranges::any_of(modifiers, interferes))
            return std::nullopt;
        interrupt();
        return m_mayKeyBeUp && keys.shift ? m_pressed = dictate : std::nullopt;
    }

    const auto modifier = std::ranges::find_if(modifiers, [&](const Modifier& each) { return keys.*each.key; });
    if (!keys.hold || modifier == std::end(modifiers) || m_isUsed)
        return std::nullopt;
    m_isUsed = true;
    m_pressed = modifier->chord;
    return m_pressed == dictate ? m_pressed : std::nullopt;
}

void ChordGestures::interrupt()
{
    m_isUsed = true;
    m_pressed.reset();
}
