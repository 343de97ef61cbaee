/*
 * Passes on raw button presses from the X server as the signal `pressed`, with the server's
 * timestamp. If the server can't watch input, nothing is connected and no signal comes.
 */
#include "platform/linux/x11/LinuxPointerWatcher.h"

#include <xcb/xinput.h>

LinuxPointerWatcher::LinuxPointerWatcher(X11Connection& server)
{
    const std::optional<quint8> input = server.watchInput(XCB_INPUT_XI_EVENT_MASK_RAW_BUTTON_PRESS);
    if (!input)
        return;
    connect(&server, &X11Connection::received, this, [this, input = *input](const xcb_generic_event_t* event) {
        // This cast fits only generic events, so the condition below checks the type before the
        // other fields.
        const auto* press = reinterpret_cast<const xcb_input_raw_button_press_event_t*>(event);
        constexpr uint32_t lastButton = 3; // the others are the wheel and the buttons for Back and Forward
        if ((event->response_type & 0x7f) == XCB_GE_GENERIC && press->extension == input &&
            press->event_type == XCB_INPUT_RAW_BUTTON_PRESS && press->detail <= lastButton)
            Q_EMIT pressed(press->time);
    });
}
