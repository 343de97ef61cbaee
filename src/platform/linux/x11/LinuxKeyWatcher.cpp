#include "platform/linux/x11/LinuxKeyWatcher.h"

#include "platform/KeyName.h"

#include <algorithm>
#include <array>
#include <xkbcommon/xkbcommon.h>

using namespace Qt::StringLiterals;

namespace {
using Pair = std::array<xcb_keysym_t, 2>;
constexpr Pair shiftKeys{XKB_KEY_Shift_L, XKB_KEY_Shift_R};
constexpr Pair controlKeys{XKB_KEY_Control_L, XKB_KEY_Control_R};
constexpr Pair optionKeys{XKB_KEY_Alt_L, XKB_KEY_Alt_R};

xcb_keysym_t symbolOf(const QString& name)
{
    return xkb_keysym_from_name(name.toUtf8().constData(), XKB_KEYSYM_CASE_INSENSITIVE);
}
} // namespace

LinuxKeyWatcher::LinuxKeyWatcher(X11Keyboard& keyboard) : m_keyboard(keyboard)
{
    connect(&keyboard, &X11Keyboard::heldChanged, this, &LinuxKeyWatcher::update);
    connect(&keyboard, &X11Keyboard::keyPressed, this, &LinuxKeyWatcher::noteKey);
    connect(&keyboard, &X11Keyboard::buttonPressed, this, [this] {
        m_lastTurned = std::chrono::steady_clock::now();
        noteOther();
    });
}

std::chrono::steady_clock::time_point LinuxKeyWatcher::lastTurned()
{
    m_keyboard.lastTyped(); // brings the newest keys
    return m_lastTurned;
}

bool LinuxKeyWatcher::hasKey(const QString& name)
{
    return m_keyboard.code(symbolOf(name)) != 0;
}

bool LinuxKeyWatcher::setHoldKey(const QString& name)
{
    if (m_holdKeyName != name) {
        m_holdKeyName = name;
        Q_EMIT chordNamesChanged();
    }
    if (!hasKey(name))
        return false;
    const xcb_keysym_t symbol = symbolOf(name);
    m_holdKey = symbol;
    m_keyboard.swallow(symbol);
    return true;
}

QString LinuxKeyWatcher::chordName(Chord chord) const
{
    return usualChordName(chord, m_holdKeyName);
}

void LinuxKeyWatcher::update()
{
    // A key can have another symbol in another layout: AltGr is the right Alt key in the English one.
    const QList<quint8> holdKeys = m_keyboard.codes(m_holdKey);
    const auto isHeld = [&](Pair symbols) {
        return std::ranges::any_of(m_keyboard.codes(symbols[0]) + m_keyboard.codes(symbols[1]),
                                   [&](quint8 key) { return m_keyboard.isDown(key) && !holdKeys.contains(key); });
    };
    const HeldKeys keys{
        .hold = m_keyboard.isHeld({m_holdKey}),
        .shift = isHeld(shiftKeys),
        .control = isHeld(controlKeys),
        .option = isHeld(optionKeys),
    };
    if (keys == m_keys)
        return;
    m_keys = keys;
    // Later, because whoever listens may press keys, and the keyboard may be doing just that.
    QMetaObject::invokeMethod(this, [this, keys] { Q_EMIT changed(keys); }, Qt::QueuedConnection);
}

void LinuxKeyWatcher::noteKey(quint8 key)
{
    const auto isKey = [&](xcb_keysym_t symbol) { return m_keyboard.codes(symbol).contains(key); };
    if (isKey(XKB_KEY_Escape)) // behind which letters are commands in some programs
        m_lastTurned = std::chrono::steady_clock::now();
    if (m_keys == HeldKeys{})
        return; // plain typing
    const auto isInPair = [&](Pair symbols) { return std::ranges::any_of(symbols, isKey); };
    if (isKey(m_holdKey) || isInPair(shiftKeys) || isInPair(controlKeys) || isInPair(optionKeys))
        return;
    if (m_keys != HeldKeys{.shift = true})
        m_lastTurned = std::chrono::steady_clock::now();
    noteOther();
}

void LinuxKeyWatcher::noteOther()
{
    if (m_keys != HeldKeys{})
        QMetaObject::invokeMethod(this, &KeyWatcher::otherPressed, Qt::QueuedConnection);
}
