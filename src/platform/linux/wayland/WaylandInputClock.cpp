#include "platform/linux/wayland/WaylandInputClock.h"

#include "base/Log.h"

#include <QDir>
#include <sys/socket.h>
#include <sys/un.h>
#include <unistd.h>

using namespace Qt::StringLiterals;

namespace {
using Clock = std::chrono::steady_clock;

constexpr std::chrono::milliseconds stillness = 100ms;

/// The IDs of objects on this connection, in the order of their creation.
enum Object : quint32 { display = 1, registry, allOffers, seat, notifier, notification };

QByteArray number(quint32 value)
{
    return {reinterpret_cast<const char*>(&value), sizeof value};
}

quint32 numberAt(const QByteArray& data, qsizetype position)
{
    quint32 value = 0;
    if (position + qsizetype(sizeof value) <= data.size())
        memcpy(&value, data.constData() + position, sizeof value);
    return value;
}

/// A string ends with a zero, and is padded to a multiple of four bytes.
QByteArray text(const QByteArray& value)
{
    return number(quint32(value.size() + 1)) + value + QByteArray(4 - value.size() % 4, '\0');
}

int connectToCompositor()
{
    const QString name = qEnvironmentVariable("WAYLAND_DISPLAY", u"wayland-0"_s);
    const QByteArray path = QDir(qEnvironmentVariable("XDG_RUNTIME_DIR")).filePath(name).toLocal8Bit();
    sockaddr_un address{.sun_family = AF_UNIX, .sun_path = {}};
    const int line = socket(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC, 0);
    if (line < 0 || path.size() >= qsizetype(sizeof address.sun_path))
        return line;
    memcpy(address.sun_path, path.constData(), size_t(path.size()));
    if (connect(line, reinterpret_cast<const sockaddr*>(&address), sizeof address) == 0)
        return line;
    ::close(line);
    return -1;
}
} // namespace

WaylandInputClock::WaylandInputClock() : m_socket(connectToCompositor())
{
    if (m_socket < 0)
        return;
    m_notifier = std::make_unique<QSocketNotifier>(m_socket, QSocketNotifier::Read);
    connect(m_notifier.get(), &QSocketNotifier::activated, this, &WaylandInputClock::read);
    send(display, 1, number(registry));  // get_registry
    send(display, 0, number(allOffers)); // sync, which is answered after them
}

void WaylandInputClock::askForPauses()
{
    const Offer offer = m_offers.value("ext_idle_notifier_v1");
    if (offer.number == 0)
        return logLine(u"The compositor doesn't tell when the user is idle"_s);
    constexpr quint32 newest = 2; // it can report pauses even while a video plays
    const quint32 version = std::min(offer.version, newest);
    bind("wl_seat", 1, seat);
    bind("ext_idle_notifier_v1", version, notifier);
    const quint16 request = version == newest ? 2 : 1; // get_input_idle_notification, get_idle_notification
    send(notifier, request, number(notification) + number(quint32(stillness.count())) + number(seat));
}

WaylandInputClock::~WaylandInputClock()
{
    close();
}

void WaylandInputClock::close()
{
    m_notifier.reset();
    if (m_socket >= 0)
        ::close(std::exchange(m_socket, -1));
}

void WaylandInputClock::bind(const QByteArray& interface, quint32 version, quint32 object)
{
    send(registry, 0, number(m_offers[interface].number) + text(interface) + number(version) + number(object));
}

void WaylandInputClock::send(quint32 object, quint16 request, const QByteArray& arguments)
{
    constexpr quint32 head = 8;
    const QByteArray message = number(object) + number((head + quint32(arguments.size())) << 16 | request) + arguments;
    if (m_socket >= 0 && ::send(m_socket, message.constData(), size_t(message.size()), MSG_NOSIGNAL) != message.size())
        close();
}

void WaylandInputClock::read()
{
    char data[4096];
    const ssize_t size = recv(m_socket, data, sizeof data, MSG_DONTWAIT);
    if (size <= 0) {
        if (size == 0 || (errno != EAGAIN && errno != EINTR))
            close();
        return;
    }
    m_received.append(data, size);
    constexpr qsizetype head = 8;
    for (;;) {
        const quint32 second = numberAt(m_received, 4);
        const qsizetype length = second >> 16;
        if (length < head || length > m_received.size())
            return;
        const QByteArray message = m_received.first(length);
        m_received.remove(0, length);
        handle(numberAt(message, 0), quint16(second), message.sliced(head));
    }
}

void WaylandInputClock::handle(quint32 object, quint16 event, const QByteArray& arguments)
{
    if (object == registry && event == 0) { // global: number, interface, version
        const quint32 length = numberAt(arguments, 4);
        m_offers.insert(arguments.mid(8, length - 1),
                        {.number = numberAt(arguments, 0), .version = numberAt(arguments, arguments.size() - 4)});
    } else if (object == allOffers) { // done
        askForPauses();
    } else if (object == notification && event == 0) { // idled
        Q_EMIT ended(Clock::now() - stillness);
    } else if (object == notification) { // resumed
        Q_EMIT begun(Clock::now());
    } else if (object == display && event == 0) { // error
        logLine(u"The compositor has ended the line that tells when the user is idle"_s);
        close();
    }
}
