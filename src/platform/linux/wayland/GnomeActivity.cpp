/*
 * Turns what GNOME's extension and the X11 keyboard report into moments: when the user last typed,
 * clicked, moved the caret or may have selected something, mostly by window. The constructor
 * connects the signals, and `noteKey` sorts the reported keys by purpose into the same tables that
 * the click handlers fill. The query methods then read these tables. Keys announced through
 * `noteOwnKeys` are dropped in `noteKey` before they reach any table.
 */
#include "platform/linux/wayland/GnomeActivity.h"

#include "platform/linux/x11/X11Keyboard.h"

#include <algorithm>

GnomeActivity::GnomeActivity(ShellWindows& windows, X11Keyboard& keyboard)
{
    connect(&windows, &ShellWindows::modifiersChanged, this, [this](uint held) { m_modifiers = held; });
    connect(&windows, &ShellWindows::typed, this, &GnomeActivity::noteKey);
    connect(&windows, &ShellWindows::clicked, this, [this, &windows](quint32 window, TimePoint moment) {
        m_lastClicked[window] = moment;
        for (const quint32 other : windowsControlledFrom(windows, window))
            m_caretMoves[other].pageSwitch = moment;
        m_reportedTexts[window].forget();
    });
    connect(&windows, &ShellWindows::caretPlaced, this, [this](quint32 window, bool isAfterWord, bool isBeforeWord) {
        m_reportedTexts[window].correct(isAfterWord, isBeforeWord);
    });
    connect(&keyboard, &X11Keyboard::pasted, this,
            [this](quint32 window, const QString& text) { m_reportedTexts[window].notePaste(text); });
    connect(&windows, &ShellWindows::targetClicked, this,
            [this](quint32 window, ShellWindows::Target target, TimePoint moment) {
                using enum ShellWindows::Target;
                CaretMoves& moves = m_caretMoves[window];
                if (target == page) {
                    moves.pageSwitch = moment;
                    return;
                }
                // A click on a tool doesn't end a selection: one that was noted before counts as
                // made again at this moment.
                noteSelection(window, target == tool ? Effect::restores : Effect::deselects, moment);
                if (target == inText)
                    moves.textClick = moment;
                else if (target == afterText)
                    moves.activatingClick = moment;
                else
                    moves.otherClick = moves.pageSwitch = moment;
            });
    connect(&windows, &ShellWindows::menuOpened, this, [this] {
        // The signal doesn't name a window, so the menu is noted for each window in the table.
        for (CaretMoves& moves : m_caretMoves)
            moves.noteMenu(std::chrono::steady_clock::now());
    });
    connect(&windows, &ShellWindows::maybeSelected, this,
            [this](quint32 window, TimePoint moment) { noteSelection(window, Effect::selects, moment); });
}

// A selection made at 5 s survives a deselecting click from 3 s that is reported afterwards, but
// not one from 7 s. The entry then stays, marked as gone, so that a restoring action can still
// find it. Without an entry, restoring and deselecting change nothing.
void GnomeActivity::noteSelection(quint32 window, Effect effect, TimePoint moment)
{
    const auto selection = m_selections.find(window);
    if (effect == Effect::selects || (effect == Effect::restores && selection != m_selections.end()))
        m_selections[window] = {.made = moment};
    else if (selection != m_selections.end() && selection->made < moment) // some clicks are reported late
        selection->isGone = true;
}

UserActivity::TimePoint GnomeActivity::lastPossibleSelection(quint32 window)
{
    // A window without a selection gives the same default time as one whose selection is gone.
    const PossibleSelection selection = m_selections.value(window);
    return selection.isGone ? TimePoint() : selection.made;
}

UserActivity::TimePoint GnomeActivity::lastActiveIn(const Application& application)
{
    const CaretMoves moves = movesIn(application.window);
    return std::max({m_lastTypedIn.value(application.window), moves.textClick, moves.lastMoveIn(application)});
}

bool GnomeActivity::isAfterWord(const Application& application)
{
    return application.kind != ApplicationKind::terminal && m_reportedTexts.value(application.window).needsSpace();
}

bool GnomeActivity::isBeforeWord(const Application& application)
{
    return application.kind != ApplicationKind::terminal && m_reportedTexts.value(application.window).isBeforeWord();
}

void GnomeActivity::noteOwnKeys(bool arePending)
{
    // The extension only reports the key that isn't a modifier, which can take this long on a busy computer.
    constexpr auto patience = 1s;
    // Only `noteKey` counts down, as the reports arrive. After two announcements and a final
    // false, two reports are swallowed. If only one has come when the patience ends, the next
    // later key clears the count and is taken for the user's.
    m_pendingOwnKeys += arePending ? 1 : 0;
    m_ignoredUntil = arePending ? TimePoint::max() : std::chrono::steady_clock::now() + patience;
}

void GnomeActivity::noteKey(quint32 window, ShellWindows::Purpose purpose, TimePoint moment)
{
    using enum ShellWindows::Purpose;
    if (moment > m_ignoredUntil)
        m_pendingOwnKeys = 0;
    if (m_pendingOwnKeys > 0) {
        --m_pendingOwnKeys;
        return;
    }
    m_lastKey = moment;
    // Copying leaves the text and the selection as they are, so it counts as a key but not as
    // typing.
    if (purpose == copy)
        return;
    m_lastTyped = m_lastTypedIn[window] = moment;
    const bool isSelecting = purpose == select || purpose == selectBack;
    const bool isEditing = purpose == text || purpose == paste || purpose == move;
    noteSelection(window, isSelecting ? Effect::selects : isEditing ? Effect::deselects : Effect::restores, moment);
    TypedText& typed = m_reportedTexts[window];
    // Reading a paste can outlast this call, and new windows may move the table's entries
    // meanwhile. So the task gets a function that looks up the entry again, rather than the
    // reference `typed`.
    if (purpose == undo)
        typed.undo();
    else if (purpose == paste)
        start(readPaste([this, window]() -> TypedText& { return m_reportedTexts[window]; }),
              "reading what the user has pasted");
    else
        typed.forget();
    CaretMoves& moves = m_caretMoves[window];
    if (purpose == text || purpose == selectBack || purpose == undo || purpose == paste)
        moves.usedActivatingClick = moves.activatingClick;
    if (purpose == move || purpose == select)
        moves.caretKey = moment;
    if (purpose == tab || purpose == field)
        moves.fieldSwitch = moment;
    if (purpose == underlined)
        moves.noteUnderlinedLetter(moment);
    if (purpose == page)
        moves.tabSwitch = moment;
    if (purpose == turn || purpose == field || purpose == underlined || purpose == page)
        moves.pageSwitch = moment;
}
