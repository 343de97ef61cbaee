/*
 * Publishes one DNS-SD service over the system bus: creates an entry group in the Avahi daemon,
 * adds the service to it and commits it. `advertise` stores the service, and `republish` drops the
 * old group and starts the coroutine `publish`. The same path is taken when the daemon appears on
 * the bus or reports a name collision. `freeGroup` also stops a `publish` that is still under way,
 * so that an older run gives way to the newer one.
 */
#include "platform/linux/network/AvahiAdvertiser.h"

#include "base/Error.h"
#include "base/Log.h"
#include "base/text/Text.h"
#include "platform/linux/BusCall.h"

#include <QDBusMetaType>
#include <QDBusObjectPath>

using namespace Qt::StringLiterals;

namespace {

const QString avahi = u"org.freedesktop.Avahi"_s;
const QString serverInterface = u"org.freedesktop.Avahi.Server"_s;
const QString groupInterface = u"org.freedesktop.Avahi.EntryGroup"_s;
constexpr int unspecified = -1; // all interfaces and protocols
constexpr int collisionState = 3;
constexpr int maxNameNumber = 20;

QDBusMessage groupMethod(const QString& group, const QString& name)
{
    return QDBusMessage::createMethodCall(avahi, group, groupInterface, name);
}

/// "Desk", "Desk #2", and so on, within the 63 bytes of a DNS label.
QString serviceLabel(QString name, int number)
{
    // The first number adds no suffix, so the plain name is tried first.
    const QString suffix = number > 1 ? u" #%1"_s.arg(number) : QString();
    // The limit counts bytes of UTF-8, but whole characters are removed, so that none is cut in
    // two. " #2" takes 3 bytes and leaves 60 for the name.
    while ((name + suffix).toUtf8().size() > 63)
        name = firstCharacters(name, characterCount(name) - 1);
    return name + suffix;
}

} // namespace

std::unique_ptr<ServiceAdvertiser> ServiceAdvertiser::forThisDesktop()
{
    return std::make_unique<AvahiAdvertiser>(QDBusConnection::systemBus());
}

AvahiAdvertiser::AvahiAdvertiser(const QDBusConnection& bus) : m_bus(bus), m_daemonWatcher(avahi, bus)
{
    // Qt can only send a list of byte arrays in a QVariant once the type is registered. `publish`
    // needs this for the TXT record.
    qDBusRegisterMetaType<QByteArrayList>();
    connect(&m_daemonWatcher, &QDBusServiceWatcher::serviceRegistered, this, &AvahiAdvertiser::republish);
}

void AvahiAdvertiser::advertise(NetworkService service)
{
    m_service = std::move(service);
    // A new service starts with its plain name, even if the last one had to be numbered.
    m_nameNumber = 1;
    republish();
}

void AvahiAdvertiser::withdraw()
{
    m_service.reset();
    freeGroup();
}

void AvahiAdvertiser::groupStateChanged(int state)
{
    if (state != collisionState)
        return;
    // Raise the number first, or the name that has just collided would be published again. After
    // "Desk" comes "Desk #2".
    ++m_nameNumber;
    republish();
}

void AvahiAdvertiser::republish()
{
    freeGroup();
    if (m_service)
        start(publish(*m_service, m_publishingStop.get_token()), "advertising a service");
}

// Takes a copy of the service, because `m_service` may be replaced or reset while this waits for
// the daemon.
Task<> AvahiAdvertiser::publish(NetworkService service, std::stop_token stop)
{
    try {
        const QVariant path = co_await callOnBus(
            m_bus, QDBusMessage::createMethodCall(avahi, u"/"_s, serverInterface, u"EntryGroupNew"_s), {});
        const QString group = path.value<QDBusObjectPath>().path();
        // `freeGroup` can't have freed this group, because its path wasn't known until now.
        if (stop.stop_requested()) {
            m_bus.send(groupMethod(group, u"Free"_s));
            co_return;
        }
        m_groupPath = group;
        // Connected before the commit, so that a collision reported right after it isn't missed.
        m_bus.connect(avahi, group, groupInterface, u"StateChanged"_s, this, SLOT(groupStateChanged(int)));
        // If another computer uses the name, the daemon finds out later and reports a state. If a program on this
        // computer uses the name, the call fails.
        for (;; ++m_nameNumber) {
            try {
                co_await callOnBus(m_bus, groupMethod(group, u"AddService"_s),
                                   {unspecified, unspecified, 0U, serviceLabel(service.name, m_nameNumber),
                                    service.type, QString(), QString(), QVariant::fromValue(service.port),
                                    QVariant::fromValue(service.text)});
                break;
            } catch (const Error&) {
                // After a stop, the number belongs to the newer run and must not be raised here.
                // Otherwise, "Desk #20" is the last attempt.
                if (stop.stop_requested() || m_nameNumber >= maxNameNumber)
                    throw;
            }
        }
        co_await callOnBus(m_bus, groupMethod(group, u"Commit"_s), {});
    } catch (const Error& error) {
        // After a stop, the group may already be freed, so a failed call says nothing about the
        // current service.
        if (!stop.stop_requested())
            logLine(u"The service isn't advertised: "_s + error.message());
    }
}

void AvahiAdvertiser::freeGroup()
{
    // The old run is told to stop, and a fresh source takes its place, because a stop source can't
    // be reset for the next run.
    std::exchange(m_publishingStop, {}).request_stop();
    if (m_groupPath.isEmpty())
        return;
    m_bus.disconnect(avahi, m_groupPath, groupInterface, u"StateChanged"_s, this, SLOT(groupStateChanged(int)));
    // Clears the path while sending, so that a second call doesn't free the group again.
    m_bus.send(groupMethod(std::exchange(m_groupPath, {}), u"Free"_s));
}
