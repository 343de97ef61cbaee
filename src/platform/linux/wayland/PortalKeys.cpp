#include "platform/linux/wayland/PortalKeys.h"

#include "base/Error.h"
#include "base/Log.h"
#include "platform/linux/Session.h"
#include "platform/linux/wayland/Portal.h"
#include "platform/linux/wayland/UserActivity.h"
#include "platform/linux/x11/X11Keyboard.h"

using namespace Qt::StringLiterals;

namespace {
const QString portal = u"RemoteDesktop"_s;
const QString permission = u"keys"_s;
constexpr int x11Offset = 8;
} // namespace

PortalKeys& PortalKeys::shared()
{
    static auto* const instance = new PortalKeys;
    return *instance;
}

bool PortalKeys::isAllowed() const
{
    return !Portal::shared().remembered(permission).isEmpty();
}

Task<bool> PortalKeys::ask()
{
    const OneAtATime::Turn turn = co_await m_turns.turn();
    const QDBusObjectPath session = co_await open();
    if (session.path().isEmpty())
        co_return false;
    Portal::shared().close(session);
    co_return isAllowed();
}

void PortalKeys::prepare()
{
    if (isAllowed())
        start(openAhead(), "getting ready to press keys");
}

Task<> PortalKeys::openAhead()
{
    const OneAtATime::Turn turn = co_await m_turns.turn();
    if (m_ready.path().isEmpty())
        m_ready = co_await openUnasked();
    callAfter(1s, this, [this, session = m_ready] {
        if (!session.path().isEmpty() && m_ready == session)
            Portal::shared().close(std::exchange(m_ready, {}));
    });
}

Task<bool> PortalKeys::strike(QList<quint32> keys)
{
    if (!isAllowed()) // the desktop may just be asking
        co_return false;
    // They would join in: GNOME lifts no key that the user holds.
    co_await UserActivity::shared().modifiersLeft();
    const OneAtATime::Turn turn = co_await m_turns.turn();
    const bool isReady = !m_ready.path().isEmpty();
    const QDBusObjectPath opened = isReady ? std::exchange(m_ready, {}) : co_await openUnasked();
    if (opened.path().isEmpty())
        co_return false;
    UserActivity::shared().noteOwnKeys(true);
    std::deque<std::pair<quint8, bool>> steps; // by their X11 codes
    for (const quint32 key : keys)
        steps.emplace_back(key + x11Offset, true);
    for (qsizetype last = keys.size(); last-- > 0;)
        steps.emplace_back(keys[last] + x11Offset, false);
    if (session() == Session::plasma)
        X11Keyboard::shared().expect(steps);
    bool isSent = true;
    try {
        // One after the other: the desktop takes calls that come together in any order.
        for (const auto& [key, isPressed] : steps)
            co_await Portal::shared().call(
                portal, u"NotifyKeyboardKeycode"_s,
                {QVariant::fromValue(opened), QVariantMap(), key - x11Offset, uint(isPressed)});
    } catch (const Error& error) {
        logLine(u"The desktop didn't press a key: "_s + error.message());
        isSent = false;
    }
    Portal::shared().close(opened);
    UserActivity::shared().noteOwnKeys(false);
    co_return isSent;
}

Task<QDBusObjectPath> PortalKeys::openUnasked()
{
    // Whoever has taken the permission back is not asked again in the midst of their work.
    std::stop_source asked;
    QObject scope;
    callAfter(3s, &scope, [&asked] { asked.request_stop(); });
    co_return co_await open(asked.get_token());
}

Task<QDBusObjectPath> PortalKeys::open(std::stop_token stop)
{
    constexpr uint keyboard = 1;
    constexpr uint untilRevoked = 2;
    Portal& desktop = Portal::shared();
    const bool wasAllowed = isAllowed();
    QDBusObjectPath session;
    std::optional<QString> token; // nothing until somebody has decided
    try {
        session = co_await desktop.openSession(portal);
        QVariantMap wanted{{u"types"_s, keyboard}, {u"persist_mode"_s, untilRevoked}};
        if (wasAllowed)
            wanted.insert(u"restore_token"_s, desktop.remembered(permission));
        const QVariantList arguments{QVariant::fromValue(session)};
        if (!session.path().isEmpty() &&
            (co_await desktop.ask(portal, u"SelectDevices"_s, arguments, wanted)).isGranted)
            token = (co_await desktop.ask(portal, u"Start"_s, arguments + QVariantList{QString()}, {}, stop))
                        .results.value(u"restore_token"_s)
                        .toString();
    } catch (const Error& error) {
        logLine(u"The desktop lets no program press keys: "_s + error.message());
    }
    if (token)
        desktop.remember(permission, *token);
    if (isAllowed() != wasAllowed)
        Q_EMIT changed();
    if (token && !token->isEmpty())
        co_return session;
    if (!session.path().isEmpty())
        desktop.close(session);
    co_return QDBusObjectPath();
}
