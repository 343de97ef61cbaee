/*
 * Copies the contents of a selection from its owner, using a short-lived connection to the X
 * server. The owner first lists its formats, `choose` picks some of them, and each is then
 * requested through a window that's never shown and only receives the data as properties. The
 * transfers have to run one after another, because they share one event queue, and each wait drops
 * the events it isn't looking for. Once a wait has failed, `hasTimedOut()` stays true, so no other
 * format is requested and the whole result is given up.
 */
#include "platform/linux/x11/X11ClipboardReader.h"

#include <memory>
#include <optional>
#include <poll.h>
#include <QDeadlineTimer>
#include <xcb/xcb.h>

namespace {
/// How long the owner may take for each step of a transfer.
constexpr std::chrono::seconds stepTimeout(3);

// xcb allocates replies and events with `malloc`, so they need `free` instead of `delete`.
template <typename T> auto owned(T* pointer)
{
    return std::unique_ptr<T, decltype(&free)>(pointer, free);
}

/// The requestor in a selection transfer, as defined by the ICCCM.
class Requestor
{
public:
    Requestor(xcb_connection_t* server, const char* selection)
        : m_server(server), m_window(xcb_generate_id(server)), m_selection(atom(selection))
    {
        // The server only reports property changes to clients that ask for them, and `fetchPieces`
        // waits for these reports.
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
    QString name(xcb_atom_t atom) const
    {
        const auto reply = owned(xcb_get_atom_name_reply(m_server, xcb_get_atom_name(m_server, atom), nullptr));
        return reply ? QString::fromLatin1(xcb_get_atom_name_name(reply.get()),
                                           xcb_get_atom_name_name_length(reply.get()))
                     : QString();
    }
    bool hasTimedOut() const { return m_hasTimedOut; }

    // Each format is an atom of four bytes, so an answer of 12 bytes lists three formats. Without
    // an answer, the list is empty.
    QList<xcb_atom_t> formats()
    {
        const QByteArray atoms = fetch("TARGETS").value_or(QByteArray());
        const auto* const first = reinterpret_cast<const xcb_atom_t*>(atoms.constData());
        return {first, first + atoms.size() / sizeof(xcb_atom_t)};
    }

    /// Returns nothing if the owner refuses, quits, or stops responding, or if there's none.
    std::optional<QByteArray> fetch(const char* format)
    {
        const xcb_atom_t property = atom(format);
        xcb_convert_selection(m_server, m_window, m_selection, property, property, XCB_CURRENT_TIME);
        // A refusal arrives as this event too. It shows only afterwards, because the property is
        // then missing and has the type XCB_NONE. It doesn't count as a timeout, so other formats
        // can still be fetched.
        if (!waitFor<xcb_selection_notify_event_t>(XCB_SELECTION_NOTIFY, [](const auto&) { return true; }))
            return std::nullopt;
        const auto [type, data] = takeProperty(property);
        if (type == XCB_NONE)
            return std::nullopt;
        // With "INCR", the data is only an estimate of the size, so it's dropped. Reading it has
        // already deleted the property, which tells the owner to start.
        return type == atom("INCR") ? fetchPieces(property) : data;
    }

private:
    /// Each time the property is deleted, the owner writes the next piece to it. An empty piece is the end.
    std::optional<QByteArray> fetchPieces(xcb_atom_t property)
    {
        const auto isWritten = [property](const xcb_property_notify_event_t& event) {
            return event.atom == property && event.state == XCB_PROPERTY_NEW_VALUE;
        };
        QByteArray whole;
        // Each piece gets a new time limit, so a huge transfer may take much longer than one step.
        while (waitFor<xcb_property_notify_event_t>(XCB_PROPERTY_NOTIFY, isWritten)) {
            const auto [type, piece] = takeProperty(property);
            // Only a property that exists and is empty ends the transfer. A missing one adds
            // nothing, and the wait goes on.
            if (type != XCB_NONE && piece.isEmpty())
                return whole;
            whole += piece;
        }
        return std::nullopt;
    }

    /// Reads a property's type and value, and deletes it.
    std::pair<xcb_atom_t, QByteArray> takeProperty(xcb_atom_t property) const
    {
        // The length counts units of four bytes, so this asks for up to about 2 GB.
        const auto request =
            xcb_get_property(m_server, true, m_window, property, XCB_GET_PROPERTY_TYPE_ANY, 0, INT_MAX / 4);
        const auto reply = owned(xcb_get_property_reply(m_server, request, nullptr));
        if (!reply)
            return {XCB_NONE, {}};
        return {reply->type, QByteArray(static_cast<const char*>(xcb_get_property_value(reply.get())),
                                        xcb_get_property_value_length(reply.get()))};
    }

    template <typename Event> bool waitFor(quint8 type, auto matches)
    {
        // Requests may still be in xcb's buffer, and the owner can't answer what was never sent.
        xcb_flush(m_server);
        pollfd socket{.fd = xcb_get_file_descriptor(m_server), .events = POLLIN, .revents = 0};
        // The limit covers the whole call, so unrelated events can't prolong it.
        for (const QDeadlineTimer limit(stepTimeout); !limit.hasExpired() && !xcb_connection_has_error(m_server);) {
            // Look in xcb's queue before polling, because events that were already read from the
            // socket no longer wake up `poll`.
            const auto event = owned(xcb_poll_for_event(m_server));
            if (!event)
                poll(&socket, 1, int(limit.remainingTime()));
            else if ((event->response_type & 0x7f) == type && matches(*reinterpret_cast<const Event*>(event.get())))
                return true;
        }
        // A lost connection ends up here as well, and is treated like an owner that doesn't
        // respond.
        m_hasTimedOut = true;
        return false;
    }

    // The order of these fields matters, because `atom()` already uses `m_server` while
    // `m_selection` is initialized.
    xcb_connection_t* const m_server;
    const xcb_window_t m_window;
    const xcb_atom_t m_selection;
    bool m_hasTimedOut = false;
};

} // namespace

std::optional<QHash<QString, QByteArray>> readSelection(const char* selection,
                                                        QStringList (*choose)(const QStringList& offered))
{
    const std::unique_ptr<xcb_connection_t, decltype(&xcb_disconnect)> server(xcb_connect(nullptr, nullptr),
                                                                              xcb_disconnect);
    if (xcb_connection_has_error(server.get()))
        return std::nullopt;
    Requestor requestor(server.get(), selection);
    QStringList offered;
    for (const xcb_atom_t format : requestor.formats())
        offered << requestor.name(format);
    QHash<QString, QByteArray> read;
    for (const QString& format : choose(offered)) {
        // After a timeout, each further format could block for another three seconds. A format
        // that's merely refused is stored with empty data.
        if (!requestor.hasTimedOut())
            read.insert(format, requestor.fetch(format.toLatin1().constData()).value_or(QByteArray()));
    }
    return requestor.hasTimedOut() ? std::nullopt : std::optional(read);
}
