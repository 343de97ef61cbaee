#include "platform/linux/LinuxNotifier.h"

#include "base/process/Process.h"
#include "platform/linux/BusCall.h"

#include <algorithm>
#include <QDBusArgument>
#include <QDBusConnectionInterface>
#include <QDBusVariant>
#include <QGuiApplication>
#include <QIcon>

using namespace Qt::StringLiterals;

namespace {

const QString name = u"org.freedesktop.Notifications"_s;
const QString path = u"/org/freedesktop/Notifications"_s;

Task<QVariant> call(QString method, QVariantList arguments)
{
    return callOnBus(QDBusConnection::sessionBus(), QDBusMessage::createMethodCall(name, path, name, method),
                     arguments);
}

/// The program's icon in the format of the "image-data" hint.
QVariant picture()
{
    const QImage image = QGuiApplication::windowIcon().pixmap(64).toImage().convertToFormat(QImage::Format_RGBA8888);
    QDBusArgument data;
    data.beginStructure();
    data << image.width() << image.height() << int(image.bytesPerLine()) << true << 8 << 4
         << QByteArray(reinterpret_cast<const char*>(image.constBits()), image.sizeInBytes());
    data.endStructure();
    return QVariant::fromValue(data);
}

// Plasma, Xfce, and GNOME each have their own Do Not Disturb switch.

Task<bool> isInhibited()
{
    co_return co_await propertyOnBus(QDBusConnection::sessionBus(), name, path, name, u"Inhibited"_s) == QVariant(true);
}

Task<bool> isEnabledInXfconf()
{
    const QString server = u"org.xfce.Xfconf"_s;
    const QDBusMessage get = QDBusMessage::createMethodCall(server, u"/org/xfce/Xfconf"_s, server, u"GetProperty"_s);
    const QVariant isOn =
        co_await callOnBus(QDBusConnection::sessionBus(), get, {u"xfce4-notifyd"_s, u"/do-not-disturb"_s});
    co_return isOn.value<QDBusVariant>().variant() == QVariant(true);
}

Task<bool> areBannersOff()
{
    const ProcessCommand command{u"gsettings"_s, {u"get"_s, u"org.gnome.desktop.notifications"_s, u"show-banners"_s}};
    co_return (co_await runProcess(command, {.limit = 10s})).output.trimmed() == "false";
}

struct Switch
{
    QStringView desktop; ///< as in XDG_CURRENT_DESKTOP
    Task<bool> (*isOn)();
};

constexpr Switch switches[] = {{u"KDE", isInhibited}, {u"XFCE", isEnabledInXfconf}, {u"GNOME", areBannersOff}};

} // namespace

std::unique_ptr<Notifier> Notifier::forThisDesktop()
{
    return std::make_unique<LinuxNotifier>();
}

LinuxNotifier::LinuxNotifier()
{
    QDBusConnection bus = QDBusConnection::sessionBus();
    bus.connect(name, path, name, u"ActionInvoked"_s, this, SLOT(actionInvoked(uint)));
    bus.connect(name, path, name, u"NotificationClosed"_s, this, SLOT(notificationClosed(uint)));
}

bool LinuxNotifier::isAvailable() const
{
    QDBusConnectionInterface* bus = QDBusConnection::sessionBus().interface();
    return bus && (bus->isServiceRegistered(name) || bus->activatableServiceNames().value().contains(name));
}

Task<bool> LinuxNotifier::isDoNotDisturbOn()
{
    // Only ask the current desktop: a setting from another one stays stored, and would silence this one forever.
    const QStringList desktops = qEnvironmentVariable("XDG_CURRENT_DESKTOP").split(u':');
    const auto isRunning = [&](const Switch& each) { return desktops.contains(each.desktop, Qt::CaseInsensitive); };
    const bool isKnown = std::ranges::any_of(switches, isRunning);
    for (const Switch& each : switches) {
        try {
            if ((!isKnown || isRunning(each)) && co_await each.isOn())
                co_return true;
        } catch (const Error&) { // this desktop doesn't have the switch
        }
    }
    co_return false;
}

Task<> LinuxNotifier::show(QString title, QString body, std::function<void()> clicked, Sound sound)
{
    if (!isAvailable())
        co_return;
    const QVariant capabilities = co_await call(u"GetCapabilities"_s, {});
    if (capabilities.toStringList().contains("body-markup"_L1))
        body = body.toHtmlEscaped();
    // Xfce ignores actions without a name.
    const QStringList actions = clicked ? QStringList{u"default"_s, qtTrId("notification.open")} : QStringList{};
    const QString program = QGuiApplication::desktopFileName();
    QVariantMap hints{{u"desktop-entry"_s, program}};
    // Icon themes only have Quorin's icon if Quorin is installed.
    if (!QIcon::hasThemeIcon(program) && !QGuiApplication::windowIcon().isNull())
        hints[u"image-data"_s] = picture();
    if (sound == Sound::standard)
        hints[u"sound-name"_s] = u"dialog-information"_s; // exists in every sound theme
    const bool isAlarm = sound == Sound::alarm;
    if (isAlarm) {
        hints[u"sound-name"_s] = u"alarm-clock-elapsed"_s;
        hints[u"urgency"_s] = QVariant::fromValue(uchar(2)); // some desktops close other notifications after a while
    }
    const QVariant id =
        co_await call(u"Notify"_s, {u"Quorin"_s, 0U, program, title, body, actions, hints, isAlarm ? 0 : -1});
    if (clicked)
        m_clickHandlers.insert(id.toUInt(), std::move(clicked));
}

void LinuxNotifier::actionInvoked(uint id)
{
    // All programs receive this signal for all notifications, so it may be for another program's.
    if (const auto clicked = m_clickHandlers.take(id))
        clicked();
}

void LinuxNotifier::notificationClosed(uint id)
{
    m_clickHandlers.remove(id);
}
