#pragma once

#include "platform/KeyWatcher.h"
#include "platform/linux/RepeatedStarts.h"
#include "platform/linux/x11/X11Caret.h"
#include "platform/linux/x11/X11Keyboard.h"

#include <span>

class LinuxKeyWatcher : public KeyWatcher
{
    Q_OBJECT

public:
    explicit LinuxKeyWatcher(X11Keyboard& keyboard);

    bool isAvailable() const override { return m_keyboard.isAvailable(); }
    bool hasKey(const QString& name) override;
    bool setHoldKey(const QString& name) override;
    QString chordName(Chord chord) const override;
    std::chrono::steady_clock::time_point lastTyped() override { return m_keyboard.lastTyped(); }
    std::chrono::steady_clock::time_point lastNavigated(const Application& application) override;
    std::chrono::steady_clock::time_point lastCaretMove(const Application& application) override;
    std::chrono::steady_clock::time_point lastActiveIn(const Application& application) override;
    std::optional<std::chrono::steady_clock::time_point> lastScrolled() override;
    std::chrono::steady_clock::time_point lastKey() override { return m_keyboard.lastKey(); }
    bool isAfterWord(const Application& application) override { return typedIn(application).needsSpace(); }
    bool isMenuOpen(quint32 window) override;

protected:
    void noteMenu() { m_caret.noteMenu(); }
    TypedText typedIn(const Application& application);

private:
    void updateHeldKeys();
    void noteKey(quint8 key);
    void trackOpening(quint8 key);
    void trackText(quint8 key);
    void trackDeletion(quint8 key);
    bool isOneOf(quint8 key, std::span<const xcb_keysym_t> symbols);
    void trackShortcut(quint8 key);
    void reportOtherKey();

    X11Keyboard& m_keyboard;
    QString m_holdKeyName;
    xcb_keysym_t m_holdKey = XCB_NO_SYMBOL;
    HeldKeys m_heldKeys;
    X11Caret m_caret;
    RepeatedStarts m_repeatedStarts{*this};
    bool m_hasOpened = false; ///< the last key may have opened a menu or a dialog, and nothing was chosen there
    std::chrono::steady_clock::time_point m_lastActive; ///< the last other key, or the last click
    quint8 m_deletionKey = 0; ///< the held key that deletes text before the caret, or undoes something
    std::chrono::steady_clock::time_point m_deletionStart;
};
