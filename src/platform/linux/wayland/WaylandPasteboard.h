#pragma once

#include "platform/linux/activity/WaylandPrimarySelections.h"
#include "platform/linux/x11/LinuxPasteboard.h"

/// X11 and Wayland programs share the clipboard. The desktop passes on what Quorin copies, and presses keys for it.
/// When the user selects text, the program also offers that text without being asked, as the primary selection.
class WaylandPasteboard : public LinuxPasteboard
{
    Q_OBJECT

public:
    explicit WaylandPasteboard(X11Keyboard& keyboard);

    Task<CopiedText> copiedText() override;
    Task<std::optional<Contents>> contents() override;
    Task<bool> setContents(Contents contents, Application target = {}) override;
    Task<bool> copyForUser(Contents contents) override;

    Task<> copyFrom(Application frontmost) override;
    Task<Selection> copiedSelection(Application frontmost) override;
    std::chrono::steady_clock::time_point lastTouched(const Application& application, bool isSelected) override;
    /// Programs refuse to copy a password.
    bool mayHaveUncopiedSelection(const Application& application) override;
    bool canPaste() const override;
    Task<bool> pasteInto(Application frontmost, std::function<void()> sent) override;

Q_SIGNALS:
    void newSelection();

protected:
    bool isNewCopy(bool isOwn) override;
    Task<bool> untilCopyIsKnown(bool isOwn) override;
    /// Each step makes a new primary selection.
    Task<std::optional<QString>> selectedAfterSteps(QList<xcb_keysym_t> directions, QString before) override;
    bool receivesKeys(const Application& frontmost) override;
    bool pastesPrimarySelection(const Application& frontmost) const override;
    Task<bool> pressAndRelease(QList<xcb_keysym_t> keys) override;
    Task<> untilPasteArrived() override;

private:
    Task<std::optional<QString>> reportedAfterSteps(QList<xcb_keysym_t> directions, quint32) override
    {
        return selectedAfterSteps(std::move(directions), {});
    }
    void notePrimarySelection();
    /// Whether something may be selected in this application that it hasn't reported. Web editors set the selection
    /// themselves, and then Firefox reports no selection, or an older one.
    bool mayHideSelection(const Application& application);
    // Each of these is a way to copy what's selected:
    /// The program that runs in a terminal could receive the keys for copying, so this takes the primary selection, if
    /// the terminal still shows it. Terminals offer it long after that.
    Task<> copyFromTerminal(Application terminal);
    /// Something may be selected that isn't the newest primary selection.
    Task<> copyUnreported(Application frontmost);
    /// The newest primary selection is from this program.
    Task<> copyReported(Application frontmost);
    /// The program certainly shows `m_selectedText`.
    Task<> copySelected(Application frontmost);
    /// Whether the newest primary selection may no longer be selected in this application, because there was a key, a
    /// click, or a paste since.
    bool mayBeDeselected(const Application& application);
    /// Makes a code editor report its selection again. `expected` is what may be selected, if that's known.
    Task<bool> showsSelection(Application editor, QString expected = {});
    /// Returns false if the program hasn't copied anything within this time. If it does so later, the user's own copy
    /// is restored.
    Task<bool> askToCopy(Application frontmost, std::chrono::milliseconds limit);
    /// Restores the user's copy if a busy program copies the selected text when nobody expects it anymore. `selected`
    /// is empty if that text isn't known.
    Task<> undoLateCopy(Application application, QString selected, Contents userCopy);

    WaylandPrimarySelections m_primarySelections;
    QString m_selectedText;            ///< the primary selection when the selection was last copied
    Contents m_userCopy;               ///< the user's copy when it was last read
    bool m_wasSelectionCopied = false; ///< the last copy was the selected text, not the caret's line
    bool m_isUnreported = false;       ///< the program may show a selection that it hasn't reported
    quint32 m_askedWindow = 0;         ///< the window that was last asked to copy
    std::chrono::steady_clock::time_point m_lastAsked;
    quint32 m_refusingWindow = 0; ///< the window that shows a selection, unless it copies that
    bool m_isPasting = false;
    std::chrono::steady_clock::time_point m_lastPaste; ///< when Quorin last pasted
    /// When a paste has last replaced what was selected, by window.
    QHash<quint32, std::chrono::steady_clock::time_point> m_lastReplacements;
    bool m_isOldCopy = false;          ///< the clipboard manager has restored the newest copy
    bool m_expectsOwnCopy = false;     ///< the next copy that the desktop reports is Quorin's
    bool m_isSelectionOffered = false; ///< Quorin offers the primary selection to a terminal
    int m_selectionCount = 0;
};
