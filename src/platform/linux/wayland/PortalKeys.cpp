/*
 * Presses keys in the active window through a remote-control session of the desktop's portal. A
 * press waits for its turn and for the user's keys, gets a session through `prepare`, and hands
 * the keys to `send`, which turns them into single presses and releases. The remembered token
 * decides whether a press is tried at all. Asking, preparing and sending share `m_session`, whose
 * path is empty while no session is open.
 */
#include "platform/linux/wayland/PortalKeys.h"

#include "base/Error.h"
#include "base/Log.h"
#include "platform/KeyWatcher.h"
#include "platform/linux/activity/UserActivity.h"
#include "platform/linux/Session.h"
#include "platform/linux/wayland/Portal.h"
#include "platform/linux/wayland/ShellWindows.h"
#include "platform/linux/x11/X11Keyboard.h"
#include "platform/Workspace.h"

#include <algorithm>
#include <linux/input-event-codes.h>

using namespace Qt::StringLiterals;

namespace {
const QString portal = u"RemoteDesktop"_s;
const QString permission = u"keys"_s;
// X11 key codes are evdev codes plus 8, so the left Ctrl key is 29 in evdev and 37 in X11.
constexpr int x11Offset = 8;

bool staysOpen()
{
    return session() == Session::plasma;
}

/// The active window, and whether a password prompt receives its keys.
std::pair<quint32, bool> keyReceiver()
{
    return {Workspace::shared().frontmostApplication().value_or(Application()).window,
            ShellWindows::shared().isShellAsking()};
}
} // namespace

PortalKeys& PortalKeys::shared()
{
    static auto* const instance = new PortalKeys;
    return *instance;
}

PortalKeys::PortalKeys()
{
    // The session has ended with the portal, so there's nothing to close. With the empty path, the
    // next `prepare` opens a new one.
    connect(&Portal::shared(), &Portal::ended, this, [this] { m_session = {}; });
}

bool PortalKeys::isAllowed() const
{
    return !Portal::shared().remembered(permission).isEmpty();
}

Task<bool> PortalKeys::ask()
{
    // Presses take turns with this, because both use `m_session`.
    const OneAtATime::Turn turn = co_await m_turns.turn();
    const bool isGranted = co_await open();
    if (!staysOpen())
        close();
    // The desktop can grant a session without returning a token. Then the permission isn't
    // permanent, and the result is false.
    co_return isAllowed() && isGranted;
}

void PortalKeys::prepare()
{
    // The flag is exchanged last, so it's only set if an opening really starts.
    // `openWithoutAsking` resets it.
    if (isAllowed() && !isOpen() && !std::exchange(m_isOpening, true))
        start(openWithoutAsking(), "getting ready to press keys");
}

Task<> PortalKeys::keysReleased()
{
    KeyWatcher& watcher = KeyWatcher::shared();
    do {
        while (watcher.isHoldKeyDown())
            co_await happened(&watcher, &KeyWatcher::changed, forever);
        co_await UserActivity::shared().modifiersReleased();
    } while (watcher.isHoldKeyDown()); // in the meantime, they may have pressed the next chord
}

Task<bool> PortalKeys::pressAndRelease(QList<quint32> keys, bool waits)
{
    if (!isAllowed()) // the desktop may be asking for the permission right now
        co_return false;
    // Remember the receiver before the first wait. If the user switches windows during any of the
    // waits, the keys must not go to the new window.
    const auto receiver = keyReceiver();
    const OneAtATime::Turn turn = co_await m_turns.turn();
    for (;;) {
        if (waits)
            co_await keysReleased();
        const auto modifiers = [] { return UserActivity::shared().modifiers().value_or(0); };
        // Some desktops report modifiers that nobody holds anymore, and also the one that Quorin presses.
        const uint ignored = modifiers() | (keys.first() == KEY_LEFTCTRL ? XCB_MOD_MASK_CONTROL : XCB_MOD_MASK_SHIFT);
        // This belongs in the loop, because a disturbed `send` may have used up the session. If an
        // earlier call is still opening one, the wait below is for that one.
        prepare();
        if (m_isOpening)
            co_await happened(this, &PortalKeys::opened, 10s);
        // KDE's editor ignores keys that arrive right after its window has become active.
        while (ShellWindows::shared().hasJustSwitched())
            co_await sleepFor(5ms);
        if (!isOpen() || keyReceiver() != receiver)
            co_return false;
        // With Ctrl+V, Ctrl is ignored, but if the user presses Alt after `ignored` was
        // calculated, that counts as a disturbance.
        const std::optional<bool> isSent = co_await send(keys, [&] {
            return KeyWatcher::shared().isHoldKeyDown() || (modifiers() & ~ignored) || keyReceiver() != receiver;
        });
        // Nothing means that the user disturbed it before the main key, so wait for the release
        // and try again. True and false are final.
        if (isSent || !waits)
            co_return isSent.value_or(false);
    }
}

Task<std::optional<bool>> PortalKeys::send(QList<quint32> keys, std::function<bool()> isDisturbed)
{
    // Check this before taking the session, so that it's still there for the next attempt.
    if (isDisturbed())
        co_return std::nullopt;
    // If the session is only for these keys, take it out of `m_session`, so that neither the timer
    // in `openWithoutAsking` nor another press touches it.
    const QDBusObjectPath session = staysOpen() ? m_session : std::exchange(m_session, {});
    // Only the first of several keys is held. A single key is pressed without a modifier.
    const qsizetype modifiers = keys.size() > 1 ? 1 : 0;
    for (qsizetype key = modifiers; key < keys.size(); ++key)
        UserActivity::shared().noteOwnKeys(true);
    std::deque<std::pair<quint8, bool>> steps; // with X11 key codes
    for (const quint32 key : keys) {
        steps.emplace_back(key + x11Offset, true);
        steps.emplace_back(key + x11Offset, false);
    }
    // For Ctrl and V, the steps are Ctrl down, Ctrl up, V down, V up. Moving the second one to the
    // end gives Ctrl down, V down, V up, Ctrl up.
    if (modifiers > 0) // keep it pressed until the end
        std::rotate(steps.begin() + 1, steps.begin() + 2, steps.end());
    // The colons are necessary, because the local variable hides the function. Announce the keys
    // before the first call, as they may arrive while it's still being awaited.
    if (::session() == Session::plasma)
        X11Keyboard::shared().expectOwnKeys(steps);
    std::optional<bool> isSent = true;
    try {
        // Wait for each call, because the desktop may handle simultaneous calls in any order.
        for (std::size_t step = 0; step < steps.size(); ++step) {
            // This is the last moment to stop: the modifier is down, but the main key isn't. For
            // Ctrl and V, it jumps from step 1 to step 3.
            if (step == 1 && modifiers > 0 && isDisturbed()) {
                isSent.reset();
                step = steps.size() - 1; // only release the modifier
            }
            const auto [key, isPressed] = steps[step];
            co_await Portal::shared().call(
                portal, u"NotifyKeyboardKeycode"_s,
                {QVariant::fromValue(session), QVariantMap(), key - x11Offset, uint(isPressed)});
        }
    } catch (const Error& error) {
        logLine(u"The desktop didn't press a key: "_s + error.message());
        isSent = false;
    }
    if (!staysOpen())
        Portal::shared().close(session);
    UserActivity::shared().noteOwnKeys(false);
    co_return isSent;
}

Task<> PortalKeys::openWithoutAsking()
{
    // If the desktop has lost the permission, forget the token, too. Then `isAllowed` returns
    // false until the user is asked again.
    if (co_await Portal::shared().hasPermission(u"remote-desktop"_s, Portal::shared().remembered(permission)))
        co_await open();
    else
        setPermission({});
    // Reset this after a failure as well, or `prepare` would never try again.
    m_isOpening = false;
    Q_EMIT opened();
    if (isOpen() && !staysOpen()) {
        // Close the session if no press has used it within a second. By then, `m_session` may be a
        // newer session, which has its own timer, so compare the paths.
        callAfter(1s, this, [this, unused = m_session] {
            if (m_session == unused)
                close();
        });
    }
}

Task<bool> PortalKeys::open()
{
    constexpr uint keyboard = 1;
    constexpr uint untilRevoked = 2;
    Portal& desktop = Portal::shared();
    QDBusObjectPath session;
    try {
        session = co_await desktop.openSession(portal);
        QVariantMap options{{u"types"_s, keyboard}, {u"persist_mode"_s, untilRevoked}};
        if (isAllowed())
            options.insert(u"restore_token"_s, desktop.remembered(permission));
        const QVariantList arguments{QVariant::fromValue(session)};
        if (!session.path().isEmpty() &&
            (co_await desktop.ask(portal, u"SelectDevices"_s, arguments, options)).isGranted) {
            const Portal::Answer answer =
                co_await desktop.ask(portal, u"Start"_s, arguments + QVariantList{QString()}, {});
            if (answer.isGranted)
                m_session = session;
            // Each answer replaces the token, and one without a token removes the permission. If
            // the desktop has merely failed, the old token stays.
            if (answer.isGranted || answer.isRefused)
                setPermission(answer.results.value(u"restore_token"_s).toString());
        }
    } catch (const Error& error) {
        logLine(u"The desktop doesn't let programs press keys: "_s + error.message());
    }
    // The desktop has the session since `openSession`, even if it was never started.
    if (!isOpen() && !session.path().isEmpty())
        desktop.close(session);
    co_return isOpen();
}

void PortalKeys::close()
{
    if (isOpen())
        Portal::shared().close(std::exchange(m_session, {}));
}

void PortalKeys::setPermission(const QString& token)
{
    const bool wasAllowed = isAllowed();
    Portal::shared().remember(permission, token);
    // Replacing one token with another isn't a change, only getting the first or losing the last.
    if (isAllowed() != wasAllowed)
        Q_EMIT changed();
}
