#include "platform/linux/x11/LinuxKeyWatcher.h"

#include "platform/KeyName.h"
#include "platform/KnownPages.h"
#include "platform/linux/CaretKeys.h"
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
constexpr Pair altKeys{XKB_KEY_Alt_L, XKB_KEY_Alt_R};

/// These choose an item if a menu or a list is open.
constexpr xcb_keysym_t choosingKeys[] = {XKB_KEY_Up, XKB_KEY_Down, XKB_KEY_Page_Up, XKB_KEY_Page_Down};

constexpr xcb_keysym_t functionKeys[] = {XKB_KEY_F1, XKB_KEY_F2, XKB_KEY_F3, XKB_KEY_F4,  XKB_KEY_F5,  XKB_KEY_F6,
                                         XKB_KEY_F7, XKB_KEY_F8, XKB_KEY_F9, XKB_KEY_F10, XKB_KEY_F11, XKB_KEY_F12};

constexpr xcb_keysym_t toLineEnd[] = {XKB_KEY_End, XKB_KEY_KP_End};
constexpr xcb_keysym_t toLineStart[] = {XKB_KEY_Home, XKB_KEY_KP_Home};
constexpr xcb_keysym_t digits[] = {XKB_KEY_1, XKB_KEY_2, XKB_KEY_3, XKB_KEY_4, XKB_KEY_5,
                                   XKB_KEY_6, XKB_KEY_7, XKB_KEY_8, XKB_KEY_9};
constexpr xcb_keysym_t sideways[] = {XKB_KEY_Left, XKB_KEY_Right, XKB_KEY_KP_Left, XKB_KEY_KP_Right};

xcb_keysym_t symbolOf(const QString& name)
{
    return xkb_keysym_from_name(name.toUtf8().constData(), XKB_KEYSYM_CASE_INSENSITIVE);
}
} // namespace

LinuxKeyWatcher::LinuxKeyWatcher(X11Keyboard& keyboard) : m_keyboard(keyboard)
{
    connect(&keyboard, &X11Keyboard::heldChanged, this, &LinuxKeyWatcher::updateHeldKeys);
    connect(&keyboard, &X11Keyboard::keyPressed, this, &LinuxKeyWatcher::noteKey);
    connect(&keyboard, &X11Keyboard::buttonPressed, this, [this] {
        m_lastActive = std::chrono::steady_clock::now();
        reportOtherKey();
    });
    connect(&keyboard, &X11Keyboard::pasted, &m_caret, &X11Caret::notePaste);
}

std::chrono::steady_clock::time_point LinuxKeyWatcher::lastNavigated(const Application& application)
{
    m_keyboard.lastTyped(); // reads the latest keys
    return std::max(m_caret.movesIn(application).pageSwitch, m_repeatedStarts.lastOf(application));
}

std::chrono::steady_clock::time_point LinuxKeyWatcher::lastCaretMove(const Application& application)
{
    m_keyboard.lastTyped();
    X11Caret::Moves moves = m_caret.movesIn(application);
    moves.caretKey = moves.caretKeysByPage.value(pageName(Workspace::shared().windowTitle(application)));
    moves.otherClick = std::max(moves.otherClick, m_repeatedStarts.lastTabIn(application));
    return moves.lastMoveIn(application);
}

std::chrono::steady_clock::time_point LinuxKeyWatcher::lastActiveIn(const Application& application)
{
    const auto touched = m_keyboard.lastTouched(application.window, false); // reads the latest keys
    return session() == Session::x11 ? std::min(touched, m_lastActive) : touched;
}

std::optional<std::chrono::steady_clock::time_point> LinuxKeyWatcher::lastScrolled()
{
    return session() == Session::x11 ? std::optional(m_caret.lastScrolled()) : std::nullopt;
}

TypedText LinuxKeyWatcher::typedIn(const Application& application)
{
    m_keyboard.lastTyped();
    const TypedText typed = m_caret.movesIn(application).textBeforeCaret;
    // In a terminal, a single letter may be a command, such as "i" in Vim.
    return application.kind == ApplicationKind::terminal && typed.isAfterSingleLetter() ? TypedText() : typed;
}

bool LinuxKeyWatcher::isMenuOpen(quint32 window)
{
    return session() == Session::x11 &&
           ((m_caret.isMenuOpen() && m_keyboard.isGrabbed()) || m_caret.isDialogOpen(window));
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
    return defaultChordName(chord, m_holdKeyName);
}

void LinuxKeyWatcher::updateHeldKeys()
{
    // If a key is held for long, it deletes more than one character, or undoes more than one paste.
    if (m_deletionKey && !m_keyboard.isDown(m_deletionKey)) {
        if (std::chrono::steady_clock::now() - m_deletionStart > std::chrono::milliseconds(200))
            m_caret.textBeforeCaret().forget();
        m_deletionKey = 0;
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
        .alt = isHeld(altKeys),
    };
    if (keys == m_heldKeys)
        return;
    m_heldKeys = keys;
    // Queued, because receivers may press keys, and `X11Keyboard` may be in the middle of pressing others.
    QMetaObject::invokeMethod(
        this, [this, keys, moment = m_keyboard.lastChange()] { Q_EMIT changed(keys, moment); }, Qt::QueuedConnection);
}

bool LinuxKeyWatcher::isOneOf(quint8 key, std::span<const xcb_keysym_t> symbols)
{
    return std::ranges::any_of(symbols, [&](xcb_keysym_t symbol) { return m_keyboard.codes(symbol).contains(key); });
}

void LinuxKeyWatcher::noteKey(quint8 key)
{
    const auto isKey = [&](xcb_keysym_t symbol) { return m_keyboard.codes(symbol).contains(key); };
    // For example, Ctrl + Alt + Right opens another workspace, but no other conversation.
    if (m_heldKeys.alt && m_keyboard.affectsText(key) && m_keyboard.isDesktopShortcut(key))
        return reportOtherKey();
    if (m_keyboard.affectsText(key)) {
        m_caret.prepareFor(m_keyboard.lastChange());
        trackText(key);
        trackOpening(key);
    }
    // After Escape, letters are commands in some programs.
    if (isKey(XKB_KEY_Escape) || isOneOf(key, functionKeys))
        m_caret.noteNavigation();
    if (isKey(XKB_KEY_Tab) && (m_heldKeys == HeldKeys{} || m_heldKeys == HeldKeys{.shift = true}))
        m_caret.noteFieldSwitch();
    if (m_heldKeys == HeldKeys{})
        return m_caret.noteTyping();
    if (isKey(m_holdKey) || isOneOf(key, shiftKeys) || isOneOf(key, controlKeys) || isOneOf(key, altKeys))
        return;
    trackShortcut(key);
    reportOtherKey();
}

void LinuxKeyWatcher::trackOpening(quint8 key)
{
    const bool opensDialog = m_keyboard.isHeld({XKB_KEY_Control_L, XKB_KEY_Control_R}) &&
                             (isOneOf(key, {{XKB_KEY_o}}) || (m_heldKeys.shift && isOneOf(key, {{XKB_KEY_a}})));
    const bool choosesNothing =
        m_hasOpened && (isOneOf(key, {{XKB_KEY_Escape}}) || (isOneOf(key, choosingKeys) && m_caret.isListOpen()));
    m_hasOpened = opensDialog || m_keyboard.isHeld({XKB_KEY_Alt_L}) || choosesNothing;
    if (!m_hasOpened)
        m_lastActive = std::chrono::steady_clock::now();
}

void LinuxKeyWatcher::trackText(quint8 key)
{
    constexpr char32_t deletion = 0x7f;
    TypedText& typed = m_caret.textBeforeCaret();
    const char32_t character = m_keyboard.character(key);
    if (character == U'\b') {
        typed.removeLast();
        trackDeletion(key);
    } else if (character == U'\r' || (character >= U' ' && character != deletion)) {
        // A command such as "/query ben" opens another conversation. On many web pages, the key moves to a search
        // field.
        if (character == U'/' && !typed.isWithinLine()) {
            m_caret.noteNavigation();
            m_caret.noteFieldSwitch();
        }
        typed.add(character);
    } else if (character != deletion && !m_keyboard.isHeld({XKB_KEY_Alt_L, XKB_KEY_Super_L, XKB_KEY_Super_R})) {
        const bool isControl = m_keyboard.isHeld({XKB_KEY_Control_L, XKB_KEY_Control_R});
        const bool isSelecting = m_keyboard.isHeld({XKB_KEY_Shift_L, XKB_KEY_Shift_R});
        const CaretKeys& keys = CaretKeys::shared();
        const bool isMove = isOneOf(key, keys.toEnd) || (isOneOf(key, keys.toStart) && !isSelecting);
        if (isMove && !(isControl && isOneOf(key, keys.paging)) &&
            !(isOneOf(key, choosingKeys) && m_caret.isListOpen()))
            m_caret.noteMove();
        if (isOneOf(key, sideways) || (!isControl && isOneOf(key, toLineStart)))
            typed.leaveLineEnd();
        else if (!isControl && !isSelecting && isOneOf(key, toLineEnd))
            typed.returnToLineEnd();
        else if (!isControl)
            typed.forget();
    }
}

void LinuxKeyWatcher::trackDeletion(quint8 key)
{
    m_deletionKey = key;
    m_deletionStart = std::chrono::steady_clock::now();
}

void LinuxKeyWatcher::trackShortcut(quint8 key)
{
    const auto isOneOf = [&](std::span<const xcb_keysym_t> symbols) {
        return std::ranges::any_of(symbols, [&](xcb_keysym_t symbol) { return m_keyboard.activeCode(symbol) == key; });
    };
    const bool isControl = !m_heldKeys.alt && m_keyboard.isHeld({XKB_KEY_Control_L, XKB_KEY_Control_R});
    const bool isPaste = isControl ? isOneOf({{XKB_KEY_v}}) : m_heldKeys.shift && isOneOf({{XKB_KEY_Insert}});
    if (isPaste && session() == Session::x11) // in other sessions, programs take longer to get the text
        QMetaObject::invokeMethod(this, &KeyWatcher::pastePressed, Qt::QueuedConnection);
    const bool isUndo = isControl && !m_heldKeys.shift && isOneOf({{XKB_KEY_z}});
    const CaretKeys& keys = CaretKeys::shared();
    if (isUndo && !X11Keyboard::isInTerminal()) {
        m_caret.textBeforeCaret().undo();
        trackDeletion(key);
    } else if (isPaste && !X11Keyboard::isInTerminal()) {
        m_caret.noteUserPaste();
    } else if (isControl && isOneOf({{XKB_KEY_BackSpace, XKB_KEY_Delete}})) {
        m_caret.textBeforeCaret().removeWord();
    } else if (isControl && !isOneOf(keys.staying) && !isOneOf(sideways)) {
        m_caret.textBeforeCaret().forget();
    }
    // Attaches a file in Thunderbird, and searches for a tab in Chromium.
    const bool opensSomething = m_heldKeys.shift && isOneOf({{XKB_KEY_a}});
    if (isControl && isOneOf(keys.searching) && !opensSomething)
        m_caret.noteMove();
    if (isControl ? isOneOf(keys.toField) : m_heldKeys.alt && isOneOf(keys.toFieldWithAlt))
        m_caret.noteFieldSwitch();
    if (m_heldKeys.alt && m_keyboard.isLetter(key))
        m_caret.noteUnderlinedLetter();
    const bool switchesWindow = m_heldKeys.alt && isOneOf({{XKB_KEY_Tab}});
    if ((m_heldKeys.alt && !switchesWindow) ||
        (isControl && !isOneOf(keys.staying) && (opensSomething || !isOneOf(keys.editing))))
        m_caret.noteNavigation();
    const bool isTabArrow = isOneOf(sideways) && (m_heldKeys.alt || X11Keyboard::isInTerminal()); // Konsole uses Shift
    if (isControl ? isOneOf(keys.paging) || isOneOf({{XKB_KEY_Tab}})
                  : isTabArrow || (m_heldKeys.alt && isOneOf(digits)))
        m_caret.noteTabSwitch();
}

void LinuxKeyWatcher::reportOtherKey()
{
    if (m_heldKeys != HeldKeys{})
        QMetaObject::invokeMethod(this, &KeyWatcher::otherPressed, Qt::QueuedConnection);
}
