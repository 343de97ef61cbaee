#include "dictation/SavedClipboard.h"

#include "platform/KeyWatcher.h"

SavedClipboard& SavedClipboard::shared()
{
    static auto* const instance = new SavedClipboard;
    return *instance;
}

Task<std::optional<Pasteboard::Contents>> SavedClipboard::contents()
{
    if (co_await isStillOnClipboard())
        co_return std::as_const(m_copy).contents; // without `as_const`, QCoro would move the copy
    m_copy = {.change = Pasteboard::shared().changeCount()};
    const std::optional<Pasteboard::Contents> contents = co_await Pasteboard::shared().contents();
    if (contents && contents->value(QLatin1String(secretHint), "public") == "public")
        m_copy.contents = contents;
    co_return contents;
}

Task<> SavedClipboard::restore(Pasteboard::Contents copied)
{
    Pasteboard& pasteboard = Pasteboard::shared();
    const int next = pasteboard.changeCount() + 1;
    co_await pasteboard.copyForUser(std::move(copied));
    // Remember that the clipboard now has `m_copy`, so that it doesn't have to be read again. If the count differs, the
    // user copied something at the same moment.
    if (pasteboard.changeCount() == next)
        m_copy = {.contents = std::move(m_copy.contents), .change = next};
}

Task<Pasteboard::Contents> SavedClipboard::remember()
{
    if (Pasteboard::shared().changeCount() != m_copy.change)
        co_await contents();
    co_return m_copy.contents.value_or(Pasteboard::Contents());
}

void SavedClipboard::restoreAfterPaste(const QString& pasted, Clock::time_point pressed, Pasteboard::Contents userCopy)
{
    std::exchange(m_restoring, {}).request_stop();
    if (userCopy.isEmpty())
        return;
    m_copy = {.contents = std::move(userCopy), .change = Pasteboard::shared().changeCount(), .pasted = pasted};
    start(restoreLater(pressed, m_restoring.get_token()), "restoring the user's clipboard");
}

Task<> SavedClipboard::restoreLater(Clock::time_point pressed, std::stop_token replaced)
{
    Pasteboard& pasteboard = Pasteboard::shared();
    Clock::duration pause = 500ms;
    const auto left = [&] {
        // If a program reads the text slowly, it may also take longer to read it again. But some never stop reading.
        const Clock::time_point read = pasteboard.lastRead();
        const Clock::time_point end =
            std::min(std::max(read, pressed) + std::max(pause, 5 * (read - pressed)), pressed + 30s);
        return std::chrono::ceil<std::chrono::milliseconds>(end - Clock::now());
    };
    KeyWatcher& keys = KeyWatcher::shared();
    while (left() > 0ms) {
        const auto step = std::min(left(), 100ms);
        const bool isUser = co_await happened(&keys, &KeyWatcher::pastePressed, step, replaced);
        if (replaced.stop_requested())
            co_return;
        // If the user pastes now, they get Quorin's text once more, because Chromium doesn't paste anything while the
        // clipboard changes. The next time, they get their own copy.
        if (isUser) {
            pressed = Clock::now();
            pause = 150ms;
        }
    }
    // `copyForUser` doesn't add the copy to the clipboard history again.
    const auto borrowed = co_await pasteboard.borrow();
    if (!replaced.stop_requested() && co_await isStillOnClipboard())
        co_await pasteboard.copyForUser(std::exchange(m_copy, {}).contents.value());
}

Task<bool> SavedClipboard::isStillOnClipboard() const
{
    Pasteboard& pasteboard = Pasteboard::shared();
    if (m_copy.pasted.isEmpty())
        co_return false;
    if (pasteboard.changeCount() == m_copy.change)
        co_return true;
    co_return !pasteboard.isOwnChange() && (co_await pasteboard.copiedText()).text == m_copy.pasted;
}
