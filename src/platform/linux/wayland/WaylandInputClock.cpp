#include "platform/linux/wayland/WaylandInputClock.h"

#include "base/Log.h"
#include "platform/linux/x11/X11Keyboard.h"

#include <poll.h>
#include <QDir>
#include <sys/socket.h>
#include <sys/un.h>
#include <unistd.h>

using namespace Qt::StringLiterals;

namespace {
using Clock = std::chrono::steady_clock;

/// Who hasn't moved for so long is still.
constexpr std::chrono::milliseconds stillness = 100ms;

/// Of this line, in the order in which they are made.
enum Object : quint32 { display = 1, registry, question, seat, notifier, notification };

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

/// Ends with a zero, and is filled up to a multiple of four bytes.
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
    send(display, 1, number(registry)); // get_registry
    if (!synchronize() || !m_offers.contains("wl_seat") || !m_offers.contains("ext_idle_notifier_v1")) {
        logLine(u"The compositor doesn't tell when the user is idle"_s);
        close();
        return;
    }
    bind("wl_seat", seat);
    bind("ext_idle_notifier_v1", notifier);
    send(notifier, 1,
         number(notification) + number(quint32(stillness.count())) + number(seat)); // get_idle_notification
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

std::optional<InputClock::TimePoint> WaylandInputClock::last()
{
    if (!synchronize())
        return std::nullopt;
    return m_still ? m_still : Clock::now();
}

std::optional<uint> WaylandInputClock::modifiers() const
{
    X11Keyboard& keyboard = X11Keyboard::shared();
    if (!keyboard.isAvailable())
        return std::nullopt;
    return uint(keyboard.isHeld({XKB_KEY_Shift_L, XKB_KEY_Shift_R, XKB_KEY_Control_L, XKB_KEY_Control_R, XKB_KEY_Alt_L,
                                 XKB_KEY_Super_L, XKB_KEY_Super_R}));
}

void WaylandInputClock::watch()
{
    if (std::exchange(m_isWatching, true) || m_still)
        return;
    // Who is moving something now tells of it again only after a pause.
    callAfter(stillness * 3 / 2, this, [this] {
        if (!m_still && std::exchange(m_isWatching, false))
            Q_EMIT moved();
    });
}

void WaylandInputClock::bind(const QByteArray& interface, quint32 object)
{
    constexpr quint32 version = 1;
    send(registry, 0, number(m_offers[interface]) + text(interface) + number(version) + number(object));
}

void WaylandInputClock::send(quint32 object, quint16 request, const QByteArray& arguments)
{
    constexpr quint32 head = 8;
    const QByteArray message = number(object) + number((head + quint32(arguments.size())) << 16 | request) + arguments;
    if (m_socket >= 0 && ::send(m_socket, message.constData(), size_t(message.size()), MSG_NOSIGNAL) != message.size())
        close();
}

bool WaylandInputClock::synchronize()
{
    const Clock::time_point end = Clock::now() + 100ms;
    for (bool isAsked = false; m_socket >= 0;) {
        if (!m_isAsking) { // or the last question was given up, and is answered first
            if (isAsked)
                return true;
            send(display, 0, number(question)); // sync
            m_isAsking = isAsked = true;
        }
        const auto left = std::chrono::duration_cast<std::chrono::milliseconds>(end - Clock::now());
        pollfd line{.fd = m_socket, .events = POLLIN, .revents = 0};
        if (left <= 0ms || poll(&line, 1, int(left.count())) <= 0)
            return false;
        read();
    }
    return false;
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
        m_offers.insert(arguments.mid(8, numberAt(arguments, 4) - 1), numberAt(arguments, 0));
    } else if (object == notification && event == 0) { // idled
        m_still = Clock::now() - stillness;
    } else if (object == notification && event == 1) { // resumed
        m_still.reset();
        if (std::exchange(m_isWatching, false))
            Q_EMIT moved();
    } else if (object == display && event == 1) { // delete_id
        m_isAsking = m_isAsking && numberAt(arguments, 0) != question;
    } else if (object == display) { // error
        logLine(u"The compositor has ended the line that tells when the user is idle"_s);
        close();
    }
}
