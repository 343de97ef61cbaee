#include "platform/linux/LinuxPointerWatcher.h"

#include <xcb/xinput.h>

std::unique_ptr<PointerWatcher> PointerWatcher::forThisDesktop()
{
    return std::make_unique<LinuxPointerWatcher>(X11Connection::shared());
}

LinuxPointerWatcher::LinuxPointerWatcher(X11Connection& server)
{
    if (!server.isOpen())
        return;
    const xcb_query_extension_reply_t* const extension = xcb_get_extension_data(server.get(), &xcb_input_id);
    // From 2.1 on the events come also while a program has taken the pointer for an open menu.
    if (!extension->present ||
        !server.ask(xcb_input_xi_query_version_reply, xcb_input_xi_query_version(server.get(), 2, 2)))
        return;
    connect(&server, &X11Connection::received, this,
            [this, input = extension->major_opcode](const xcb_generic_event_t* event) {
                const auto* press = reinterpret_cast<const xcb_input_raw_button_press_event_t*>(event);
                constexpr uint32_t lastButton = 3; // beyond it are the directions of the wheel
                if ((event->response_type & 0x7f) == XCB_GE_GENERIC && press->extension == input &&
                    press->event_type == XCB_INPUT_RAW_BUTTON_PRESS && press->detail <= lastButton)
                    Q_EMIT pressed();
            });
    const struct
    {
        xcb_input_event_mask_t head;
        uint32_t mask;
    } wanted{{XCB_INPUT_DEVICE_ALL_MASTER, 1}, XCB_INPUT_XI_EVENT_MASK_RAW_BUTTON_PRESS};
    xcb_input_xi_select_events(server.get(), server.root(), 1, &wanted.head);
    xcb_flush(server.get());
}
