#include "platform/linux/x11/LinuxKeyWatcher.h"

#include "platform/KeyName.h"
#include "platform/KnownPages.h"
#include "platform/linux/Session.h"
#include "platform/Workspace.h"

#include <algorithm>
#include <array>
#include <xkbcommon/xkbcommon.h>

using namespace Qt::StringLiterals;

namespace {
using Pair = std::array<xcb_keysym_t, 2>;
constexpr Pair shiftKeys{XKB_KEY_Shift_L, XKB_KEY_Shift_R};
constexpr Pair controlKeys{XKB_KEY_Control_L, XKB_KEY_Control_R};
constexpr Pair optionKeys{XKB_KEY_Alt_L, XKB_KEY_Alt_R};

/// These move the caret. With Shift, they only select text before it.
constexpr xcb_keysym_t toStart[] = {XKB_KEY_Left,    XKB_KEY_Up,    XKB_KEY_Home,    XKB_KEY_Page_Up,
                                    XKB_KEY_KP_Left, XKB_KEY_KP_Up, XKB_KEY_KP_Home, XKB_KEY_KP_Page_Up};
/// F3 continues a search, and F6 moves to another part of the window.
constexpr xcb_keysym_t toEnd[] = {XKB_KEY_Right,  XKB_KEY_Down,        XKB_KEY_End,      XKB_KEY_Page_Down,
                                  XKB_KEY_F3,     XKB_KEY_F6,          XKB_KEY_KP_Right, XKB_KEY_KP_Down,
                                  XKB_KEY_KP_End, XKB_KEY_KP_Page_Down};
/// These choose an item if a menu or a list is open.
constexpr xcb_keysym_t choosing[] = {XKB_KEY_Up, XKB_KEY_Down, XKB_KEY_Page_Up, XKB_KEY_Page_Down};
/// With Ctrl, these switch to another tab.
constexpr xcb_keysym_t paging[] = {XKB_KEY_Page_Up, XKB_KEY_Page_Down, XKB_KEY_KP_Page_Up, XKB_KEY_KP_Page_Down};

// With Ctrl:
/// These search, replace, or select everything.
constexpr xcb_keysym_t searching[] = {XKB_KEY_a, XKB_KEY_f, XKB_KEY_g, XKB_KEY_h, XKB_KEY_r};
/// These move to another field if there is one, such as a browser's address bar. So does Alt+D.
constexpr xcb_keysym_t toField[] = {XKB_KEY_e, XKB_KEY_k, XKB_KEY_l};
/// These save or format, and don't move the caret.
constexpr xcb_keysym_t staying[] = {XKB_KEY_b, XKB_KEY_i, XKB_KEY_s, XKB_KEY_u};
/// These edit the text, or move the caret within it.
constexpr xcb_keysym_t editing[] = {
    XKB_KEY_a,     XKB_KEY_c,  XKB_KEY_Insert,    XKB_KEY_v,      XKB_KEY_x,
    XKB_KEY_y,     XKB_KEY_z,  XKB_KEY_BackSpace, XKB_KEY_Delete, XKB_KEY_Left,
    XKB_KEY_Right, XKB_KEY_Up, XKB_KEY_Down,      XKB_KEY_Home,   XKB_KEY_End,
};

xcb_keysym_t symbolOf(const QString& name)
{
    return xkb_keysym_from_name(name.toUtf8().constData(), XKB_KEYSYM_CASE_INSENSITIVE);
}
} // namespace

LinuxKeyWatcher::LinuxKeyWatcher(X11Keyboard& keyboard) : m_keyboard(keyboard)
{
    connect(&keyboard, &X11Keyboard::heldChanged, this, &LinuxKeyWatcher::update);
    connect(&keyboard, &X11Keyboard::keyPressed, this, &LinuxKeyWatcher::noteKey);
    connect(&keyboard, &X11Keyboard::buttonPressed, this, &LinuxKeyWatcher::noteOther);
    connect(&keyboard, &X11Keyboard::pasted, &m_caret, &X11Caret::notePaste);
}

std::chrono::steady_clock::time_point LinuxKeyWatcher::lastTurned(const Application& application)
{
    m_keyboard.lastTyped(); // reads the latest keys
    return m_caret.in(application.window).turn;
}

std::chrono::steady_clock::time_point LinuxKeyWatcher::lastPlacedCaret(const Application& application)
{
    m_keyboard.lastTyped();
    X11Caret::Moves moves = m_caret.in(application.window);
    moves.key = moves.keys.value(pageName(Workspace::shared().windowTitle(application)));
    return moves.placed(application);
}

bool LinuxKeyWatcher::isBehindWord(const Application& application)
{
    m_keyboard.lastTyped();
    return m_caret.in(application.window).typed.needsSpace();
}

bool LinuxKeyWatcher::isMenuOpen()
{
    return session() == Session::x11 && m_caret.isMenuOpen() && m_keyboard.isGrabbed();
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
    // If a key is held for long, it deletes more than one character.
    if (m_erasing && !m_keyboard.isDown(m_erasing)) {
        if (std::chrono::steady_clock::now() - m_erasingSince > std::chrono::milliseconds(200))
            m_caret.typed().forget();
        m_erasing = 0;
    }
    // A key may have another symbol in another layout. For example, AltGr is the right Alt key in the English one.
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
    // Queued, because receivers may press keys, and the keyboard may be doing that right now.
    QMetaObject::invokeMethod(this, [this, keys] { Q_EMIT changed(keys); }, Qt::QueuedConnection);
}

bool LinuxKeyWatcher::isOneOf(quint8 key, std::span<const xcb_keysym_t> symbols)
{
    return std::ranges::any_of(symbols, [&](xcb_keysym_t symbol) { return m_keyboard.codes(symbol).contains(key); });
}

void LinuxKeyWatcher::noteKey(quint8 key)
{
    const auto isKey = [&](xcb_keysym_t symbol) { return m_keyboard.codes(symbol).contains(key); };
    if (m_keyboard.isForText(key)) {
        m_caret.catchUp();
        noteText(key);
    }
    if (isKey(XKB_KEY_Escape)) // after Escape, letters are commands in some programs
        m_caret.noteTurn();
    if (isKey(XKB_KEY_Tab) && (m_keys == HeldKeys{} || m_keys == HeldKeys{.shift = true}))
        m_caret.noteTab();
    if (m_keys == HeldKeys{})
        return m_caret.noteTyping();
    if (isKey(m_holdKey) || isOneOf(key, shiftKeys) || isOneOf(key, controlKeys) || isOneOf(key, optionKeys))
        return;
    noteShortcut(key);
    noteOther();
}

void LinuxKeyWatcher::noteText(quint8 key)
{
    constexpr char32_t deletion = 0x7f;
    TypedText& typed = m_caret.typed();
    const char32_t character = m_keyboard.character(key);
    if (character == U'\b') {
        typed.removeLast();
        m_erasing = key;
        m_erasingSince = std::chrono::steady_clock::now();
    } else if (character == U'\r' || (character >= U' ' && character != deletion)) {
        typed.add(character);
    } else if (character != deletion && !m_keyboard.isHeld({XKB_KEY_Alt_L, XKB_KEY_Super_L, XKB_KEY_Super_R})) {
        const bool isControl = m_keyboard.isHeld({XKB_KEY_Control_L, XKB_KEY_Control_R});
        const bool isMarking = m_keyboard.isHeld({XKB_KEY_Shift_L, XKB_KEY_Shift_R});
        const bool isMove = isOneOf(key, toEnd) || (isOneOf(key, toStart) && !isMarking);
        if (isMove && !(isControl && isOneOf(key, paging)) && !(isOneOf(key, choosing) && m_caret.isChoosing()))
            m_caret.noteMove();
        if (!isControl)
            typed.forget();
    }
}

void LinuxKeyWatcher::noteShortcut(quint8 key)
{
    const auto isOneOf = [&](std::span<const xcb_keysym_t> symbols) {
        return std::ranges::any_of(symbols, [&](xcb_keysym_t symbol) { return m_keyboard.activeCode(symbol) == key; });
    };
    const bool isControl = !m_keys.option && m_keyboard.isHeld({XKB_KEY_Control_L, XKB_KEY_Control_R});
    const bool isPaste = isControl ? isOneOf({{XKB_KEY_v}}) : m_keys.shift && isOneOf({{XKB_KEY_Insert}});
    if (isPaste && session() == Session::x11) // in other sessions, programs take longer to get the text
        QMetaObject::invokeMethod(this, &KeyWatcher::pastePressed, Qt::QueuedConnection);
    if (isControl && !isOneOf(staying))
        m_caret.typed().forget();
    if (isControl && isOneOf(searching))
        m_caret.noteMove();
    if (isControl ? isOneOf(toField) : m_keys.option && isOneOf({{XKB_KEY_d}}))
        m_caret.noteTab();
    const bool isForNextWindow = m_keys.option && isOneOf({{XKB_KEY_Tab}});
    if ((m_keys.option && !isForNextWindow) || (isControl && !isOneOf(staying) && !isOneOf(editing)))
        m_caret.noteTurn();
}

void LinuxKeyWatcher::noteOther()
{
    if (m_keys != HeldKeys{})
        QMetaObject::invokeMethod(this, &KeyWatcher::otherPressed, Qt::QueuedConnection);
}
