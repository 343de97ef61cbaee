/*
 * Finds services and their addresses by calling the Avahi daemon over D-Bus. `browse` prepares a
 * browser in the daemon, connects its signals to a `DiscoveredServices` object, starts it, and
 * then waits until it's stopped or the daemon leaves the bus. `DiscoveredServices` counts the
 * reports for each name, reads the record of a new service, and passes the whole list to the
 * listener after a change. `resolve` is independent of this and looks up a single service.
 */
#include "platform/linux/network/AvahiBrowser.h"

#include "base/Error.h"
#include "platform/linux/BusCall.h"

#include <QDBusArgument>
#include <QDBusObjectPath>
#include <QDBusServiceWatcher>
#include <QPointer>

using namespace Qt::StringLiterals;

namespace {

const QString avahi = u"org.freedesktop.Avahi"_s;
const QString serverInterface = u"org.freedesktop.Avahi.Server2"_s;
const QString browserInterface = u"org.freedesktop.Avahi.ServiceBrowser"_s;

// Sent to the daemon as integers, so the order matters: counting on from -1, `ipv4` is 0 and
// `ipv6` is 1.
enum Protocol { any = -1, ipv4, ipv6 };
constexpr int anyInterface = -1;

struct Resolved
{
    QString address;
    NetworkService service;
};

QDBusMessage serverMethod(const QString& name)
{
    return QDBusMessage::createMethodCall(avahi, u"/"_s, serverInterface, name);
}

/// Uses the protocol whose address is wanted, because computers don't announce their IPv4 address over IPv6.
Task<Resolved> resolveService(QDBusConnection bus, QString name, QString type, Protocol protocol)
{
    // The address, the port and the TXT record are at positions 7 to 9 of the reply. If it's
    // shorter, `value` returns an invalid QVariant, which becomes an empty address or port 0.
    const QVariantList results =
        co_await callForResults(bus, serverMethod(u"ResolveService"_s),
                                {anyInterface, int(protocol), name, type, u"local"_s, int(protocol), 0U});
    co_return Resolved{results.value(7).toString(),
                       {name, type, quint16(results.value(8).toUInt()), qdbus_cast<QByteArrayList>(results.value(9))}};
}

/// The services that one of the daemon's browsers has reported. It reports each service once per interface and
/// protocol.
class DiscoveredServices : public QObject
{
    Q_OBJECT

public:
    DiscoveredServices(const QDBusConnection& bus, ServiceBrowser::Listener listener, std::stop_token stop)
        : m_bus(bus), m_listener(std::move(listener)), m_stop(std::move(stop))
    {
    }

public Q_SLOTS:
    void add(int, int, const QString& name, const QString& type)
    {
        // A service on two interfaces with two protocols is reported four times, but only the
        // first report starts a lookup.
        if (++m_counts[name] == 1)
            start(describe(name, type), "reading a service's record");
    }

    void remove(int, int, const QString& name)
    {
        // The service is still reachable another way until the last of its reports is withdrawn:
        // after four reports, the first three removals change nothing in the list.
        if (--m_counts[name] > 0)
            return;
        m_counts.remove(name);
        m_services.remove(name);
        announce();
    }

private:
    // Takes the strings by value, because the arguments of the signal don't outlive the first
    // suspension.
    Task<> describe(QString name, QString type)
    {
        // This object is a local variable of `browse`, which may end while the daemon is still
        // resolving the name.
        const QPointer self = this;
        NetworkService service{.name = name, .type = type};
        try {
            service = (co_await resolveService(m_bus, name, type, any)).service;
        } catch (const Error&) {
            // list it without its TXT record
        }
        // Check `self` first, because the members are gone if it's null. The service may also have
        // been removed during the lookup, and inserting it now would bring it back with no report
        // behind it.
        if (self && m_counts.contains(name)) {
            m_services.insert(name, service);
            announce();
        }
    }

    // Passes the complete list, sorted by name because it comes from a QMap. After a stop, the
    // listener isn't called again, even if a lookup finishes late.
    void announce()
    {
        if (!m_stop.stop_requested())
            m_listener(m_services.values());
    }

    QDBusConnection m_bus;
    ServiceBrowser::Listener m_listener;
    std::stop_token m_stop;
    QMap<QString, int> m_counts;
    QMap<QString, NetworkService> m_services;
};

} // namespace

std::unique_ptr<ServiceBrowser> ServiceBrowser::forThisDesktop()
{
    return std::make_unique<AvahiBrowser>(QDBusConnection::systemBus());
}

Task<> AvahiBrowser::browse(QString type, Listener listener, std::stop_token stop)
{
    QDBusServiceWatcher daemon(avahi, m_bus);
    // The browser reports nothing before it's started, so no signal is missed.
    const QVariant reply = co_await callOnBus(m_bus, serverMethod(u"ServiceBrowserPrepare"_s),
                                              {anyInterface, int(any), type, u"local"_s, 0U});
    const QString path = reply.value<QDBusObjectPath>().path();
    const auto method = [&](const QString& name) {
        return QDBusMessage::createMethodCall(avahi, path, browserInterface, name);
    };
    DiscoveredServices discovered(m_bus, std::move(listener), stop);
    // The slots take only the leading arguments of the signals, which Qt allows. Both signals must
    // be connected before the call of `Start`.
    m_bus.connect(avahi, path, browserInterface, u"ItemNew"_s, &discovered, SLOT(add(int, int, QString, QString)));
    m_bus.connect(avahi, path, browserInterface, u"ItemRemove"_s, &discovered, SLOT(remove(int, int, QString)));
    co_await callOnBus(m_bus, method(u"Start"_s), {});

    while (!stop.stop_requested()) {
        // If the daemon is gone, so is its browser, and the exception skips the call that frees
        // it.
        if (co_await happened(&daemon, &QDBusServiceWatcher::serviceUnregistered, forever, stop))
            throw Error(u"The Avahi daemon has stopped."_s);
    }
    m_bus.send(method(u"Free"_s));
}

Task<std::optional<ServiceAddress>> AvahiBrowser::resolve(QString name, QString type)
{
    // Ask for both addresses at once: if the other computer has no address of one kind, the daemon needs seconds to
    // give up.
    Task<Resolved> resolvedIpv4 = resolveService(m_bus, name, type, ipv4);
    Task<Resolved> resolvedIpv6 = resolveService(m_bus, name, type, ipv6);
    try {
        // IPv4 wins if both succeed. The IPv6 result is only looked at after an error.
        const Resolved resolved = co_await std::move(resolvedIpv4);
        co_return ServiceAddress{resolved.address, resolved.service.port};
    } catch (const Error&) {
        // try IPv6 instead
    }
    // If this fails too, the error goes to the caller. An empty result instead means that the
    // service was found, but without a usable address.
    const Resolved resolved = co_await std::move(resolvedIpv6);
    if (resolved.address.startsWith("fe80:"_L1)) // a link-local address is useless without its zone
        co_return std::nullopt;
    co_return ServiceAddress{resolved.address, resolved.service.port};
}

#include "AvahiBrowser.moc"
