/*
 * Finds out which window owns a selection and which program or process is behind a window, mostly
 * with requests over the shared connection. Two windows count as one program if their IDs come
 * from the same connection, and only `isOwnedBy` goes on to compare processes. `untilReleased`
 * instead sends a request to the previous owner itself and waits for the answer.
 */
#include "platform/linux/x11/X11Selection.h"

#include "platform/linux/x11/X11Connection.h"

#include <QGuiApplication>
#include <xcb/res.h>

namespace {
/// A window that receives replies and is never shown.
xcb_window_t replyWindow()
{
    static const xcb_window_t window = [] {
        X11Connection& server = X11Connection::shared();
        const xcb_window_t id = xcb_generate_id(server.get());
        xcb_create_window(server.get(), 0, id, server.root(), 0, 0, 1, 1, 0, XCB_WINDOW_CLASS_INPUT_ONLY,
                          XCB_COPY_FROM_PARENT, 0, nullptr);
        return id;
    }();
    return window;
}
} // namespace

xcb_window_t X11Selection::ownerOf(const char* selection)
{
    X11Connection& server = X11Connection::shared();
    const auto reply =
        server.ask(xcb_get_selection_owner_reply, xcb_get_selection_owner(server.get(), server.atom(selection)));
    return reply ? reply->owner : XCB_NONE;
}

Task<> X11Selection::untilReleased(const char* selection, xcb_window_t owner)
{
    X11Connection& server = X11Connection::shared();
    const xcb_atom_t formats = server.atom("TARGETS");
    const xcb_selection_request_event_t question{.response_type = XCB_SELECTION_REQUEST,
                                                 .owner = owner,
                                                 .requestor = replyWindow(),
                                                 .selection = server.atom(selection),
                                                 .target = formats,
                                                 .property = formats};
    // `xcb_send_event` reads 32 bytes, but the request struct has only 28, so it's copied into a
    // zeroed buffer.
    char event[32]{}; // events always have this size
    memcpy(event, &question, sizeof question);
    // The server delivers events in order, so a program that answers this one has already received
    // the earlier notice of its loss.
    xcb_send_event(server.get(), false, owner, XCB_EVENT_MASK_NO_EVENT, event);
    xcb_flush(server.get());
    co_await happened(&server, &X11Connection::selectionAnswered, 2s);
}

quint32 X11Selection::processOf(xcb_window_t window)
{
    X11Connection& server = X11Connection::shared();
    const xcb_res_client_id_spec_t wanted{.client = window, .mask = XCB_RES_CLIENT_ID_MASK_LOCAL_CLIENT_PID};
    const auto reply = server.ask(xcb_res_query_client_ids_reply, xcb_res_query_client_ids(server.get(), 1, &wanted));
    if (!reply || reply->num_ids == 0)
        return 0;
    const auto first = xcb_res_query_client_ids_ids_iterator(reply.get());
    // The value can be empty, so its length is checked before the process ID is read.
    return xcb_res_client_id_value_value_length(first.data) > 0 ? *xcb_res_client_id_value_value(first.data) : 0;
}

xcb_window_t X11Selection::programOf(xcb_window_t window)
{
    // The mask covers the bits that a client chooses itself. With a mask of 0x1fffff, window
    // 0x3a00007 gives 0x3a00000.
    return window & ~xcb_get_setup(X11Connection::shared().get())->resource_id_mask;
}

bool X11Selection::belongToSameProgram(xcb_window_t one, xcb_window_t other)
{
    return programOf(one) == programOf(other);
}

bool X11Selection::isOwnedBy(xcb_window_t window, xcb_window_t owner)
{
    if (owner == XCB_NONE || belongToSameProgram(owner, window))
        return owner != XCB_NONE;
    const quint32 process = processOf(owner);
    // 0 means unknown, so two windows with unknown processes must not match.
    return process && process == processOf(window);
}

bool X11Selection::isOurs(const char* selection)
{
    // Qt has its own connection, whose `resource_id_base` can be compared like the ID of one of
    // its windows.
    xcb_connection_t* const ours = qApp->nativeInterface<QNativeInterface::QX11Application>()->connection();
    const xcb_window_t owner = ownerOf(selection);
    return owner != XCB_NONE && belongToSameProgram(owner, xcb_get_setup(ours)->resource_id_base);
}
