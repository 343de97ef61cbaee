/*
 * Reads the settings that the desktop's XSETTINGS daemon publishes in a property of its window.
 * The constructor looks up that window once and listens for property changes on it, which it
 * passes on as `changed`. Each call of `value` fetches and parses the property again, so nothing
 * is cached, and whoever hears `changed` has to ask again for the new value.
 */
#include "platform/linux/x11/X11Settings.h"

#include <QDataStream>

namespace {
/// Strings are padded to a multiple of four bytes.
QByteArray readText(QDataStream& stream, quint32 length)
{
    // The length comes from the property, so it's limited to the bytes that are left before memory
    // is allocated for it.
    QByteArray text(qMin(length, quint32(stream.device()->bytesAvailable())), '\0');
    stream.readRawData(text.data(), int(text.size()));
    // The negated length modulo 4 is the padding: for 5 bytes, -5 & 3 gives 3, which makes 8.
    stream.skipRawData(int(-length & 3));
    return text;
}
} // namespace

X11Settings::X11Settings(X11Connection& server) : m_server(server)
{
    if (!server.isOpen())
        return;
    const auto owner =
        server.ask(xcb_get_selection_owner_reply, xcb_get_selection_owner(server.get(), server.atom("_XSETTINGS_S0")));
    m_daemon = owner ? owner->owner : XCB_NONE;
    if (!m_daemon)
        return;
    server.watch(m_daemon, XCB_EVENT_MASK_PROPERTY_CHANGE);
    connect(&server, &X11Connection::received, this, [this](const xcb_generic_event_t* event) {
        if ((event->response_type & 0x7f) == XCB_PROPERTY_NOTIFY &&
            reinterpret_cast<const xcb_property_notify_event_t*>(event)->window == m_daemon)
            Q_EMIT changed();
    });
}

QVariant X11Settings::value(QByteArrayView name) const
{
    if (!m_daemon)
        return {};
    enum Kind : quint8 { number, text, colour };
    QDataStream stream(m_server.bytes(m_daemon, "_XSETTINGS_SETTINGS"));
    quint8 isBigEndian = 0;
    quint32 count = 0;
    stream >> isBigEndian;
    stream.setByteOrder(isBigEndian ? QDataStream::BigEndian : QDataStream::LittleEndian);
    stream.skipRawData(7); // padding, and the number of changes so far
    stream >> count;
    // Unwanted entries must be read to their end too, because the next one starts right after
    // them. If the count is too high, the loop ends once a read runs past the data.
    for (; count > 0 && stream.status() == QDataStream::Ok; --count) {
        quint8 kind = 0;
        quint16 nameLength = 0;
        stream >> kind;
        stream.skipRawData(1);
        stream >> nameLength;
        const bool isWanted = readText(stream, nameLength) == name;
        stream.skipRawData(4); // the number of the last change
        if (kind == colour) {
            stream.skipRawData(8);
            continue;
        }
        quint32 content = 0; // the number, or the length of the text
        stream >> content;
        const QVariant value = kind == text ? QString::fromUtf8(readText(stream, content)) : QVariant(content);
        if (isWanted)
            return value;
    }
    return {};
}
