#pragma once

#include "platform/Pasteboard.h"

/// A clipboard, and an application in which something can be selected. It remembers what was pasted.
class ScriptedPasteboard : public Pasteboard
{
public:
    Contents selected; ///< empty if nothing is selected
    SelectionKind kind = SelectionKind::text;
    Contents now;
    bool isSecret = false;
    bool isOwnerBusy = false;
    bool isApplicationBusy = false;
    bool areKeysHeld = false; ///< until the user releases them, Quorin can't press its own
    bool takesPastes = true;
    bool mayPressKeys = true;
    bool isWritable = true;   ///< if not, it only reads the text to paste
    bool isUncertain = false; ///< whether the paste has worked
    bool isHeldByAnother = false;
    QStringList pasted;
    Application lastPastedInto;
    std::chrono::steady_clock::time_point touched; ///< by the user
    std::chrono::steady_clock::time_point read;    ///< when the text to paste was

    void change(const Contents& contents, bool isOwn = false)
    {
        now = contents;
        ++m_changeCount;
        m_isOwnChange = isOwn;
        Q_EMIT changed();
    }

    int changeCount() const override { return m_changeCount; }
    bool isOwnChange() const override { return m_isOwnChange; }
    Task<QString> text() { co_return QString::fromUtf8(now.value(QStringLiteral("text/plain"))); }
    Task<CopiedText> copiedText() override { co_return CopiedText{co_await text(), isSecret}; }
    Task<std::optional<Contents>> contents() override { co_return isOwnerBusy ? std::nullopt : std::optional(now); }
    Task<bool> setContents(Contents contents, Application = {}) override
    {
        if (!isHeldByAnother)
            change(contents, true);
        co_return !isHeldByAnother;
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
    Task<QString> selectedText(Application) override { return text(); }
    SelectionKind selectionKind(const Application&) const override { return kind; }
    CellReplacement replaceCells(const Application&, const QString& text) const override
    {
        return {.contents = isWritable ? ofText(text) : Contents()};
    }
    std::chrono::steady_clock::time_point lastTouched(const Application&, bool) override { return touched; }
    Task<bool> deselect(Application) override
    {
        selected.clear();
        co_return true;
    }
    bool canPaste() const override { return mayPressKeys; }
    Task<bool> pasteInto(Application target, std::function<void()> sent = {}) override
    {
        lastPastedInto = target;
        if (sent)
            sent();
        while (isApplicationBusy)
            co_await sleepFor(1ms);
        read = std::chrono::steady_clock::now();
        if (takesPastes)
            pasted.append(QString::fromUtf8(now.value(QStringLiteral("text/plain"))));
        if (takesPastes && isWritable && !selected.isEmpty())
            selected = now;
        co_return takesPastes;
    }
    bool isPasteUncertain() const override { return isUncertain; }
    std::chrono::steady_clock::time_point lastRead() const override { return read; }

private:
    int m_changeCount = 0;
    bool m_isOwnChange = false;
};
