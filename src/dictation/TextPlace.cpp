/*
 * Decides whether text can still go to the place its transcript names. `obstacleTo` first looks
 * for signs that the user has moved or touched something, and only if they leave a doubt does it
 * bring the window to the front and read the selection again. `isStillSelected` does a similar
 * reading after pasting. Both wait for a pause before they use a `Visit`, whose `begin` and `end`
 * share the window and desktop noted in its constructor.
 */
#include "dictation/TextPlace.h"

#include "dictation/SelectedText.h"
#include "platform/KeyWatcher.h"
#include "platform/KnownPages.h"
#include "platform/Pasteboard.h"
#include "platform/SessionLock.h"
#include "platform/Workspace.h"

#include <QScopeGuard>
#include <QSet>

namespace {
// Both readings, one at once and one 300 ms later, must match the old selection. The first
// difference settles it.
Task<bool> isSelected(Selection selection, Application frontmost)
{
    for (const auto moment : {0ms, 300ms}) { // some editors need a moment
        co_await sleepFor(moment);
        std::stop_source slow;
        const Selection now =
            co_await captureSelectedText(frontmost, [slow]() mutable { slow.request_stop(); }, slow.get_token());
        if (now != selection)
            co_return false;
    }
    co_return true;
}

/// Whether a title names another conversation. Some apps only add words to it, such as "typing".
bool isOtherConversation(const QString& oldTitle, const QString& newTitle)
{
    // Every set holds the empty string, so a word that `pageName` reduces to nothing never counts
    // as a difference.
    const auto wordsOf = [](const QString& title) {
        QSet<QString> words{QString()};
        for (const QString& word : title.split(u' '))
            words << pageName(word);
        return words;
    };
    const QSet<QString> before = wordsOf(oldTitle);
    const QSet<QString> now = wordsOf(newTitle);
    // "Anna" and "Anna typing" count as the same conversation, because one set contains the other.
    // "Anna" and "Ben" don't.
    return !now.contains(before) && !before.contains(now);
}
} // namespace

Task<bool> Visit::begin() const
{
    Attention::setUserWindow(m_front);
    // Without a target, nothing is activated, and an unlocked screen is enough.
    co_return !SessionLock::shared().isLocked() && (!m_target || co_await Workspace::shared().activate(*m_target));
}

Task<> Visit::end() const
{
    // Runs on every way out, but after the activation below has finished, so the user's window
    // stays registered until then.
    const auto atEnd = qScopeGuard([] { Attention::setUserWindow({}); });
    const std::optional<Application> front = m_front;
    if (!m_target || (front && (front->window == m_target->window || front->window == m_requestWindow)))
        co_return;
    if (m_desktop)
        Workspace::shared().showDesktop(*m_desktop);
    if (front)
        co_await Workspace::shared().activate(*front);
}

std::chrono::steady_clock::time_point lastMoveAt(const Application& window, const QString& page)
{
    KeyWatcher& keys = KeyWatcher::shared();
    return hasConversations(kindOfPage(window, page)) ? keys.lastMoveAround(window) : keys.lastMoveIn(window);
}

Task<bool> hasUserMoved(Transcript transcript, std::stop_token stop)
{
    const Application target = transcript.target.value_or(Application());
    const std::optional<Application> front = Workspace::shared().frontmostApplication();
    if (front && front->window == target.window && front->processId != target.processId)
        co_return true;                           // a new window has the ID of the closed one
    // Comes before the checks for cursor moves, so these don't count in a terminal.
    if (target.kind == ApplicationKind::terminal) // pasting a command doesn't run it
        co_return false;
    if (lastMoveAt(target, transcript.page) > transcript.since ||
        co_await Workspace::shared().mayHaveLeft(target, transcript.since))
        co_return true;
    const bool isChat = hasConversations(kindOfPage(target, transcript.page));
    // Some pages show other words for a moment.
    for (int attempt = 0; isChat || isBrowser(target); ++attempt) {
        if (!isOtherConversation(transcript.page, Workspace::shared().windowTitle(target)))
            break;
        // Thirty pauses of 50 ms give the title about 1.5 seconds to return. A stop request also
        // counts as a move.
        if (attempt == 30 || !co_await sleepFor(50ms, stop))
            co_return true;
    }
    co_return false;
}

Task<std::optional<Obstacle>> obstacleTo(Transcript transcript, std::stop_token stop)
{
    co_await transcript.attention.waitForPause(stop);
    Pasteboard& pasteboard = Pasteboard::shared();
    // Created after the pause, so that it notes where the user is now, not where they were before
    // waiting.
    const Visit visit(transcript);
    const Application target =
        transcript.target ? *transcript.target : Workspace::shared().frontmostApplication().value_or(Application());
    const bool replacesSelection = !transcript.selection.isEmpty();
    // In a spreadsheet, even Enter leads to another cell.
    const bool isForSelection = replacesSelection || transcript.selection.kind == Selection::Kind::cells;
    const bool hasMoved = co_await hasUserMoved(transcript, stop);
    // Without a selection, a move is final. With one, reading it again can still show that nothing
    // has changed.
    if (hasMoved && !isForSelection)
        co_return Obstacle::placeLeft;
    const bool mayBeOther =
        isForSelection && (hasMoved || pasteboard.lastTouched(target, replacesSelection) > transcript.since);
    if (!mayBeOther && !transcript.selection.isUnread)
        co_return std::nullopt;
    Selection selection;
    bool mayHaveChanged = true;
    for (int attempt = 0; mayHaveChanged && attempt < 5; ++attempt) {
        co_await transcript.attention.waitForPause(stop);
        if (stop.stop_requested() || !co_await visit.begin())
            co_return std::nullopt; // pasting will fail for the same reason
        const auto since = std::chrono::steady_clock::now();
        selection = co_await captureSelectedText(target, {}, stop);
        // A reading only counts if nothing was touched while it ran. After five disturbed ones
        // this stays true, and even an equal selection is reported as an obstacle.
        mayHaveChanged = pasteboard.lastTouched(target, false) > since;
    }
    co_await visit.end();
    if (!mayHaveChanged && selection == transcript.selection)
        co_return std::nullopt;
    co_return replacesSelection ? Obstacle::notReplaced : Obstacle::placeLeft;
}

Task<bool> isStillSelected(Transcript transcript)
{
    const Application target = transcript.target.value_or(Application());
    if (target.kind == ApplicationKind::editor)
        co_return false;
    const std::optional<Application> front = Workspace::shared().frontmostApplication();
    if (!front) // some desktops don't report the active window
        co_return false;
    // The window is already in front, so there's no need to wait or to bring the user back.
    if (front->window == target.window)
        co_return co_await isSelected(transcript.selection, target);
    co_await transcript.attention.waitForPause({});
    const Visit visit(transcript);
    if (!co_await visit.begin())
        co_return true; // there's no way to know, and the text must not get lost
    const bool hasSelection = co_await isSelected(transcript.selection, target);
    co_await visit.end();
    co_return hasSelection;
}
