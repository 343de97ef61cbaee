/*
 * Derives the start and end of user activity, and the held modifiers, from events of the Wayland
 * compositor. Once the connection is ready, it binds the compositor's objects and asks for a
 * notification about pauses. Later events are told apart by the object IDs stored then, and become
 * signals or changes to the modifier bits.
 */
#include "platform/linux/activity/WaylandInputClock.h"

#include "base/Log.h"

#include <xcb/xproto.h>

using namespace Qt::StringLiterals;

namespace {
constexpr std::chrono::milliseconds idleTime = 100ms;
} // namespace

WaylandInputClock::WaylandInputClock()
{
    connect(&m_compositor, &WaylandConnection::ready, this, &WaylandInputClock::askForPauses);
    connect(&m_compositor, &WaylandConnection::received, this,
            [this](quint32 object, quint16 event, const QByteArray& arguments) {
                using Clock = std::chrono::steady_clock;
                // This event comes only after the whole pause, so the activity ended earlier: an
                // event at 1,100 ms means 1,000 ms.
                if (object == m_notification && event == 0) // idled
                    Q_EMIT activityEnded(Clock::now() - idleTime);
                else if (object == m_notification) // resumed
                    Q_EMIT activityStarted(Clock::now());
                else if (object == m_keyStates)
                    noteKeyState(WaylandConnection::numberAt(arguments, 0), WaylandConnection::numberAt(arguments, 4));
            });
}

void WaylandInputClock::noteKeyState(quint32 key, quint32 state)
{
    static const QHash<quint32, uint> modifiers{
        {3, XCB_MOD_MASK_1}, {4, XCB_MOD_MASK_CONTROL}, {5, XCB_MOD_MASK_SHIFT}, {6, XCB_MOD_MASK_4}};
    constexpr quint32 pressed = 3;
    const uint modifier = modifiers.value(key); // 0 for Caps Lock and the like
    const uint before = m_modifiers;
    // Any state other than `pressed` clears the bit. A key without a bit changes nothing.
    m_modifiers = state == pressed ? before | modifier : before & ~modifier;
    // With Ctrl and Shift held, releasing Shift leaves the bit for Ctrl, so the signal waits for
    // the second release.
    if (before && !m_modifiers)
        Q_EMIT modifiersReleased();
}

void WaylandInputClock::askForPauses()
{
    m_keyStates = m_compositor.bind("org_kde_kwin_keystate", 5).id; // older versions don't report modifiers
    constexpr quint32 newest = 2; // this version can report pauses even while a video plays
    const WaylandConnection::Object notifier = m_compositor.bind("ext_idle_notifier_v1", newest);
    // The key states are bound before this, so modifiers still work without the notifier.
    if (!notifier.id)
        return logLine(u"The compositor doesn't report when the user is idle"_s);
    const WaylandConnection::Object seat = m_compositor.bind("wl_seat");
    // The handler recognizes the answers by this ID, so it's stored before the request is sent.
    m_notification = m_compositor.newId();
    const quint16 request = notifier.version == newest ? 2 : 1; // get_input_idle_notification, get_idle_notification
    m_compositor.send(notifier.id, request,
                      WaylandConnection::number(m_notification) + WaylandConnection::number(quint32(idleTime.count())) +
                          WaylandConnection::number(seat.id));
}
