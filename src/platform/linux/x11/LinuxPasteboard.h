#pragma once

#include "platform/linux/x11/X11Offer.h"

#include <QClipboard>
#include <QPointer>

class X11Keyboard;

class LinuxPasteboard : public Pasteboard
{
    Q_OBJECT

public:
    explicit LinuxPasteboard(X11Keyboard& keyboard);

    int changeCount() const override { return m_changeCount; }
    bool isOwnChange() const override { return m_isOwnChange; }

    Task<CopiedText> copiedText() override;
    Task<std::optional<Contents>> contents() override;
    Task<bool> setContents(Contents contents, Application target = {}) override;
    Task<bool> copyForUser(Contents contents) override;

    Task<> copyFrom(Application frontmost) override;
    Task<QString> selectedText(Application frontmost) override;
    SelectionKind selectionKind(const Application& application) const override
    {
        return m_kinds.value(application.window);
    }
    std::chrono::steady_clock::time_point lastTouched(const Application& application, bool isSelected) override;
    Task<bool> leaveSelection(Application frontmost) override;
    Task<bool> pasteInto(Application frontmost, std::function<void()> sent) override;
    bool isPasteInDoubt() const override { return m_paste->isInDoubt(); }
    std::chrono::steady_clock::time_point lastRead() const override { return m_paste->lastRead; }

protected:
    /// LibreOffice takes what bears it for its own newest copy, and pastes that instead.
    static bool isMarkOfLibreOffice(const QString& format)
    {
        return format.startsWith(QLatin1String("application/x-libreoffice-internal-id"));
    }
    /// The other formats speak about the data, or are made from it by Qt. A picture in every format would take a
    /// second: PNG will do, except for a drawing.
    static bool isWorthKeeping(const QString& format, const QStringList& offered);
    void noteChange(bool isOwn);
    /// Whether a program has read Quorin's newest copy, if there is anything to read.
    bool isRead() const { return m_paste->isDone() || m_newest.isEmpty(); }

    // What another kind of session does otherwise:
    /// Whether what the X server tells of the clipboard is a new copy.
    virtual bool isNews(bool isOwn);
    /// Whether this application would get keys now.
    virtual bool getsKeys(const Application& frontmost);
    /// Whether it pastes what is marked, or may do so.
    virtual bool pastesMark(const Application& frontmost) const;
    /// Strikes the last of these keys while the other is held, whatever the user holds. False when that can't be.
    virtual Task<bool> strike(QList<xcb_keysym_t> keys);
    /// Ends when no other window can get the keys of a paste any more.
    virtual Task<> untilArrived() { co_return; }
    /// Ends when all programs know of a new copy of Quorin's.
    virtual Task<> untilKnown(bool isOwn);
    /// The newest copy with its formats; null when there is none, or its program doesn't answer.
    virtual Task<std::shared_ptr<const QMimeData>> newestCopy();

private:
    /// The last that Quorin has asked for.
    struct Copy
    {
        bool isCaretAlone = false;     ///< nothing could be selected there
        bool remembersFormats = false; ///< the application, those of what was offered before
    };

    Task<bool> offer(Contents contents, bool isOwnChange);
    void noteRequest(quint32 requestor, bool isByChromium);
    /// LibreOffice pastes its own copy until it has looked at what took the place of that.
    Task<> untilGivenUpBy(quint32 window);
    Task<> copyMark(quint32 window);
    Task<> endCopyOfCells();

    X11Keyboard& m_keyboard;
    QClipboard* const m_clipboard;
    int m_changeCount = 0;
    bool m_isOwnChange = false;
    bool m_isSetting = false;
    Copy m_copy;
    quint32 m_formerOwner = 0;                              ///< the window from which Quorin last took the clipboard
    quint32 m_copiedCells = 0;                              ///< the window where the next Return would still paste them
    QString m_selected;                                     ///< when it was last copied
    QHash<quint32, SelectionKind> m_kinds;                  ///< by window
    Contents m_newest;                                      ///< what was set here last
    std::chrono::steady_clock::time_point m_offered;        ///< when that was
    std::chrono::steady_clock::time_point m_readByChromium; ///< for the first of two times
    std::shared_ptr<X11Offer::Paste> m_paste = std::make_shared<X11Offer::Paste>();
};
