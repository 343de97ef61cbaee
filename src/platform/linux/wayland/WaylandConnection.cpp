#include "platform/linux/wayland/WaylandConnection.h"

#include "base/Log.h"

#include <QDir>
#include <sys/socket.h>
#include <sys/un.h>
#include <unistd.h>

using namespace Qt::StringLiterals;

namespace {
constexpr quint32 display = 1; // exists from the start
constexpr quint32 registry = 2;

int connectToCompositor()
{
    const QString name = qEnvironmentVariable("WAYLAND_DISPLAY", u"wayland-0"_s);
    const QByteArray path = QDir(qEnvironmentVariable("XDG_RUNTIME_DIR")).filePath(name).toLocal8Bit();
    sockaddr_un address{.sun_family = AF_UNIX, .sun_path = {}};
    const int descriptor = socket(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC, 0);
    if (descriptor < 0 || path.size() >= qsizetype(sizeof address.sun_path))
        return descriptor;
    memcpy(address.sun_path, path.constData(), size_t(path.size()));
    if (connect(descriptor, reinterpret_cast<const sockaddr*>(&address), sizeof address) == 0)
        return descriptor;
    ::close(descriptor);
    return -1;
}
} // namespace

WaylandConnection::WaylandConnection()
{
    open();
}

WaylandConnection::~WaylandConnection()
{
    close();
}

void WaylandConnection::open()
{
    m_socket = connectToCompositor();
    if (m_socket < 0)
        return;
    m_unreadData.clear();
    m_lastId = registry;
    m_notifier = std::make_unique<QSocketNotifier>(m_socket, QSocketNotifier::Read);
    connect(m_notifier.get(), &QSocketNotifier::activated, this, &WaylandConnection::read);
    send(display, 1, number(registry)); // get_registry
    m_listingSync = sync();
}

void WaylandConnection::close()
{
    m_notifier.reset();
    if (m_socket >= 0)
        ::close(std::exchange(m_socket, -1));
}

void WaylandConnection::reopen()
{
    close();
    callAfter(m_reconnectDelay, this, [this] { open(); });
    m_reconnectDelay *= 2; // if the reason remains, the connection will close again
}

WaylandConnection::Object WaylandConnection::bind(const QByteArray& interface, quint32 newestVersion)
{
    const Offer offer = m_offers.value(interface);
    if (offer.number == 0)
        return {};
    const Object object{.id = newId(), .version = std::min(offer.version, newestVersion)};
    send(registry, 0, number(offer.number) + text(interface) + number(object.version) + number(object.id));
    return object;
}

quint32 WaylandConnection::sync()
{
    const quint32 answer = newId();
    send(display, 0, number(answer));
    return answer;
}

Task<bool> WaylandConnection::caughtUp()
{
    constexpr auto patience = 2s;
    const FirstEvent end;
    QObject scope;
    connect(this, &WaylandConnection::received, &scope, [end, answer = sync()](quint32 object) {
        if (object == answer)
            end(true);
    });
    callAfter(isOpen() ? patience : 0s, &scope, [end] { end(false); });
    co_return co_await end.future();
}

void WaylandConnection::send(quint32 object, quint16 request, const QByteArray& arguments, int descriptor)
{
    constexpr quint32 head = 8;
    QByteArray data = number(object) + number((head + quint32(arguments.size())) << 16 | request) + arguments;
    iovec content{.iov_base = data.data(), .iov_len = size_t(data.size())};
    msghdr message{};
    message.msg_iov = &content;
    message.msg_iovlen = 1;
    alignas(cmsghdr) char attachment[CMSG_SPACE(sizeof descriptor)]{};
    if (descriptor >= 0) {
        message.msg_control = attachment;
        message.msg_controllen = sizeof attachment;
        cmsghdr* const file = CMSG_FIRSTHDR(&message);
        *file = {.cmsg_len = CMSG_LEN(sizeof descriptor), .cmsg_level = SOL_SOCKET, .cmsg_type = SCM_RIGHTS};
        memcpy(CMSG_DATA(file), &descriptor, sizeof descriptor);
    }
    if (m_socket >= 0 && sendmsg(m_socket, &message, MSG_NOSIGNAL) != data.size())
        reopen();
}

QByteArray WaylandConnection::number(quint32 value)
{
    return {reinterpret_cast<const char*>(&value), sizeof value};
}

QByteArray WaylandConnection::text(const QByteArray& value)
{
    // A string ends with a zero, and is padded to a multiple of four bytes.
    return number(quint32(value.size() + 1)) + value + QByteArray(4 - value.size() % 4, '\0');
}

quint32 WaylandConnection::numberAt(const QByteArray& arguments, qsizetype position)
{
    quint32 value = 0;
    if (position + qsizetype(sizeof value) <= arguments.size())
        memcpy(&value, arguments.constData() + position, sizeof value);
    return value;
}

QByteArray WaylandConnection::textAt(const QByteArray& arguments, qsizetype position)
{
    return arguments.mid(position + 4, qsizetype(numberAt(arguments, position)) - 1);
}

void WaylandConnection::read()
{
    char data[4096];
    const ssize_t size = recv(m_socket, data, sizeof data, MSG_DONTWAIT);
    if (size <= 0) {
        if (size < 0 && (errno == EAGAIN || errno == EINTR))
            return;
        logLine(u"The compositor has closed a connection"_s);
        return reopen();
    }
    m_unreadData.append(data, size);
    constexpr qsizetype head = 8;
    for (;;) {
        const quint32 second = numberAt(m_unreadData, 4);
        const qsizetype length = second >> 16;
        if (length < head || length > m_unreadData.size())
            return;
        const QByteArray message = m_unreadData.first(length);
        m_unreadData.remove(0, length);
        handle(numberAt(message, 0), quint16(second), message.sliced(head));
    }
}

void WaylandConnection::handle(quint32 object, quint16 event, const QByteArray& arguments)
{
    if (object == registry && event == 0) { // global: number, interface, version
        m_offers.insert(textAt(arguments, 4),
                        {.number = numberAt(arguments, 0), .version = numberAt(arguments, arguments.size() - 4)});
    } else if (object == m_listingSync) {
        Q_EMIT ready();
    } else if (object == display && event == 0) { // error: object, code, message
        logLine(u"The compositor has ended a connection: "_s + QString::fromUtf8(textAt(arguments, 8)));
        reopen();
    } else {
        Q_EMIT received(object, event, arguments);
    }
}
