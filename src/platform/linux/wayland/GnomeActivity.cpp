#include "platform/linux/wayland/GnomeActivity.h"

#include <algorithm>

GnomeActivity::GnomeActivity(ShellWindows& windows)
{
    connect(&windows, &ShellWindows::modifiersChanged, this, [this](uint held) { m_modifiers = held; });
    connect(&windows, &ShellWindows::typed, this, &GnomeActivity::noteKey);
    connect(&windows, &ShellWindows::clicked, this,
            [this](quint32 window, TimePoint moment) { m_clicked[window] = moment; });
    connect(&windows, &ShellWindows::used, this, [this](quint32 window, ShellWindows::Target target, TimePoint moment) {
        using enum ShellWindows::Target;
        CaretMoves& moves = m_moves[window];
        if (target == inText)
            moves.inText = moment;
        else if (target == behindText)
            moves.back = moment;
        else
            moves.click = moves.turn = moment;
    });
}

UserActivity::TimePoint GnomeActivity::lastWorkedIn(const Application& application)
{
    return std::max(m_typedIn.value(application.window), movesIn(application.window).placed(application));
}

void GnomeActivity::noteOwnKeys(bool areComing)
{
    // The extension only reports the key that isn't a modifier, which can take this long on a busy computer.
    constexpr auto patience = 1s;
    m_ownKeys += areComing ? 1 : 0;
    m_ownEnd = areComing ? TimePoint::max() : std::chrono::steady_clock::now() + patience;
}

void GnomeActivity::noteKey(quint32 window, ShellWindows::Purpose purpose, TimePoint moment)
{
    using enum ShellWindows::Purpose;
    if (moment > m_ownEnd)
        m_ownKeys = 0;
    if (m_ownKeys > 0) {
        --m_ownKeys;
        return;
    }
    m_key = moment;
    if (purpose == copy)
        return;
    m_typed = m_typedIn[window] = moment;
    CaretMoves& moves = m_moves[window];
    if (purpose == text)
        moves.field = moves.back;
    else if (purpose == move)
        moves.key = moment;
    else if (purpose == tab)
        moves.tab = moment;
    else
        moves.turn = moment;
}
