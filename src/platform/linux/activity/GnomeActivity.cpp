#include "platform/linux/activity/GnomeActivity.h"

#include "platform/linux/x11/X11Keyboard.h"

#include <algorithm>

GnomeActivity::GnomeActivity(ShellWindows& windows, X11Keyboard& keyboard)
{
    connect(&windows, &ShellWindows::modifiersChanged, this, [this](uint held) { m_modifiers = held; });
    connect(&windows, &ShellWindows::typed, this, &GnomeActivity::noteKey);
    connect(&windows, &ShellWindows::clicked, this, [this, &windows](quint32 window, TimePoint moment) {
        m_lastClicked[window] = moment;
        m_lastMoves[window] = moment;
        for (const quint32 other : windowsControlledFrom(windows, window))
            m_lastMovesElsewhere[other] = moment;
        m_reportedTexts.remove(window);
    });
    connect(&windows, &ShellWindows::caretPlaced, this,
            [this](quint32 window, bool isAfterWord) { m_reportedTexts[window] = WordEnd(isAfterWord); });
    connect(&keyboard, &X11Keyboard::pasted, this,
            [this](quint32 window, const QString& text) { m_reportedTexts[window].paste(text); });
    connect(&windows, &ShellWindows::targetClicked, this,
            [this](quint32 window, ShellWindows::Target target, TimePoint moment) {
                using enum ShellWindows::Target;
                if (target == page)
                    m_lastMovesElsewhere[window] = moment;
                else
                    noteSelection(window, target == tool ? Effect::restores : Effect::deselects, moment);
            });
    connect(&windows, &ShellWindows::maybeSelected, this,
            [this](quint32 window, TimePoint moment) { noteSelection(window, Effect::selects, moment); });
}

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
    const PossibleSelection selection = m_selections.value(window);
    return selection.isGone ? TimePoint() : selection.made;
}

UserActivity::TimePoint GnomeActivity::lastMoveAround(const Application& application)
{
    constexpr quint32 desktop = 0;
    return std::max({lastMoveIn(application), m_lastMovesElsewhere.value(application.window), lastClicked(desktop)});
}

UserActivity::TimePoint GnomeActivity::lastInputIn(const Application& window)
{
    return std::max(lastTypedIn(window.window), lastMoveIn(window));
}

bool GnomeActivity::isAfterWord(const Application& application)
{
    return application.kind != ApplicationKind::terminal && m_reportedTexts.value(application.window).needsSpace();
}

void GnomeActivity::noteOwnKeys(bool arePending)
{
    // The extension only reports the key that isn't a modifier, which can take this long on a busy computer.
    constexpr auto patience = 1s;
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
    if (purpose == copy)
        return;
    m_lastTyped = m_lastTypedIn[window] = moment;
    const bool isSelecting = purpose == select || purpose == selectBack;
    const bool isEditing = purpose == text || purpose == paste || purpose == move;
    noteSelection(window, isSelecting ? Effect::selects : isEditing ? Effect::deselects : Effect::restores, moment);
    if (purpose == undo)
        m_reportedTexts[window].undo();
    else
        m_reportedTexts.remove(window);
    if (purpose == tab || purpose == field)
        m_lastFieldSwitches[window] = moment;
    if (purpose != text && purpose != paste && purpose != undo)
        m_lastMoves[window] = moment;
}
