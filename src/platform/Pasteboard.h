#pragma once

#include "base/OneAtATime.h"
#include "platform/Application.h"
#include "platform/CopiedText.h"
#include "platform/Selection.h"
#include "platform/Service.h"

#include <chrono>
#include <QHash>
#include <QObject>

/// The clipboard. Its content has to be requested from the program that copied it, which can take a long time, but
/// nothing here blocks if that program hangs.
class Pasteboard : public QObject, public Service<Pasteboard>
{
    Q_OBJECT

public:
    /// The data by MIME type.
    using Contents = QHash<QString, QByteArray>;
    static Contents ofText(const QString& text) { return {{QStringLiteral("text/plain"), text.toUtf8()}}; }

    static std::unique_ptr<Pasteboard> forThisDesktop();

    /// Increases with every change, even if the text is the same.
    virtual int changeCount() const = 0;
    /// Whether `setContents` made the latest change.
    virtual bool isOwnChange() const = 0;

    /// Waits until no other part of Quorin is using the clipboard, and reserves it for as long as the returned object
    /// exists. During that time, anything copied is for Quorin, not for the user.
    Task<OneAtATime::Turn> borrow()
    {
        const OneAtATime::Turn turn = co_await m_turns.turn();
        m_reservation = turn;
        co_return turn;
    }
    bool isBorrowed() const { return !m_reservation.expired(); }

    /// Waits for a slow program or a huge text. Empty if there's no text.
    virtual Task<CopiedText> copiedText() = 0;
    /// The content in all formats that can be restored later. Nothing if the program that copied it doesn't answer.
    virtual Task<std::optional<Contents>> contents() = 0;

    /// Sets something that will be pasted right away, into this application if one is given. Returns false if another
    /// program doesn't let go of the clipboard.
    virtual Task<bool> setContents(Contents contents, Application target = {}) = 0;
    Task<bool> setText(const QString& text) { return setContents(ofText(text)); }
    /// Sets what the user has copied in one of Quorin's windows, or restores what they had copied before Quorin needed
    /// the clipboard. This counts as the user's copy, not as Quorin's own change.
    virtual Task<bool> copyForUser(Contents contents) = 0;

    /// Makes the active application copy its selection. If nothing is selected, nothing changes. It works even while
    /// the user is holding keys down, and doesn't interrupt programs in a terminal. Returns when the application, which
    /// may be busy, has handled the shortcut. The clipboard may change slightly later.
    virtual Task<> copyFrom(Application frontmost) = 0;
    /// What `copyFrom` has copied. Empty if the selection isn't text, or if the application copies something even
    /// though nothing is selected.
    virtual Task<Selection> copiedSelection(Application frontmost) = 0;
    /// Whether something may be selected in this application, although it hasn't copied anything. Some applications
    /// don't know the shortcut.
    virtual bool mayHaveUncopiedSelection(const Application&) { return false; }
    /// When the user last pressed a key or a mouse button in this application, which may have changed its selection. If
    /// something `isSelected`, a new selection in another application counts, too, because it makes some applications
    /// drop theirs.
    virtual std::chrono::steady_clock::time_point lastTouched(const Application& application, bool isSelected) = 0;
    /// The cursor's line in the active code editor, at least up to the cursor if that's in the indentation. Empty if
    /// this editor can't be asked, for example because it contains a terminal. If a part of the line is `selected`,
    /// that has to be selected again. Returns nothing if it may not be.
    virtual Task<std::optional<QString>> currentLine(Application, [[maybe_unused]] QString selected)
    {
        co_return QString();
    }
    /// False if the user hasn't allowed Quorin to press keys, and has to paste the text themselves.
    virtual bool canPaste() const { return true; }
    /// Makes the application paste what was set last. Returns false if it doesn't. `sent` is called as soon as the keys
    /// are on their way, because whatever the user types after that isn't meant for the pasted text.
    virtual Task<bool> pasteInto(Application frontmost, std::function<void()> sent = {}) = 0;
    /// Whether the text may have been lost: some applications read the clipboard even if there's no place to put the
    /// text.
    virtual bool isPasteUncertain() const { return false; }
    /// When the application last read the text. Some read it more than once.
    virtual std::chrono::steady_clock::time_point lastRead() const = 0;

Q_SIGNALS:
    void changed();
    /// `copyFrom` has pressed the keys. On Wayland, Quorin can't do that before the user has released their own.
    void copyRequested();
    /// The active application has read this text, the last one that was set here, and not just because the clipboard
    /// had changed.
    void readByActiveWindow(const QString& text);

private:
    OneAtATime m_turns;
    std::weak_ptr<void> m_reservation; ///< expired if the clipboard isn't borrowed
};
