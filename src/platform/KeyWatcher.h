#pragma once

#include "platform/Application.h"
#include "platform/Service.h"
#include "platform/TextEnd.h"

#include <algorithm>
#include <chrono>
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

    /// When the user last pressed a key in any application. Modifier keys, the hold key, and shortcuts that copy or
    /// save don't count.
    virtual TimePoint lastTyped() = 0;
    /// When the user last clicked in this window, or pressed a key there that does more than write text, such as an
    /// arrow key. The cursor may be somewhere else since then. Scrolling doesn't count, nor do shortcuts that copy,
    /// paste, save, format, or undo, nor those of the desktop.
    virtual TimePoint lastMoveIn(const Application& window) = 0;
    /// Like `lastMoveIn`, but for all windows of this application. Also includes clicks on a notification. In a
    /// messaging app, they may have opened another conversation.
    virtual TimePoint lastMoveAround(const Application& application) = 0;
    /// When the user last wrote something in this window, or left the end of the text there. Until then, a text that
    /// Quorin has pasted is still right before the cursor. End doesn't count, nor does a click that returns from
    /// another window, because people click where they want to go on. In a terminal, no click counts, but all shortcuts
    /// do: Ctrl+C and Ctrl+U clear the line. Keys that the desktop doesn't report don't count.
    virtual TimePoint lastInputIn(const Application& window) = 0;
    /// The end of the text that's probably right before the cursor in this window. Empty if nobody knows, and in a
    /// terminal, where a letter may be a command, such as "i" in Vim.
    virtual TextEnd textBefore(const Application&) { return {}; }
    /// Whether this window might not get Quorin's keys. Until an open menu closes, it receives every key. So does the
    /// desktop's launcher, and on X11 a dialog that this window waits for. On Plasma, the user may also be switching
    /// windows, or have begun to type in another one.
    virtual bool isKeyboardTaken(quint32) { return false; }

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
