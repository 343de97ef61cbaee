#pragma once

#include "platform/linux/x11/LinuxPasteboard.h"

/// Programs of all kinds share what is copied here. The desktop passes Quorin's copies on, and presses its keys. What
/// is selected, programs also tell without being asked: they mark it.
class WaylandPasteboard : public LinuxPasteboard
{
    Q_OBJECT

public:
    explicit WaylandPasteboard(X11Keyboard& keyboard);

    Task<CopiedText> copiedText() override;
    Task<std::optional<Contents>> contents() override;

    Task<> copyFrom(Application frontmost) override;
    Task<QString> selectedText(Application frontmost) override;
    std::chrono::steady_clock::time_point lastTouched(const Application& application, bool isSelected) override;
    bool canPaste() const override;
    Task<bool> pasteInto(Application frontmost, std::function<void()> sent) override;

Q_SIGNALS:
    void marked();

protected:
    bool isNews(bool isOwn) override;
    Task<> untilKnown(bool isOwn) override;
    Task<std::shared_ptr<const QMimeData>> newestCopy() override;
    bool getsKeys(const Application& frontmost) override;
    bool pastesMark(const Application& frontmost) const override;
    Task<bool> strike(QList<xcb_keysym_t> keys) override;
    Task<> untilArrived() override;

private:
    void noteMark();
    /// In all formats that tell something; a text always in the same.
    Task<std::optional<Contents>> read(const char* selection);
    Task<> askToCopy(Application frontmost);
    /// Many editors copy the caret's line when nothing is selected, and some put the caret at its start. A step with
    /// Shift, taken back at once, tells whether they still show what was marked last.
    Task<bool> isStillSelected();
    /// What the program marks after a step with Shift; nothing if it marks nothing new.
    Task<std::optional<QString>> markAfterStep(xcb_keysym_t direction);
    /// Ends when the user holds no chord.
    Task<> chordLeft();

    /// The newest that a program has made.
    struct Mark
    {
        quint32 window = 0; ///< 0 when Quorin offers it to a terminal
        std::chrono::steady_clock::time_point made;
        std::chrono::steady_clock::time_point settled; ///< by then, the keys and buttons for it are up
    };
    Mark m_mark;
    QTimer m_letGo;
    QString m_selected;        ///< what was marked when it was last to be copied
    bool m_isSelected = false; ///< and the program has copied it
    bool m_isChordHeld = false;
    bool m_isPasting = false;
    std::chrono::steady_clock::time_point m_pasted; ///< last
    bool m_isOwnNext = false;                       ///< the next copy that the desktop tells of
    bool m_isMarkOffered = false;                   ///< to a terminal, by Quorin
    bool m_isStepping = false;                      ///< so what is marked now isn't the user's
    int m_markCount = 0;
};
