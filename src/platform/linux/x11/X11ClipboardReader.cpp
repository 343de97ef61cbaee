#include "platform/linux/x11/X11ClipboardReader.h"

#include <algorithm>
#include <memory>
#include <optional>
#include <poll.h>
#include <QDeadlineTimer>
#include <span>
#include <xcb/xcb.h>

namespace {
/// How long the owner may take for each step of a transfer.
constexpr std::chrono::seconds patience(3);

template <typename T> auto owned(T* pointer)
{
    return std::unique_ptr<T, decltype(&free)>(pointer, free);
}

/// The requestor's side of a selection transfer, as the ICCCM describes it.
class Requestor
{
public:
    explicit Requestor(xcb_connection_t* server) : m_server(server), m_window(xcb_generate_id(server))
    {
        const quint32 events = XCB_EVENT_MASK_PROPERTY_CHANGE;
        xcb_create_window(server, 0, m_window, xcb_setup_roots_iterator(xcb_get_setup(server)).data->root, 0, 0, 1, 1,
                          0, XCB_WINDOW_CLASS_INPUT_ONLY, XCB_COPY_FROM_PARENT, XCB_CW_EVENT_MASK, &events);
    }

    xcb_atom_t atom(const char* name) const
    {
        const auto reply =
            owned(xcb_intern_atom_reply(m_server, xcb_intern_atom(m_server, false, strlen(name), name), nullptr));
        return reply ? reply->atom : XCB_NONE;
    }

    /// Nothing when the owner refuses, quits or falls silent.
    std::optional<QByteArray> fetch(const char* format) const
    {
        const xcb_atom_t property = atom(format);
        xcb_convert_selection(m_server, m_window, atom("CLIPBOARD"), property, property, XCB_CURRENT_TIME);
        if (!waitFor<xcb_selection_notify_event_t>(XCB_SELECTION_NOTIFY, [](const auto&) { return true; }))
            return std::nullopt;
        const auto [type, data] = take(property);
        if (type == XCB_NONE)
            return std::nullopt;
        return type == atom("INCR") ? fetchPieces(property) : data;
    }

private:
    /// Each time the property is taken the owner writes the next piece into it, and an empty one at the end.
    std::optional<QByteArray> fetchPieces(xcb_atom_t property) const
    {
        const auto isWritten = [property](const xcb_property_notify_event_t& event) {
            return event.atom == property && event.state == XCB_PROPERTY_NEW_VALUE;
        };
        QByteArray whole;
        while (waitFor<xcb_property_notify_event_t>(XCB_PROPERTY_NOTIFY, isWritten)) {
            const auto [type, piece] = take(property);
            if (type != XCB_NONE && piece.isEmpty())
                return whole;
            whole += piece;
        }
        return std::nullopt;
    }

    /// Reads a property's type and value, and deletes it.
    std::pair<xcb_atom_t, QByteArray> take(xcb_atom_t property) const
    {
        const auto request =
            xcb_get_property(m_server, true, m_window, property, XCB_GET_PROPERTY_TYPE_ANY, 0, INT_MAX / 4);
        const auto reply = owned(xcb_get_property_reply(m_server, request, nullptr));
        if (!reply)
            return {XCB_NONE, {}};
        return {reply->type, QByteArray(static_cast<const char*>(xcb_get_property_value(reply.get())),
                                        xcb_get_property_value_length(reply.get()))};
    }

    template <typename Event> bool waitFor(quint8 type, auto matches) const
    {
        xcb_flush(m_server);
        pollfd socket{.fd = xcb_get_file_descriptor(m_server), .events = POLLIN, .revents = 0};
        for (const QDeadlineTimer limit(patience); !limit.hasExpired() && !xcb_connection_has_error(m_server);) {
            const auto event = owned(xcb_poll_for_event(m_server));
            if (!event)
                poll(&socket, 1, int(limit.remainingTime()));
            else if ((event->response_type & 0x7f) == type && matches(*reinterpret_cast<const Event*>(event.get())))
                return true;
        }
        return false;
    }

    xcb_connection_t* const m_server;
    const xcb_window_t m_window;
};

struct Encoding
{
    const char* name;
    QString (*decode)(QByteArrayView);
};

/// The best first.
constexpr Encoding encodings[] = {
    {"UTF8_STRING", QString::fromUtf8},
    {"text/plain;charset=utf-8", QString::fromUtf8},
    {"STRING", QString::fromLatin1},
    {"text/plain", QString::fromUtf8},
};

constexpr auto secretHint = "x-kde-passwordManagerHint";
} // namespace

CopiedText readClipboardText()
{
    const std::unique_ptr<xcb_connection_t, decltype(&xcb_disconnect)> server(xcb_connect(nullptr, nullptr),
                                                                              xcb_disconnect);
    if (xcb_connection_has_error(server.get()))
        return {};
    const Requestor requestor(server.get());
    const QByteArray targets = requestor.fetch("TARGETS").value_or(QByteArray());
    const std::span offered(reinterpret_cast<const xcb_atom_t*>(targets.constData()),
                            targets.size() / sizeof(xcb_atom_t));
    const auto offers = [&](const char* format) {
        return std::ranges::find(offered, requestor.atom(format)) != offered.end();
    };
    for (const Encoding& format : encodings) {
        if (offers(format.name))
            return {.text = format.decode(requestor.fetch(format.name).value_or(QByteArray())),
                    // A hint that can't be read any more is taken at its worst.
                    .isSecret = offers(secretHint) && requestor.fetch(secretHint).value_or("secret") == "secret"};
    }
    return {};
}
