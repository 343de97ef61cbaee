#pragma once

#include "platform/linux/wayland/WaylandMarks.h"
#include "platform/linux/x11/LinuxPasteboard.h"

/// X11 and Wayland programs share the clipboard. The desktop passes on what Quorin copies, and presses keys for it.
/// When a program's user selects text, the program also offers it without being asked. The code calls this a mark.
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
    Task<QString> selectedText(Application frontmost) override;
    std::chrono::steady_clock::time_point lastTouched(const Application& application, bool isSelected) override;
    bool canPaste() const override;
    Task<bool> pasteInto(Application frontmost, std::function<void()> sent) override;

Q_SIGNALS:
    void marked();

protected:
    bool isNews(bool isOwn) override;
    Task<bool> untilKnown(bool isOwn) override;
    Task<std::shared_ptr<const QMimeData>> newestCopy() override;
    /// Each step makes a new mark.
    Task<std::optional<QString>> selectedAfterStep(xcb_keysym_t direction, QString before) override;
    bool getsKeys(const Application& frontmost) override;
    bool pastesMark(const Application& frontmost) const override;
    Task<bool> strike(QList<xcb_keysym_t> keys) override;
    Task<> untilArrived() override;

private:
    void noteMark();
    /// Reads all useful formats. Text always gets the same format.
    Task<std::optional<Contents>> read(const char* selection);
    /// Waits this long for the copy. If it arrives later, the user's own copy is restored.
    Task<> askToCopy(Application frontmost, std::chrono::milliseconds patience);
    /// Restores the user's copy if a busy program copies the selected text when nobody expects it anymore. `selected`
    /// is empty if that text isn't known.
    Task<> undoLateCopy(Application application, QString selected, Contents usersCopy);
    /// Waits until the user has released the chord.
    Task<> chordLeft();

    WaylandMarks m_marks;
    QString m_selected;        ///< the mark when the selection was last copied
    Contents m_usersCopy;      ///< the user's copy when it was last read
    bool m_isSelected = false; ///< the program has copied the same text
    bool m_isOlder = false;    ///< the selection is older than the newest mark, so only its program can tell what it is
    bool m_isChordHeld = false;
    bool m_isPasting = false;
    std::chrono::steady_clock::time_point m_pasted; ///< when Quorin last pasted
    bool m_isOwnNext = false;                       ///< the next copy that the desktop reports is Quorin's
    bool m_isMarkOffered = false;                   ///< Quorin offers the mark to a terminal
    int m_markCount = 0;
};
