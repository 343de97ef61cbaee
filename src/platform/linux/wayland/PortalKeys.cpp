#include "platform/linux/wayland/PortalKeys.h"

#include "base/Error.h"
#include "base/Log.h"
#include "platform/linux/wayland/Portal.h"
#include "platform/linux/wayland/UserActivity.h"

using namespace Qt::StringLiterals;

namespace {
const QString portal = u"RemoteDesktop"_s;
const QString permission = u"keys"_s;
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
    const QDBusObjectPath session = co_await open({});
    if (session.path().isEmpty())
        co_return false;
    Portal::shared().close(session);
    co_return isAllowed();
}

Task<bool> PortalKeys::strike(QList<quint32> keys)
{
    const OneAtATime::Turn turn = co_await m_turns.turn();
    if (!isAllowed())
        co_return false;
    // Whoever has taken the permission back is not asked again in the midst of their work.
    std::stop_source asked;
    QObject scope;
    callAfter(2s, &scope, [&asked] { asked.request_stop(); });
    const QDBusObjectPath session = co_await open(asked.get_token());
    if (session.path().isEmpty())
        co_return false;
    UserActivity::shared().beginOwn();
    std::vector<Task<QVariantList>> presses;
    const auto press = [&](quint32 key, bool isPressed) {
        presses.push_back(
            Portal::shared().call(portal, u"NotifyKeyboardKeycode"_s,
                                  {QVariant::fromValue(session), QVariantMap(), int(key), uint(isPressed)}));
    };
    for (const quint32 key : keys)
        press(key, true);
    for (qsizetype last = keys.size(); last-- > 0;)
        press(keys[last], false);
    bool isSent = true;
    try {
        for (Task<QVariantList>& sent : presses)
            co_await sent;
    } catch (const Error& error) {
        logLine(u"The desktop didn't press a key: "_s + error.message());
        isSent = false;
    }
    Portal::shared().close(session);
    UserActivity::shared().endOwn(50ms);
    co_return isSent;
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
