#pragma once

#include "base/OneAtATime.h"
#include "platform/Application.h"
#include "platform/CopiedText.h"
#include "platform/Service.h"

#include <chrono>
#include <QHash>
#include <QObject>

/// What the user copied last. Whoever copied it is asked for it, and can take long: nothing here waits for a program
/// that hangs.
class Pasteboard : public QObject, public Service<Pasteboard>
{
    Q_OBJECT

public:
    /// By MIME type.
    using Contents = QHash<QString, QByteArray>;
    static Contents ofText(const QString& text) { return {{QStringLiteral("text/plain"), text.toUtf8()}}; }

    static std::unique_ptr<Pasteboard> forThisDesktop();

    /// Rises with every change, one to the same text included.
    virtual int changeCount() const = 0;
    /// Whether the newest change was made by `setContents`.
    virtual bool isOwnChange() const = 0;

    /// Waits until nobody else has it. While the result lives, other texts of Quorin's wait, and what is copied is
    /// copied for Quorin and not by the user.
    Task<OneAtATime::Turn> borrow()
    {
        const OneAtATime::Turn turn = co_await m_turns.turn();
        m_borrowed = turn;
        co_return turn;
    }
    bool isBorrowed() const { return !m_borrowed.expired(); }

    /// Patient with a slow program or a huge text. Empty when there is no text.
    virtual Task<CopiedText> copiedText() = 0;
    /// In every format that can be given back later. Nothing when whoever copied it doesn't answer.
    virtual Task<std::optional<Contents>> contents() = 0;

    /// For what is to be pasted at once, into this application if one is given. False when another program keeps the
    /// pasteboard to itself.
    virtual Task<bool> setContents(Contents contents, Application target = {}) = 0;
    Task<bool> setText(const QString& text) { return setContents(ofText(text)); }
    /// For what the user copies in one of Quorin's windows, or had copied before Quorin needed the pasteboard: a copy
    /// like any other, not an own change.
    virtual Task<bool> copyForUser(Contents contents) = 0;

    /// Has the application in front copy what is selected there. Nothing changes when nothing is. Keys that the user
    /// holds don't get in the way, and no program that runs in a terminal is interrupted. Ends when the
    /// application, which may be busy, has got to it: the change can still take a moment.
    virtual Task<> copyFrom(Application frontmost) = 0;
    /// What it has copied then. Empty when there is no text, or when it copies something though nothing is selected.
    virtual Task<QString> selectedText(Application frontmost) = 0;
    enum class SelectionKind {
        text,
        formatted, ///< with a picture, a link or a table
        cells,
        numbers, ///< several cells, one of which holds only a number, or a formula that makes one
    };
    /// Of what was last copied there.
    virtual SelectionKind selectionKind(const Application& application) const = 0;
    /// When that may last have changed: the user has pressed a key or a mouse button there. Some applications drop
    /// their selection when another one gets any, which counts if something `isSelected`.
    virtual std::chrono::steady_clock::time_point lastTouched(const Application& application, bool isSelected) = 0;
    /// Has the selection that was copied last end, with the caret behind it. False where that can't be, as among cells.
    virtual Task<bool> leaveSelection(Application frontmost) = 0;
    /// False where the user hasn't allowed Quorin to press keys, and pastes by themselves.
    virtual bool canPaste() const { return true; }
    /// Has it paste what was set last. False when it doesn't. Calls `sent` as soon as its keys are on their way: what
    /// the user types from then on isn't meant for it.
    virtual Task<bool> pasteInto(Application frontmost, std::function<void()> sent = {}) = 0;
    /// Whether it may have found no place for that: some applications read what they are to paste where nobody can
    /// write, too.
    virtual bool isPasteInDoubt() const { return false; }
    /// When it last read that. Some come back for it.
    virtual std::chrono::steady_clock::time_point lastRead() const = 0;

Q_SIGNALS:
    void changed();
    /// The program in front has read this text, which was set here last.
    void readInFront(const QString& text);

private:
    OneAtATime m_turns;
    std::weak_ptr<void> m_borrowed; ///< the turn that is being taken
};
