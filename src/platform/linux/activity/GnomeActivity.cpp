/*
 * Keeps track, for each window, of when the user typed, moved the caret or may have selected text,
 * and of the text they wrote last. Signals from the shell and the X11 keyboard fill the two
 * hashes, and the getters only read them. `noteKey` does most of the work: it first drops Quorin's
 * own keys, then updates the selection, and then the window's activity.
 */
#include "platform/linux/activity/GnomeActivity.h"

#include "platform/linux/x11/X11Keyboard.h"

#include <algorithm>

GnomeActivity::GnomeActivity(ShellWindows& windows, X11Keyboard& keyboard) : m_clicks(windows)
{
    connect(&windows, &ShellWindows::modifiersChanged, this, [this](uint held) { m_modifiers = held; });
    connect(&windows, &ShellWindows::typed, this, &GnomeActivity::noteKey);
    connect(&windows, &ShellWindows::clicked, this, [this, &windows](quint32 window, TimePoint moment) {
        const ShellWindows::Window front = windows.front().value_or(ShellWindows::Window()); // the click comes first
        // X11 windows are compared by their X11 number, others by the shell's ID. The flag is true
        // if the click went to a window that wasn't in front.
        m_windows[window].noteClick(moment, window != (front.isX11 ? front.x11Window : front.id));
    });
    connect(&m_clicks, &ShellClicks::maybeSelected, this,
            [this](quint32 window, TimePoint moment) { m_selections[window] = {.made = moment}; });
    connect(&keyboard, &X11Keyboard::pasted, this,
            [this](quint32 window, const QString& text) { m_windows[window].notePaste(text); });
}

UserActivity::TimePoint GnomeActivity::lastPossibleSelection(quint32 window)
{
    // An unknown window gives a default entry, whose `made` is the earliest time, as for a
    // selection that is gone.
    const PossibleSelection selection = m_selections.value(window);
    return selection.isGone ? TimePoint() : selection.made;
}

UserActivity::TimePoint GnomeActivity::lastLikelySelection(quint32 window)
{
    return m_selections.value(window).isLikely && !isDeselected(window) ? lastPossibleSelection(window) : TimePoint();
}

bool GnomeActivity::isDeselected(quint32 window)
{
    // After a click, text is usually no longer selected. But it's still possible, because a button doesn't change that.
    const TimePoint selected = lastPossibleSelection(window);
    // `isGone` is checked first because `lastPossibleSelection` then returns the earliest time,
    // which looks as if nothing had been selected. The comparison is strict because a selecting
    // key passes the same moment to `noteMove`: selected at 10 s and moved at 10 s is still
    // selected, but moved at 12 s isn't.
    return m_selections.value(window).isGone || (selected > TimePoint() && selected < m_windows.value(window).lastMove);
}

UserActivity::TimePoint GnomeActivity::lastMoveAround(const Application& application)
{
    return std::max(lastMoveIn(application), m_clicks.lastAround(application));
}

void GnomeActivity::noteOwnKeys(bool arePending)
{
    // The extension only reports the key that isn't a modifier, which can take this long on a busy computer.
    constexpr auto patience = 1s;
    m_pendingOwnKeys += arePending ? 1 : 0;
    // While keys are pending, the limit is infinite. Afterwards, reports have one more second to
    // arrive.
    m_ignoredUntil = arePending ? TimePoint::max() : std::chrono::steady_clock::now() + patience;
}

void GnomeActivity::noteKey(quint32 window, ShellWindows::Purpose purpose, TimePoint moment)
{
    using enum ShellWindows::Purpose;
    // A report tells the kind of key, not its character, so one example stands for each kind:
    // every letter is noted as "a". Kinds that aren't listed here count as a line break below.
    static const QHash<ShellWindows::Purpose, char32_t> examples{
        {writeLetter, U'a'}, {writeComma, U','}, {writeWord, U'.'}, {writeQuote, U'"'}, {writeSpace, U' '}};
    // Forgets own keys that were never reported, so that they don't swallow the user's next ones.
    // If two were announced and one was reported, the count of 1 is dropped here.
    if (moment > m_ignoredUntil)
        m_pendingOwnKeys = 0;
    if (m_pendingOwnKeys > 0) {
        --m_pendingOwnKeys;
        return;
    }
    m_lastKey = moment;
    // Such a shortcut counts as a key but not as typing, and leaves the selection as it is.
    if (purpose == stay)
        return m_windows[window].noteShortcut(moment);
    m_lastTyped = moment;
    if (purpose == select)
        m_selections[window] = {.made = moment, .isLikely = true};
    else if (const auto selection = m_selections.find(window); selection != m_selections.end())
        *selection = {.made = moment, .isGone = purpose != undo}; // undoing a change may select the old text again
    WindowActivity& activity = m_windows[window];
    if (purpose == moveToEnd)
        return activity.noteEnd(moment);
    if (purpose == moveToStart)
        activity.lastText = {};
    if (purpose == move || purpose == moveToStart || purpose == select)
        return activity.noteMove(moment);
    activity.noteWriting(moment);
    // Looks up the window on each call instead of capturing `activity`, because adding another
    // window to the hash can invalidate references into it.
    if (purpose == paste)
        start(readPaste([this, window]() -> WindowActivity& { return m_windows[window]; }),
              "reading what the user has pasted");
    else if (purpose == undo)
        activity.lastText.undo();
    else
        activity.lastText.type(examples.value(purpose, U'\n'));
}
