#pragma once

#include "platform/Pasteboard.h"

/// A clipboard, and an application in which something can be selected. It remembers what was pasted.
class ScriptedPasteboard : public Pasteboard
{
public:
    Contents selected; ///< empty if nothing is selected
    QByteArray range;  ///< of the selected cells, if it's a spreadsheet
    Contents clipboard;
    bool isSecret = false;
    bool isUnselected = false;
    QString page; ///< that the text was copied from
    bool isCopySourceBusy = false;
    bool isApplicationBusy = false;
    bool areKeysHeld = false; ///< until the user releases them, Quorin can't press its own
    bool acceptsPastes = true;
    bool mayPressKeys = true;
    bool hidesSelection = false; ///< the application shows a selection, but doesn't copy it
    bool insertsPastes = true;   ///< if false, the application reads the clipboard but doesn't insert the text
    bool isUncertain = false;    ///< the application may have ignored the pasted text
    bool isClipboardBlocked = false;
    QString line; ///< that the cursor is in
    QStringList pasted;
    Application lastPastedInto;
    std::chrono::steady_clock::time_point lastTouchedTime;
    std::chrono::steady_clock::time_point lastReadTime;

    void change(const Contents& contents, bool isOwn = false)
    {
        clipboard = contents;
        ++m_changeCount;
        m_isOwnChange = isOwn;
        Q_EMIT changed();
    }

    int changeCount() const override { return m_changeCount; }
    bool isOwnChange() const override { return m_isOwnChange; }
    Task<QString> text() { co_return QString::fromUtf8(clipboard.value(QStringLiteral("text/plain"))); }
    Task<CopiedText> copiedText() override
    {
        co_return CopiedText{co_await text(), isSecret, isUnselected, false, page};
    }
    Task<std::optional<Contents>> contents() override
    {
        co_return isCopySourceBusy ? std::nullopt : std::optional(clipboard);
    }
    Task<bool> setContents(Contents contents, Application = {}) override
    {
        if (!isClipboardBlocked)
            change(contents, true);
        co_return !isClipboardBlocked;
    }
    Task<bool> copyForUser(Contents contents) override
    {
        change(contents);
        co_return true;
    }

    Task<> copyFrom(Application) override
    {
        while (areKeysHeld)
            co_await sleepFor(1ms);
        Q_EMIT copyRequested();
        while (isApplicationBusy)
            co_await sleepFor(1ms);
        if (!selected.isEmpty())
            QMetaObject::invokeMethod(this, [this] { change(selected); }, Qt::QueuedConnection);
    }
    Task<Selection> copiedSelection(Application) override
    {
        Selection selection(co_await text());
        selection.kind = range.isEmpty() ? Selection::Kind::text : Selection::Kind::cells;
        selection.range = range;
        selection.replaceCells = [](const QString& text) { return Selection::CellReplacement{ofText(text)}; };
        co_return selection;
    }
    bool mayHaveUncopiedSelection(const Application&) override { return hidesSelection; }
    std::chrono::steady_clock::time_point lastTouched(const Application&, bool) override { return lastTouchedTime; }
    Task<std::optional<QString>> currentLine(Application, QString) override { co_return std::as_const(line); }
    bool canPaste() const override { return mayPressKeys; }
    Task<bool> pasteInto(Application target, std::function<void()> sent = {}) override
    {
        lastPastedInto = target;
        if (areKeysHeld)
            co_return false;
        if (sent)
            sent();
        while (isApplicationBusy)
            co_await sleepFor(1ms);
        lastReadTime = std::chrono::steady_clock::now();
        if (acceptsPastes)
            pasted.append(QString::fromUtf8(clipboard.value(QStringLiteral("text/plain"))));
        if (acceptsPastes && insertsPastes && !selected.isEmpty())
            selected = clipboard;
        co_return acceptsPastes;
    }
    bool isPasteUncertain() const override { return isUncertain; }
    std::chrono::steady_clock::time_point lastRead() const override { return lastReadTime; }

private:
    int m_changeCount = 0;
    bool m_isOwnChange = false;
};
