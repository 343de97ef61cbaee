#pragma once

#include "platform/linux/x11/X11Mark.h"

#include <chrono>
#include <deque>
#include <QAbstractNativeEventFilter>
#include <set>
#include <xcb/xcb_keysyms.h>
#include <xkbcommon/xkbcommon-keysyms.h>
#include <xkbcommon/xkbcommon.h>

/// The keyboard as the user's fingers hold it, and keys that Quorin presses in their place.
class X11Keyboard : public QObject, QAbstractNativeEventFilter
{
    Q_OBJECT

public:
    static X11Keyboard& shared();

    X11Keyboard();

    /// False when the X server doesn't let programs see the keyboard or send keys, and in most Wayland sessions.
    /// Plasma's shows the keys of chords, but those that are struck here reach only X11 programs.
    bool isAvailable() const { return m_isAvailable; }

    /// Whether the program with this window has marked something that the user's typing and clicks have left there.
    bool showsMark(xcb_window_t window);
    /// Whether nothing can be selected there, since the user or Quorin has written there last.
    bool isCaretAloneIn(xcb_window_t window);
    /// When the user last pressed a key or a button there that may change what is selected; if something `isMarked`,
    /// also when another program has marked something.
    std::chrono::steady_clock::time_point lastTouched(xcb_window_t window, bool isMarked);
    /// Quorin has pasted this there. Without a text, it has only tried to.
    void notePaste(xcb_window_t window, const QString& text)
    {
        if (m_mark)
            m_mark->noteChange(window, !text.isEmpty());
        Q_EMIT pasted(window, text);
    }

    /// The keys with this symbol in any layout. Some have keys that no keyboard has, with lower codes than the real
    /// one.
    QList<quint8> codes(xcb_keysym_t symbol);
    /// One of them; 0 when there is none.
    quint8 code(xcb_keysym_t symbol) { return codes(symbol).value(0); }
    /// The key with this symbol in the layout that is active, if that has it. Programs take a key for what it means
    /// there.
    quint8 activeCode(xcb_keysym_t symbol);

    bool isDown(quint8 key) const { return m_held.contains(key); }
    /// Whether a key with one of these symbols is.
    bool isHeld(std::initializer_list<xcb_keysym_t> symbols);

    /// When the user last pressed a key that may change a text or move its caret, and isn't swallowed.
    std::chrono::steady_clock::time_point lastTyped();
    /// The same, also if it only copied or saved.
    std::chrono::steady_clock::time_point lastKey();
    /// Whether a key may do something to a text: modifiers, volume keys, and the like don't.
    bool isForText(quint8 key);
    /// What this key writes, with the layout and the modifiers of this moment; 0 if it's a shortcut or writes nothing.
    char32_t character(quint8 key);

    /// Whether a program has taken the keyboard, whichever window is in front.
    bool isGrabbed();

    /// Takes a key away from the other applications, so that it does nothing there. Modifiers do nothing anyway.
    void swallow(xcb_keysym_t symbol);

    /// These will be pressed (true) and let go for Quorin by the desktop, which shows them here as the user's.
    void expect(std::deque<std::pair<quint8, bool>> keys) { m_own = std::move(keys); }

    /// Strikes the key with the modifier alone, whatever the user holds.
    void strike(xcb_keysym_t modifier, xcb_keysym_t key) { strike(modifier, key, true); }
    /// Strikes the key without any.
    void strike(xcb_keysym_t key) { strike(XKB_KEY_Shift_L, key, false); }

Q_SIGNALS:
    void heldChanged();
    /// By the user, after `heldChanged`.
    void keyPressed(quint8 key);
    /// A button or the wheel of the mouse: seen here too, so that it comes in order with the keys.
    void buttonPressed();
    /// By Quorin.
    void pasted(xcb_window_t window, const QString& text);

private:
    bool nativeEventFilter(const QByteArray&, void* message, qintptr*) override;
    void receive(const xcb_generic_event_t* event);
    void noteKey(quint8 key, bool isPressed, quint16 device);
    void strike(xcb_keysym_t modifier, xcb_keysym_t key, bool isModified);
    bool leavesSelection(quint8 key);
    bool copiesOrSaves(quint8 key);
    bool writes(quint8 key);
    void press(quint8 key, bool isPressed);
    /// Ends when the server has dealt with everything so far.
    void synchronize();
    bool isModifier(quint8 key);
    bool isForTheDesktop(quint8 key);
    /// Null when the server doesn't tell.
    xkb_keymap* layouts();

    X11Connection m_server; ///< not the shared one, whose questions would delay the keys
    std::unique_ptr<X11Mark> m_mark;
    xcb_key_symbols_t* m_symbols = nullptr;
    std::unique_ptr<xkb_keymap, decltype(&xkb_keymap_unref)> m_layouts{nullptr, xkb_keymap_unref}; ///< read when needed
    quint8 m_input = 0;
    quint16 m_syntheticDevice = 0;
    bool m_isAvailable = false;
    QList<quint8> m_swallowed;
    std::set<quint8> m_held;
    std::chrono::steady_clock::time_point m_lastTyped;
    std::chrono::steady_clock::time_point m_lastKey;
    /// Held on the device of Quorin's own keys, too: pressed again here, or held by way of a remote desktop.
    std::set<quint8> m_heldHere;
    std::deque<std::pair<quint8, bool>> m_own; ///< pressed here, not seen yet
};
