#include "dictation/SelectedText.h"

#include "base/Log.h"
#include "dictation/UsersCopy.h"

#include <QScopeGuard>

using namespace Qt::StringLiterals;

namespace {
/// Reads what is selected into `text`, and tells `end` of it. An application that is busy may come to that long after
/// the stop, when nobody waits for it any more: the clipboard is put back all the same.
Task<> copySelection(Application frontmost, std::function<void()> whenSlow, std::shared_ptr<QString> text,
                     FirstEvent end, std::stop_token stop)
{
    const auto atEnd = qScopeGuard([end] { end(true); });
    const auto since = std::chrono::steady_clock::now();
    Pasteboard& pasteboard = Pasteboard::shared();
    // After two chords in quick succession, the first one's copy would be taken for what the user had copied.
    const auto borrowed = co_await pasteboard.borrow();
    const std::optional<Pasteboard::Contents> before = co_await UsersCopy::shared().contents();
    if (!before)
        logLine(u"The selection is not copied: the clipboard's owner doesn't answer, so it couldn't be put back"_s);
    if (!before || stop.stop_requested())
        co_return;
    if (pasteboard.lastTouched(frontmost, false) > since)
        co_return; // what the user has marked by now isn't meant
    const int changesBefore = pasteboard.changeCount();
    const auto hasChanged = [&] { return pasteboard.changeCount() != changesBefore; };
    // What was sent to a busy application waits there, so the user's next keys may go elsewhere.
    QObject copying;
    callAfter(150ms, &copying, [&] {
        if (!hasChanged() && whenSlow && !stop.stop_requested())
            whenSlow();
    });
    // The first two waits are not cut short: the copy that is under way would stay on the pasteboard.
    co_await pasteboard.copyFrom(frontmost);
    if (!hasChanged())
        co_await happened(&pasteboard, &Pasteboard::changed, 150ms);
    if (!hasChanged())
        co_await happened(&pasteboard, &Pasteboard::changed, 300ms, stop);
    if (!hasChanged())
        co_return logLine(u"📋 [Quorin] ❌ No text selection detected"_s);
    const QString selected = co_await pasteboard.selectedText(frontmost);
    // Quorin has put something there meanwhile, which is neither the selection nor to be replaced.
    if (pasteboard.isOwnChange())
        co_return;
    // At once: the keys that are held may yet become a shortcut that pastes.
    co_await UsersCopy::shared().restore(*before);
    *text = selected;
}
} // namespace

Task<QString> captureSelectedText(Application frontmost, std::function<void()> whenSlow, std::stop_token stop)
{
    const auto text = std::make_shared<QString>();
    const FirstEvent end;
    start(copySelection(std::move(frontmost), std::move(whenSlow), text, end, stop), "reading the selection");
    QObject waiting;
    const std::stop_callback stopped(stop, [&] { callAfter(500ms, &waiting, [end] { end(false); }); });
    co_await end.future();
    co_return *text;
}
