#include "platform/linux/x11/X11Ping.h"

#include "platform/linux/x11/X11Connection.h"

#include <algorithm>

namespace {
constexpr auto hangTimeout = 10s;
} // namespace

Task<> untilCaughtUp(xcb_window_t window)
{
    X11Connection& server = X11Connection::shared();
    if (!server.numbers(window, "WM_PROTOCOLS").contains(server.atom("_NET_WM_PING")))
        co_return;
    // The X server uses the same clock. Window managers also see the answer, and xfwm4 complains about a time of 0.
    const auto now = std::chrono::steady_clock::now().time_since_epoch();
    const quint32 time = quint32(std::chrono::ceil<std::chrono::milliseconds>(now).count());
    const xcb_client_message_event_t ping{.response_type = XCB_CLIENT_MESSAGE,
                                          .format = 32,
                                          .window = window,
                                          .type = server.atom("WM_PROTOCOLS"),
                                          .data = {.data32 = {server.atom("_NET_WM_PING"), time, window}}};

    const FirstEvent end;
    QObject scope;
    QObject::connect(&server, &X11Connection::received, &scope, [end, ping](const xcb_generic_event_t* event) {
        const auto& answer = *reinterpret_cast<const xcb_client_message_event_t*>(event);
        if ((event->response_type & 0x7f) == XCB_CLIENT_MESSAGE && answer.type == ping.type &&
            std::equal(ping.data.data32, ping.data.data32 + 3, answer.data.data32))
            end(true);
    });
    callAfter(hangTimeout, &scope, [end] { end(false); });

    // The answer is sent to the root window. If it's from Qt, it reaches programs that watch the root window itself.
    // Other answers reach programs that watch the windows in it. Stop watching afterward, or Quorin would wake up
    // whenever a window moves.
    server.watch(server.root(), XCB_EVENT_MASK_STRUCTURE_NOTIFY | XCB_EVENT_MASK_SUBSTRUCTURE_NOTIFY);
    xcb_send_event(server.get(), false, window, XCB_EVENT_MASK_NO_EVENT, reinterpret_cast<const char*>(&ping));
    xcb_flush(server.get());
    co_await end.future();
    server.watch(server.root(), XCB_EVENT_MASK_NO_EVENT);
}
