#include "dictation/ChordGestures.h"

#include <utility>

Gesture ChordGestures::update(HeldKeys keys, bool isBusy)
{
    const HeldKeys before = std::exchange(m_keys, keys);
    if (!keys.hold || isBusy)
        return Gesture::none;
    if (!before.hold) {
        m_mayDictate = !keys.shift;
        m_mayType = !keys.control;
        return keys.control  ? Gesture::typeCommand
               : keys.shift  ? Gesture::dictate
               : keys.option ? Gesture::rewrite
                             : Gesture::none;
    }
    if (keys.control && std::exchange(m_mayType, false))
        return Gesture::typeCommand;
    if (keys.shift && std::exchange(m_mayDictate, false))
        return Gesture::dictate;
    return keys.option && !before.option && !keys.shift && !keys.control ? Gesture::rewrite : Gesture::none;
}
