#pragma once

#include "platform/linux/activity/PossibleSelections.h"
#include "platform/linux/activity/X11PrimarySelection.h"

#include <chrono>
#include <deque>
#include <map>
#include <QAbstractNativeEventFilter>
#include <set>
#include <xcb/xcb_keysyms.h>
#include <xkbcommon/xkbcommon-keysyms.h>
#include <xkbcommon/xkbcommon.h>

/// The keys that the user is holding, and keys that Quorin presses for them.
class X11Keyboard : public QObject, QAbstractNativeEventFilter
{
    Q_OBJECT

public:
    static X11Keyboard& shared();

    X11Keyboard();

    /// False if the X server doesn't let programs see the keyboard or send keys, and in most Wayland sessions. In
    /// Plasma's Wayland session, the keys of chords are visible, but keys that Quorin presses only reach X11 programs.
    bool isAvailable() const { return m_isAvailable; }

    /// Which windows show selected text, after all that the user has typed and clicked until now.
    X11PrimarySelection& selections()
    {
        synchronize();
        return m_primarySelection;
    }
    /// Whether something may be selected there that the program hasn't reported. `moved` is when the user last clicked
    /// or moved the caret there.
    bool mayHideSelection(xcb_window_t window, std::chrono::steady_clock::time_point moved);
    /// Whether something is probably selected there if the program refuses to copy it: the last key selects text, or
    /// the user may have selected something, but the program has never reported a selection.
    bool mayHideRefusedSelection(xcb_window_t window);
    /// Whether the X11 primary selection is from this window. Also true if it's from the same program, and was made
    /// before Quorin started.
    bool mayOwnPrimarySelection(xcb_window_t window);
    /// Quorin has pasted this text into this window. If the text is empty, the paste has failed.
    void notePaste(xcb_window_t window, const QString& text)
    {
        if (m_isAvailable)
            m_primarySelection.noteChange(window, !text.isEmpty());
        Q_EMIT pasted(window, text);
    }

    /// The keys with this symbol in any layout. Some symbols also belong to keys that no keyboard has, and their codes
    /// are lower than the real key's.
    QList<quint8> codes(xcb_keysym_t symbol);
    /// One of the keys with this symbol, or 0 if there's none.
    quint8 code(xcb_keysym_t symbol) { return codes(symbol).value(0); }
    /// The key with this symbol in the active layout, if there is one. Programs interpret a key by that layout.
    quint8 activeCode(xcb_keysym_t symbol);

    bool isDown(quint8 key) const { return m_heldKeys.contains(key); }
    /// When a key or a button was last pressed or released. If the computer is busy, that's earlier than `heldChanged`.
    std::chrono::steady_clock::time_point lastChange() const { return m_lastChange; }
    /// Whether a key with one of these symbols is held.
    bool isHeld(std::initializer_list<xcb_keysym_t> symbols);

    /// Corrects which keys are held. If an X11 window loses the focus in a Wayland session, the X server releases them
    /// without reporting it.
    void forgetReleased();
    /// From now on, keys that were pressed before this moment don't count as held. Shift still does: KWin won't report
    /// when it's pressed again, and the next dictation needs it.
    void forgetPressedBefore(std::chrono::steady_clock::time_point moment);

    /// When the user last pressed a key that may change text or move its caret. Swallowed keys don't count.
    std::chrono::steady_clock::time_point lastTyped();
    /// Like `lastTyped`, but keys that only copy or save count, too.
    std::chrono::steady_clock::time_point lastKey();
    /// Whether a key may affect text. Modifiers, volume keys, and the like don't.
    bool affectsText(quint8 key);
    /// Whether the desktop has this key as a shortcut, together with the modifiers that are held. No window receives
    /// it.
    bool isDesktopShortcut(quint8 key);
    /// Whether a key that `affectsText` only copies or saves it, or is a shortcut for menus and windows.
    bool keepsSelection(quint8 key);
    /// The character that this key types with the current layout and modifiers. 0 for shortcuts and other keys that
    /// don't type anything.
    char32_t character(quint8 key);

    /// Whether a program has grabbed the keyboard. The active window doesn't matter then.
    bool isGrabbed();

    /// Keeps a key from other applications, so that it has no effect there. Modifiers alone have none anyway.
    void swallow(xcb_keysym_t symbol);

    /// The desktop is about to press (true) and release these keys for Quorin. Otherwise, they would count as the
    /// user's.
    void expectOwnKeys(std::deque<std::pair<quint8, bool>> keys) { m_pendingOwnKeys = std::move(keys); }

    /// Types these keys, regardless of what the user holds. If there are several, the first is the only modifier, and
    /// is held in the meantime.
    void pressAndRelease(const QList<xcb_keysym_t>& keys);

Q_SIGNALS:
    void heldChanged();
    /// The user has pressed this key. Emitted after `heldChanged`.
    void keyPressed(quint8 key);
    /// A mouse button was pressed or the wheel was turned. This class reports that, too, so that buttons and keys
    /// arrive in the right order.
    void buttonPressed(xcb_button_t button);
    /// See `notePaste`.
    void pasted(xcb_window_t window, const QString& text);

private:
    bool nativeEventFilter(const QByteArray&, void* message, qintptr*) override;
    void receive(const xcb_generic_event_t* event);
    void noteKey(quint8 key, bool isPressed, quint16 device);
    bool isCopyOrSave(quint8 key);
    /// Whether a key that `affectsText` may end the selection in the active window.
    bool mayEndSelection(quint8 key);
    /// Whether the key types or deletes text. Tab doesn't count.
    bool writes(quint8 key);
    void press(quint8 key, bool isPressed);
    /// Locks only these modifiers, and releases those that Sticky Keys holds for the next key. Returns those that were
    /// locked before.
    quint8 lockModifiers(quint8 modifiers);
    /// Waits until the server has handled everything that was sent so far.
    void synchronize();
    bool isModifier(quint8 key);
    bool isDesktopKey(quint8 key);
    /// Null if the server doesn't provide them.
    xkb_keymap* layouts();

    X11Connection m_server; ///< not the shared connection, whose requests would delay the keys
    /// Presses Quorin's keys. It also uses XKB, and the server doesn't report new layouts on such a connection.
    X11Connection m_output;
    bool m_usesXkb = false; ///< false if the server doesn't have this extension
    X11PrimarySelection m_primarySelection{m_server};
    std::optional<PossibleSelections> m_possibleSelections; ///< in an X11 session. On Plasma, `PlasmaActivity` has them
    xcb_key_symbols_t* m_symbols = nullptr;
    std::unique_ptr<xkb_keymap, decltype(&xkb_keymap_unref)> m_layouts{nullptr, xkb_keymap_unref}; ///< read when needed
    quint8 m_inputExtension = 0;
    quint16 m_syntheticDevice = 0;
    bool m_isAvailable = false;
    QList<quint8> m_swallowedKeys;
    std::map<quint8, std::chrono::steady_clock::time_point> m_heldKeys; ///< when each was pressed
    std::chrono::steady_clock::time_point m_lastChange;
    std::chrono::steady_clock::time_point m_lastTyped;
    std::chrono::steady_clock::time_point m_lastKey;
    /// Keys that are also held on the device for Quorin's keys, because Quorin or a remote desktop has pressed them
    /// again.
    std::set<quint8> m_heldOnOwnDevice;
    std::deque<std::pair<quint8, bool>> m_pendingOwnKeys; ///< Quorin's own keys that haven't been reported yet
};
