#include "platform/linux/x11/X11Selection.h"

#include "platform/linux/x11/X11Connection.h"

#include <QGuiApplication>

namespace {
xcb_window_t ownerOf(const char* selection)
{
    X11Connection& server = X11Connection::shared();
    const auto reply =
        server.ask(xcb_get_selection_owner_reply, xcb_get_selection_owner(server.get(), server.atom(selection)));
    return reply ? reply->owner : XCB_NONE;
}

/// Receives the answers; never shown.
xcb_window_t mailbox()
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

bool X11Selection::hasOwner(const char* selection)
{
    return ownerOf(selection) != XCB_NONE;
}

Task<bool> X11Selection::answers(const char* selection)
{
    X11Connection& server = X11Connection::shared();
    if (ownerOf(selection) == XCB_NONE)
        co_return false;
    // Any question will do; nobody reads the answer.
    const xcb_atom_t formats = server.atom("TARGETS");
    xcb_convert_selection(server.get(), mailbox(), server.atom(selection), formats, formats, XCB_CURRENT_TIME);
    xcb_flush(server.get());
    co_return co_await happened(&server, &X11Connection::selectionAnswered, 2s);
}

xcb_window_t X11Selection::programOf(xcb_window_t window)
{
    return window & ~xcb_get_setup(X11Connection::shared().get())->resource_id_mask;
}

bool X11Selection::areOfOneProgram(xcb_window_t one, xcb_window_t other)
{
    return programOf(one) == programOf(other);
}

bool X11Selection::belongsTo(const char* selection, xcb_window_t window)
{
    const xcb_window_t owner = ownerOf(selection);
    return owner != XCB_NONE && areOfOneProgram(owner, window);
}

bool X11Selection::isOurs(const char* selection)
{
    xcb_connection_t* const ours = qApp->nativeInterface<QNativeInterface::QX11Application>()->connection();
    return belongsTo(selection, xcb_get_setup(ours)->resource_id_base);
}
