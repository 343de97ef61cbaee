#pragma once

#include "platform/Application.h"
#include "platform/Service.h"

#include <algorithm>
#include <chrono>
#include <optional>
#include <QObject>

/// Which keys of Quorin's shortcuts are being held down. The hold key counts only as itself, even if it's also a Ctrl
/// or Shift key.
struct HeldKeys
{
    bool hold = false;
    bool shift = false;
    bool control = false;
    bool alt = false;

    bool operator==(const HeldKeys&) const = default;
};

/// Watches the keyboard in all applications.
class KeyWatcher : public QObject, public Service<KeyWatcher>
{
    Q_OBJECT

public:
    using TimePoint = std::chrono::steady_clock::time_point;

    static std::unique_ptr<KeyWatcher> forThisDesktop();

    KeyWatcher()
    {
        connect(this, &KeyWatcher::changed, this, [this](HeldKeys keys, TimePoint moment) {
            m_holdStart = keys.hold ? std::min(m_holdStart, moment) : TimePoint::max();
        });
    }

    /// Whether this desktop lets programs see the keyboard and press keys in other programs.
    virtual bool isAvailable() const = 0;
    /// Whether the keyboard has the key with this X11 name, such as "Control_R".
    virtual bool hasKey(const QString& name) = 0;
    /// Returns false if the keyboard has no key with that name.
    virtual bool setHoldKey(const QString& name) = 0;
    /// False if the desktop has a separate shortcut for each action, which users change in the desktop's settings.
    virtual bool hasHoldKey() const { return true; }

    enum class Chord { dictate, typeCommand, rewrite, showHistory };
    /// While it's down, the user is dictating, or pressing another chord.
    bool isHoldKeyDown() const { return m_holdStart != TimePoint::max(); }
    /// What people press for this shortcut: "right Ctrl + Shift". Empty if there's no shortcut.
    virtual QString chordName(Chord chord) const = 0;

    /// When the user last pressed a key in any application. Modifier keys and the hold key don't count.
    virtual std::chrono::steady_clock::time_point lastTyped() = 0;
    /// When the user last did something that may have opened another page or file in this application: pressed Escape,
    /// a shortcut, or a button next to the text, or opened a link elsewhere. Shortcuts that change, copy, or save text
    /// don't count.
    virtual std::chrono::steady_clock::time_point lastNavigated(const Application& application) = 0;
    /// When the user may last have moved the cursor in this application: with a click, an arrow key or the like, a
    /// shortcut for searching, or with a key that leads to another field. Scrolling and using a toolbar don't count,
    /// and switching back to the window only does on web pages with messages, with a click into the text.
    virtual std::chrono::steady_clock::time_point lastCaretMove(const Application& application) = 0;
    /// When the user last pressed a key or a button in this application that may have moved the cursor. Returns the
    /// latest possible time if the desktop doesn't say which application received the key or the click.
    virtual std::chrono::steady_clock::time_point lastActiveIn(const Application&)
    {
        return std::chrono::steady_clock::time_point::max();
    }
    /// When the user last turned the mouse wheel in any application. Over tabs, that opens another one. Nothing if
    /// the desktop doesn't say.
    virtual std::optional<std::chrono::steady_clock::time_point> lastScrolled() { return std::nullopt; }
    /// Like `lastTyped`, but also counts keys that copy or save, because they do something else in a terminal.
    virtual std::chrono::steady_clock::time_point lastKey() { return lastTyped(); }
    /// Whether the cursor is directly after something that the user has typed in this application, so that the next
    /// word needs a space. False if the desktop doesn't report what users type.
    virtual bool isAfterWord(const Application&) { return false; }
    /// Whether the cursor is directly before a word, so that a text inserted there needs a space after it. False if
    /// that isn't known.
    virtual bool isBeforeWord(const Application&) { return false; }
    /// Whether a menu is open, in any application. Until it closes, it receives every key. So does the desktop's
    /// launcher, which only counts if it isn't this window, and on X11 a dialog that this window waits for.
    virtual bool isMenuOpen(quint32) { return false; }

Q_SIGNALS:
    /// `moment` is when the user did it. If the computer is busy, this signal comes later.
    void changed(HeldKeys keys, TimePoint moment = std::chrono::steady_clock::now());
    /// While a key of a shortcut was held, the user pressed another key or a mouse button, or turned the wheel. This
    /// signal and `changed` arrive in the order in which the user did things.
    void otherPressed();
    /// The user has pressed a shortcut that pastes.
    void pastePressed();
    void chordNamesChanged();

protected:
    /// When the hold key was pressed. The latest possible time if it's up.
    TimePoint holdStart() const { return m_holdStart; }

private:
    TimePoint m_holdStart = TimePoint::max();
};
