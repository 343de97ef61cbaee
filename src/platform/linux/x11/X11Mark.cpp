#include "platform/linux/x11/X11Mark.h"

#include "platform/linux/x11/X11Selection.h"

#include <xcb/xfixes.h>

X11Mark::X11Mark(X11Connection& server) : m_server(server)
{
    const xcb_query_extension_reply_t* const extension = xcb_get_extension_data(server.get(), &xcb_xfixes_id);
    if (!extension->present)
        return;
    m_changed = extension->first_event + XCB_XFIXES_SELECTION_NOTIFY;
    server.ask(xcb_xfixes_query_version_reply, xcb_xfixes_query_version(server.get(), 1, 0)); // or it refuses the next
    xcb_xfixes_select_selection_input(server.get(), server.root(), XCB_ATOM_PRIMARY,
                                      XCB_XFIXES_SELECTION_EVENT_MASK_SET_SELECTION_OWNER);
    xcb_flush(server.get());
    connect(&server, &X11Connection::received, this, &X11Mark::receive);
}

void X11Mark::noteTyping()
{
    if (const auto reply = m_server.ask(xcb_get_input_focus_reply, xcb_get_input_focus(m_server.get())))
        forgetIfIn(reply->focus);
}

void X11Mark::noteClick()
{
    // The window manager's frame comes first, then the program's windows.
    for (xcb_window_t window = m_server.root(); isShown() && window != XCB_NONE;) {
        const auto reply = m_server.ask(xcb_query_pointer_reply, xcb_query_pointer(m_server.get(), window));
        window = reply ? reply->child : XCB_NONE;
        forgetIfIn(window);
    }
}

bool X11Mark::isShownIn(xcb_window_t window) const
{
    return isShown() && X11Selection::areOfOneProgram(m_owner, window);
}

void X11Mark::receive(const xcb_generic_event_t* event)
{
    if ((event->response_type & 0x7f) == m_changed)
        m_owner = reinterpret_cast<const xcb_xfixes_selection_notify_event_t*>(event)->owner;
}

void X11Mark::forgetIfIn(xcb_window_t window)
{
    if (isShownIn(window))
        m_owner = XCB_NONE;
}
