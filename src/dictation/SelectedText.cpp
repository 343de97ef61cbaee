#include "dictation/SelectedText.h"

#include "base/Log.h"
#include "dictation/SavedClipboard.h"
#include "dictation/TargetContext.h"

#include <QRegularExpression>
#include <QScopeGuard>

using namespace Qt::StringLiterals;

namespace {
/// Whether this is what a password field shows in place of the password. Some fields copy that.
bool isMasked(const QString& text)
{
    static const QRegularExpression mask(QRegularExpression::anchoredPattern(uR"([●•✱✺]+|\*{4,})"_s));
    return mask.match(text).hasMatch();
}

/// Stores what's selected in `selection`, and then signals `end`. A busy application may copy the text long after a
/// stop, when nobody is waiting for it anymore. Even then, the clipboard is restored.
Task<> copySelection(Application frontmost, std::function<void()> onSlow, std::shared_ptr<Selection> selection,
                     FirstEvent end, std::stop_token stop)
{
    const auto atEnd = qScopeGuard([end] { end(true); });
    const auto since = std::chrono::steady_clock::now();
    Pasteboard& pasteboard = Pasteboard::shared();
    // If the user presses two chords in quick succession, the second one must wait. Otherwise, it would mistake
    // Quorin's first copy for the user's.
    const auto borrowed = co_await pasteboard.borrow();
    const std::optional<Pasteboard::Contents> before = co_await SavedClipboard::shared().contents();
    if (!before)
        logLine(
            u"Not copying the selection: the clipboard's owner doesn't respond, so its content couldn't be restored"_s);
    if (!before || stop.stop_requested())
        co_return end(false); // the application hasn't been asked
    if (pasteboard.lastTouched(frontmost, false) > since)
        co_return; // what the user has selected since then isn't part of the request
    const int changesBefore = pasteboard.changeCount();
    const auto hasChanged = [&] { return pasteboard.changeCount() != changesBefore; };
    // A busy application handles the keystroke later, so the user can continue in another window.
    QObject copying;
    bool isWaiting = false;
    bool mayBeInactive = false;
    const auto waitForCopy = [&] {
        if (std::exchange(isWaiting, true))
            return;
        callAfter(150ms, &copying, [&] {
            if (!hasChanged() && onSlow && !stop.stop_requested()) {
                mayBeInactive = true;
                onSlow();
            }
        });
    };
    QObject::connect(&pasteboard, &Pasteboard::copyRequested, &copying, waitForCopy);
    // A stop doesn't shorten the first two waits, or a copy that is on its way would remain on the clipboard.
    co_await pasteboard.copyFrom(frontmost);
    // On GNOME, an application can only copy while it's active.
    const bool mayBeTooLate = mayBeInactive;
    waitForCopy();
    if (!hasChanged())
        co_await happened(&pasteboard, &Pasteboard::changed, 150ms);
    if (!hasChanged())
        co_await happened(&pasteboard, &Pasteboard::changed, 300ms, stop);
    if (!hasChanged() && (mayBeTooLate || pasteboard.mayHaveUncopiedSelection(frontmost)))
        end(false);
    if (!hasChanged())
        co_return logLine(u"📋 [Quorin] ❌ No text selection detected"_s);
    const Selection selected = co_await pasteboard.copiedSelection(frontmost);
    // Quorin itself has put something on the clipboard in the meantime. That isn't the selected text, and it must not
    // be replaced.
    if (pasteboard.isOwnChange())
        co_return;
    // Restore the user's copy immediately, because the held keys may still become a shortcut that pastes.
    co_await SavedClipboard::shared().restore(*before);
    if (isMasked(selected.text))
        co_return end(false);
    *selection = selected;
}
} // namespace

Task<Selection> captureSelectedText(Application frontmost, std::function<void()> onSlow, std::stop_token stop)
{
    const auto selection = std::make_shared<Selection>();
    // In a password manager, even a password that's shown looks like any other text.
    const ApplicationKind kind = kindOfTarget(frontmost);
    if (kind == ApplicationKind::passwords) {
        selection->isUnread = true;
        co_return *selection;
    }
    // Like other editors, a notebook copies the line if nothing is selected.
    if (kind == ApplicationKind::editor)
        frontmost.kind = kind;
    const FirstEvent end;
    start(copySelection(std::move(frontmost), std::move(onSlow), selection, end, stop), "reading the selection");
    QObject waiting;
    // On Wayland, the copy only begins when the user releases the keys, which is also the stop. Without the selected
    // text, a request to change it would replace it.
    const std::stop_callback stopped(stop, [&] { callAfter(1500ms, &waiting, [end] { end(false); }); });
    if (!co_await end.future())
        selection->isUnread = true;
    co_return *selection;
}
