/*
 * Turns the raw key and button signals of `X11Keyboard` into the signals of `KeyWatcher`. Changes
 * of the held keys pass through `updateHeldKeys`, which stores them in `m_heldKeys`; other keys
 * and clicks pass through `reportOtherKey`, which reads that state. Signals about keys are queued,
 * so receivers run after the keyboard code has returned. Questions about a window are answered
 * from `m_activity`, after pending input has been read.
 */
#include "platform/linux/x11/LinuxKeyWatcher.h"

#include "platform/KeyName.h"
#include "platform/linux/Session.h"
#include "platform/linux/x11/X11Popups.h"

#include <algorithm>
#include <array>
#include <xkbcommon/xkbcommon.h>

namespace {
using Pair = std::array<xcb_keysym_t, 2>;
constexpr Pair shiftKeys{XKB_KEY_Shift_L, XKB_KEY_Shift_R};
constexpr Pair controlKeys{XKB_KEY_Control_L, XKB_KEY_Control_R};
constexpr Pair altKeys{XKB_KEY_Alt_L, XKB_KEY_Alt_R};

xcb_keysym_t symbolOf(const QString& name)
{
    return xkb_keysym_from_name(name.toUtf8().constData(), XKB_KEYSYM_CASE_INSENSITIVE);
}
} // namespace

LinuxKeyWatcher::LinuxKeyWatcher(X11Keyboard& keyboard) : m_activity(keyboard), m_keyboard(keyboard)
{
    connect(&keyboard, &X11Keyboard::heldChanged, this, &LinuxKeyWatcher::updateHeldKeys);
    connect(&keyboard, &X11Keyboard::keyPressed, this, &LinuxKeyWatcher::noteKey);
    connect(&keyboard, &X11Keyboard::buttonPressed, this, &LinuxKeyWatcher::reportOtherKey);
    if (session() == Session::x11) // in other sessions, programs take longer to get the text
        connect(&m_activity, &X11Activity::pastePressed, this, &KeyWatcher::pastePressed, Qt::QueuedConnection);
}

WindowActivity LinuxKeyWatcher::activityIn(const Application& window)
{
    m_keyboard.lastTyped(); // reads the latest keys and clicks
    return m_activity.in(window.window);
}

KeyWatcher::TimePoint LinuxKeyWatcher::lastMoveAround(const Application& application)
{
    m_keyboard.lastTyped();
    return m_activity.lastMoveAround(application.window);
}

bool LinuxKeyWatcher::isKeyboardTaken(quint32 window)
{
    X11Connection& server = X11Connection::shared();
    // A menu only counts while the keyboard is grabbed, but a dialog of the window is enough by
    // itself. Outside X11 sessions, the answer is false.
    return session() == Session::x11 &&
           ((X11Popups::isMenuOpen(server) && m_keyboard.isGrabbed()) || X11Popups::isDialogOpen(server, window));
}

bool LinuxKeyWatcher::hasKey(const QString& name)
{
    return m_keyboard.code(symbolOf(name)) != 0;
}

bool LinuxKeyWatcher::setHoldKey(const QString& name)
{
    // The chord names follow the requested name even if the keyboard lacks that key. The symbol
    // below then stays as it was.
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
    return defaultChordName(chord, m_holdKeyName);
}

void LinuxKeyWatcher::updateHeldKeys()
{
    // A key may have another symbol in another layout. For example, AltGr is the right Alt key in the English one.
    const QList<quint8> holdKeys = m_keyboard.codes(m_holdKey);
    const auto isHeld = [&](Pair symbols) {
        // Each physical key counts once: if the hold key's code also has the Alt_R symbol,
        // pressing it sets `hold` but not `alt`.
        return std::ranges::any_of(m_keyboard.codes(symbols[0]) + m_keyboard.codes(symbols[1]),
                                   [&](quint8 key) { return m_keyboard.isDown(key) && !holdKeys.contains(key); });
    };
    const HeldKeys keys{
        .hold = m_keyboard.isHeld({m_holdKey}),
        .shift = isHeld(shiftKeys),
        .control = isHeld(controlKeys),
        .alt = isHeld(altKeys),
    };
    // For example, pressing the right Shift while the left one is down changes nothing here.
    if (keys == m_heldKeys)
        return;
    // The queued call carries its own copy of the keys and the time, so a later change can't alter
    // what it reports.
    m_heldKeys = keys;
    // Queued, because receivers may press keys, and `X11Keyboard` may be in the middle of pressing others.
    QMetaObject::invokeMethod(
        this, [this, keys, moment = m_keyboard.lastChange()] { Q_EMIT changed(keys, moment); }, Qt::QueuedConnection);
}

void LinuxKeyWatcher::noteKey(quint8 key)
{
    const auto isOneOf = [&](Pair symbols) {
        return (m_keyboard.codes(symbols[0]) + m_keyboard.codes(symbols[1])).contains(key);
    };
    // With Control held, C is reported as another key, but Shift isn't, because `updateHeldKeys`
    // handles it.
    if (!isOneOf({m_holdKey}) && !isOneOf(shiftKeys) && !isOneOf(controlKeys) && !isOneOf(altKeys))
        reportOtherKey();
}

void LinuxKeyWatcher::reportOtherKey()
{
    // Ordinary typing and clicks, with none of the four held, aren't reported.
    if (m_heldKeys != HeldKeys{})
        QMetaObject::invokeMethod(this, &KeyWatcher::otherPressed, Qt::QueuedConnection);
}
