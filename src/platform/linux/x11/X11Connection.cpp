/*
 * Answers questions about windows, properties and the pointer, and passes the server's events on
 * as signals. The property functions build on each other: `number` takes the first of `numbers`,
 * which splits up what `bytes` has read. Events arrive through a socket notifier that calls
 * `readEvents`, which can also be called directly to handle waiting events at once. If the
 * connection couldn't be opened, the notifier stays without a socket, and reading properties or
 * watching input returns nothing.
 */
#include "platform/linux/x11/X11Connection.h"

#include "platform/linux/Session.h"

#include <xcb/xinput.h>

X11Connection& X11Connection::shared()
{
    // Never deleted, so it remains usable while the program exits.
    static auto* const instance = new X11Connection;
    return *instance;
}

// A failed connection has no setup data from which the root window could be read.
X11Connection::X11Connection()
    : m_connection(xcb_connect(nullptr, nullptr)), m_isOpen(!xcb_connection_has_error(m_connection)),
      m_root(m_isOpen ? xcb_setup_roots_iterator(xcb_get_setup(m_connection)).data->root : XCB_NONE),
      m_notifier(QSocketNotifier::Read)
{
    if (!m_isOpen)
        return;
    m_notifier.setSocket(xcb_get_file_descriptor(m_connection));
    m_notifier.setEnabled(true);
    connect(&m_notifier, &QSocketNotifier::activated, this, &X11Connection::readEvents);
}

bool X11Connection::hasExtension(QByteArrayView name)
{
    // The length is passed along, so the name needn't end with a null character.
    const auto reply =
        ask(xcb_query_extension_reply, xcb_query_extension(m_connection, quint16(name.size()), name.data()));
    // The server also replies if it doesn't know the extension.
    return reply && reply->present;
}

xcb_atom_t X11Connection::atom(const char* name)
{
    xcb_atom_t& atom = m_atoms[name];
    // An atom keeps its value as long as the server runs, so one answer is enough. After a
    // failure, XCB_NONE stays in the cache, and the next call asks again.
    if (atom == XCB_NONE) {
        if (const auto reply = ask(xcb_intern_atom_reply, xcb_intern_atom(m_connection, false, strlen(name), name)))
            atom = reply->atom;
    }
    return atom;
}

std::optional<quint32> X11Connection::number(xcb_window_t window, const char* property)
{
    const QList<quint32> all = numbers(window, property);
    return all.isEmpty() ? std::nullopt : std::optional(all.first());
}

// Meant for properties made of 32-bit items: 8 bytes become two numbers, and an incomplete one at
// the end is ignored.
QList<quint32> X11Connection::numbers(xcb_window_t window, const char* property)
{
    const QByteArray value = bytes(window, property);
    const auto* const first = reinterpret_cast<const quint32*>(value.constData());
    return QList<quint32>(first, first + value.size() / sizeof(quint32));
}

QByteArray X11Connection::bytes(xcb_window_t window, const char* property)
{
    if (!m_isOpen)
        return {};
    // In units of four bytes, so a value is cut off after 16384 bytes, or 4096 numbers.
    constexpr quint32 enough = 4096;
    const auto reply = ask(xcb_get_property_reply, xcb_get_property(m_connection, false, window, atom(property),
                                                                    XCB_GET_PROPERTY_TYPE_ANY, 0, enough));
    if (!reply)
        return {};
    return {static_cast<const char*>(xcb_get_property_value(reply.get())), xcb_get_property_value_length(reply.get())};
}

// The server lists them in stacking order, with the topmost window last.
QList<xcb_window_t> X11Connection::childrenOf(xcb_window_t window)
{
    const auto tree = ask(xcb_query_tree_reply, xcb_query_tree(m_connection, window));
    if (!tree)
        return {};
    const xcb_window_t* const first = xcb_query_tree_children(tree.get());
    return {first, first + xcb_query_tree_children_length(tree.get())};
}

xcb_window_t X11Connection::activeWindow()
{
    const xcb_window_t active = number(m_root, "_NET_ACTIVE_WINDOW").value_or(XCB_NONE);
    // While a Wayland window has the focus, some desktops name an invisible window of their own.
    const bool isShown = session() == Session::x11 || numbers(m_root, "_NET_CLIENT_LIST").contains(active);
    return isShown ? active : XCB_NONE;
}

std::chrono::steady_clock::time_point X11Connection::momentOf(xcb_timestamp_t time)
{
    const auto now = std::chrono::steady_clock::now();
    const auto uptime = std::chrono::duration_cast<std::chrono::milliseconds>(now.time_since_epoch());
    // The server's time has 32 bits and starts again at 0 after about 49 days, so the subtraction
    // has to wrap around too. With an uptime of 5000 and a time of 4800, the age is 200 ms. A time
    // of 5010 would give an enormous age, so the next line returns the present instead.
    const std::chrono::milliseconds age(xcb_timestamp_t(uptime.count()) - time);
    return age < std::chrono::minutes(1) ? now - age : now;
}

QPoint X11Connection::pointer()
{
    const auto reply = ask(xcb_query_pointer_reply, xcb_query_pointer(m_connection, m_root));
    return reply ? QPoint(reply->root_x, reply->root_y) : QPoint();
}

QList<xcb_window_t> X11Connection::windowsUnderPointer()
{
    QList<xcb_window_t> windows;
    // Descends from the root to the innermost window, so the outermost comes first. The root
    // itself isn't included.
    for (xcb_window_t outer = m_root;; outer = windows.last()) {
        const auto reply = ask(xcb_query_pointer_reply, xcb_query_pointer(m_connection, outer));
        if (!reply || reply->child == XCB_NONE)
            return windows;
        windows << reply->child;
    }
}

void X11Connection::watch(xcb_window_t window, quint32 events)
{
    // This replaces the events that this connection has selected for the window before, so
    // `events` must name all that are wanted.
    xcb_change_window_attributes(m_connection, window, XCB_CW_EVENT_MASK, &events);
    xcb_flush(m_connection);
}

void X11Connection::notifyWindowManager(xcb_window_t window, const char* message, quint32 value, quint32 secondValue)
{
    xcb_client_message_event_t event{};
    event.response_type = XCB_CLIENT_MESSAGE;
    event.format = 32;
    event.window = window;
    event.type = atom(message);
    event.data.data32[0] = value;
    event.data.data32[1] = secondValue;
    // The message goes to the root window, where the window manager listens for these two kinds of
    // events. The window it's about is only named inside.
    xcb_send_event(m_connection, false, m_root,
                   XCB_EVENT_MASK_SUBSTRUCTURE_REDIRECT | XCB_EVENT_MASK_SUBSTRUCTURE_NOTIFY,
                   reinterpret_cast<const char*>(&event));
    xcb_flush(m_connection);
}

std::optional<quint8> X11Connection::watchInput(quint32 kinds)
{
    if (!m_isOpen)
        return std::nullopt;
    // This belongs to the connection and must not be freed, unlike a reply.
    const xcb_query_extension_reply_t* const extension = xcb_get_extension_data(m_connection, &xcb_input_id);
    if (!extension->present)
        return std::nullopt;
    // As of version 2.1, events also arrive while a program has grabbed the keyboard or the pointer for an open menu.
    const auto version = ask(xcb_input_xi_query_version_reply, xcb_input_xi_query_version(m_connection, 2, 2));
    if (!version || version->minor_version < 1)
        return std::nullopt;
    // The request expects the mask right behind its header, whose 1 is the number of 32-bit words
    // in the mask.
    const struct
    {
        xcb_input_event_mask_t head;
        uint32_t mask;
    } wanted{{XCB_INPUT_DEVICE_ALL_MASTER, 1}, kinds};
    xcb_input_xi_select_events(m_connection, m_root, 1, &wanted.head);
    xcb_flush(m_connection);
    // Input events carry this number in their `extension` field, by which receivers can recognize
    // them.
    return extension->major_opcode;
}

void X11Connection::readEvents()
{
    // Empty the whole queue, because waiting for a reply may have moved events there from the
    // socket, and the notifier won't report those again. Each event is freed after its signal, so
    // receivers mustn't keep the pointer.
    while (const std::unique_ptr<xcb_generic_event_t, decltype(&free)> event{xcb_poll_for_event(m_connection), free}) {
        // The highest bit only marks events that another client has sent.
        if ((event->response_type & 0x7f) == XCB_SELECTION_NOTIFY)
            Q_EMIT selectionAnswered();
        else
            Q_EMIT received(event.get());
    }
}
