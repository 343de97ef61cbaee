#pragma once

#include "platform/linux/SelectionCheck.h"
#include "platform/linux/x11/X11Offer.h"

#include <QClipboard>
#include <xkbcommon/xkbcommon-keysyms.h>

class X11Keyboard;

class LinuxPasteboard : public Pasteboard
{
public:
    explicit LinuxPasteboard(X11Keyboard& keyboard);

    int changeCount() const override { return m_changeCount; }
    bool isOwnChange() const override { return m_isOwnChange; }

    Task<CopiedText> copiedText() override;
    Task<std::optional<Contents>> contents() override;
    Task<bool> setContents(Contents contents, Application target = {}) override;
    Task<bool> copyForUser(Contents contents) override;

    Task<> copyFrom(Application frontmost) override;
    Task<Selection> copiedSelection(Application frontmost) override;
    std::chrono::steady_clock::time_point lastTouched(const Application& application, bool isSelected) override;
    Task<std::optional<QString>> currentLine(Application editor, QString selected) override;
    bool mayHaveUncopiedSelection(const Application& application) override;
    Task<bool> pasteInto(Application frontmost, std::function<void()> sent) override;
    bool isPasteUncertain() const override { return m_paste->isUncertain(); }
    std::chrono::steady_clock::time_point lastRead() const override { return m_paste->lastRead; }

protected:
    void noteChange(bool isOwn);
    /// Whether a program has read Quorin's latest copy. Also true if that copy is empty.
    bool wasRead() const { return m_paste->wasReadByTarget() || m_newestContents.isEmpty(); }
    /// Call this if the program has received the keys, but may paste without reading the copy.
    void assumeRead(bool isDoubtful = true)
    {
        m_paste->readCount = 1;
        m_paste->isDoubtful = isDoubtful;
        m_paste->lastRead = std::chrono::steady_clock::now(); // a busy program may still read it
    }
    /// When Quorin last copied anything, for itself or for the user.
    std::chrono::steady_clock::time_point lastOffered() const { return m_lastOffered; }

    // Other kinds of sessions override these:
    /// Whether the X server's report about the clipboard means that something new was copied.
    virtual bool isNewCopy(bool isOwn);
    /// Whether this application would receive keystrokes now.
    virtual bool receivesKeys(const Application& frontmost);
    /// Whether this application pastes the primary selection, or might do so.
    virtual bool pastesPrimarySelection(const Application& frontmost) const;
    /// Types these keys, regardless of what the user holds. If there are several, the first is held in the meantime.
    /// Returns false if that isn't possible.
    virtual Task<bool> pressAndRelease(QList<xcb_keysym_t> keys);
    /// Waits until no other window can receive the keystroke for a paste anymore.
    virtual Task<> untilPasteArrived() { co_return; }
    /// Waits until all programs know about Quorin's new copy. Returns false if the desktop hasn't told them.
    virtual Task<bool> untilCopyIsKnown(bool) { co_return true; }
    static Task<QString> primarySelection();
    /// Presses the keys for copying in the active window, and waits until its program has handled the keys, if the
    /// program reports that. Returns false if the keys can't be pressed.
    Task<bool> pressCopy(quint32 window, QList<xcb_keysym_t> keys = {XKB_KEY_Control_L, XKB_KEY_Insert});
    /// See `SelectionCheck::Step`.
    virtual Task<std::optional<QString>> selectedAfterSteps(QList<xcb_keysym_t> directions, QString before);

    /// Whether the last thing that the user has copied is this text, in this window, and after this moment.
    Task<bool> wasCopiedIn(quint32 window, QString text, std::chrono::steady_clock::time_point since);

    /// Call this before asking an application to copy its selection.
    void forgetLastRequest()
    {
        m_requestedCopy = {};
        m_primarySelection.reset();
    }
    /// Passes on the primary selection as if the application had copied it. It doesn't go on the clipboard, because
    /// clipboard managers would store it, and it may be a password.
    void handOver(const QString& primarySelection);
    static std::shared_ptr<const QMimeData> mimeData(const Contents& contents);

    SelectionCheck& selectionCheck() { return m_selectionCheck; }

private:
    /// What is known about the last text that Quorin asked a program to copy.
    struct Copy
    {
        bool hasOnlyCaret = false;     ///< the program had a caret but no selection
        bool mayBeLine = false;        ///< an editor was asked, and copies the caret's line if nothing is selected
        bool remembersFormats = false; ///< the application remembers which formats were offered before
    };

    Task<bool> offer(Contents contents, bool isOwnChange);
    void noteRequest(quint32 requestor, bool isFromChromium);
    /// Until LibreOffice has noticed that its copy was replaced, it pastes the old one.
    Task<> untilReleasedBy(quint32 window);
    Task<> copyPrimarySelection(Application application);
    /// What was copied, in all useful formats. Null if the program doesn't answer.
    static Task<std::shared_ptr<const QMimeData>> clipboardData();
    /// Whether this window's program provides a primary selection only while something is selected.
    static bool providesNewestSelection(quint32 window);
    /// Whether this editor shows a selection that it hasn't reported. If so, this makes the editor report it.
    Task<bool> hidesSelection(Application editor);
    /// See `SelectionCheck::Step`. For KDE's editor.
    virtual Task<std::optional<QString>> reportedAfterSteps(QList<xcb_keysym_t> directions, quint32 window);
    /// Makes this window's program copy what's selected. Returns nothing if it doesn't within this time.
    Task<std::optional<QString>> copiedFrom(quint32 window, std::chrono::milliseconds patience);
    Task<> cancelCellCopy();

    X11Keyboard& m_keyboard;
    QClipboard* const m_clipboard;
    int m_changeCount = 0;
    bool m_isOwnChange = false;
    bool m_isSettingContents = false;
    Copy m_requestedCopy;
    std::shared_ptr<const QMimeData> m_primarySelection;                      ///< what was handed over
    std::pair<quint32, std::chrono::steady_clock::time_point> m_lastUserCopy; ///< in which window, and when
    quint32 m_previousOwner = 0; ///< the owner of the clipboard before Quorin took it
    /// The window with cells that Quorin has copied, where the next press of Enter would still paste them.
    quint32 m_copiedCellsWindow = 0;
    QString m_selectedText;                              ///< the selected text when it was last copied
    Contents m_newestContents;                           ///< the latest contents that were set here
    std::chrono::steady_clock::time_point m_lastOffered; ///< when `m_newestContents` was set
    std::chrono::steady_clock::time_point m_pasteTime;   ///< when the user last pressed a shortcut that pastes
    /// When Chromium first read the copy. It reads the copy again if a field accepts the paste.
    std::chrono::steady_clock::time_point m_chromiumReadTime;
    std::shared_ptr<X11Offer::Paste> m_paste = std::make_shared<X11Offer::Paste>();
    SelectionCheck m_selectionCheck;
};
