#pragma once

#include "platform/Application.h"
#include "platform/Service.h"

#include <chrono>
#include <QObject>

/// The keys of Quorin's chords that the user's fingers hold. The hold key counts only as itself.
struct HeldKeys
{
    bool hold = false;
    bool shift = false;
    bool control = false;
    bool option = false;

    bool operator==(const HeldKeys&) const = default;
};

/// Sees the keyboard whichever application is in front.
class KeyWatcher : public QObject, public Service<KeyWatcher>
{
    Q_OBJECT

public:
    static std::unique_ptr<KeyWatcher> forThisDesktop();

    /// Whether this desktop lets programs see the keyboard, and send keys to others.
    virtual bool isAvailable() const = 0;
    /// By its name in X11, such as "Control_R".
    virtual bool hasKey(const QString& name) = 0;
    /// False when the keyboard has no key of that name.
    virtual bool setHoldKey(const QString& name) = 0;
    /// False where the desktop itself has a shortcut for each chord, and its user chooses them there.
    virtual bool hasHoldKey() const { return true; }

    enum class Chord { dictate, typeCommand, rewrite, showHistory };
    /// What the user presses for it, in their words: "right Ctrl + Shift". Empty when there is nothing.
    virtual QString chordName(Chord chord) const = 0;

    /// When the user last pressed a key, modifiers and the hold key apart, for whichever application.
    virtual std::chrono::steady_clock::time_point lastTyped() = 0;
    /// When they last did what may lead to another page or file in this application's window: pressed Escape, a
    /// shortcut, or a button beside the text. Shortcuts that change, copy or save a text don't count.
    virtual std::chrono::steady_clock::time_point lastTurned(const Application& application) = 0;
    /// When they may last have put the caret elsewhere there: by a click, by an arrow key or the like, by a shortcut
    /// for searching, or by Tab where that doesn't write anything. Scrolling, using a tool, and bringing the window
    /// back to the front don't count.
    virtual std::chrono::steady_clock::time_point lastPlacedCaret(const Application& application) = 0;
    /// When they last pressed a key or a button there that may have moved its caret. The latest moment there is where
    /// the desktop doesn't tell for whom it was.
    virtual std::chrono::steady_clock::time_point lastWorkedIn(const Application&)
    {
        return std::chrono::steady_clock::time_point::max();
    }
    /// Like `lastTyped`, but keys that copy or save count, too: in a terminal they do something else.
    virtual std::chrono::steady_clock::time_point lastKey() { return lastTyped(); }
    /// Whether the caret is right behind something that they typed there, and the next word needs a space. False where
    /// the desktop doesn't tell what they type.
    virtual bool isBehindWord(const Application&) { return false; }

Q_SIGNALS:
    void changed(HeldKeys keys);
    /// Any other key, a mouse button or the wheel, while one of those keys is held. In order with `changed`.
    void otherPressed();
    /// A shortcut that pastes.
    void pastePressed();
    void chordNamesChanged();
};
