/*
 * Plays the part of a system tray over a raw xcb connection. The constructor creates a small
 * window and claims the tray selection, which tells programs where to send their requests.
 * `awaitIcon` adopts the first icon that asks for a place, and `awaitPicture` then polls its
 * pixels, so the two are called in that order.
 */
#include "TrayPlace.h"

#include <algorithm>
#include <cstdlib>
#include <cstring>
#include <memory>
#include <QRgb>
#include <span>
#include <thread>

namespace {
// xcb allocates replies and events with malloc and leaves it to the caller to free them.
template <typename T> std::unique_ptr<T, decltype(&free)> owned(T* reply)
{
    return {reply, &free};
}
} // namespace

TrayPlace::TrayPlace() : m_connection(xcb_connect(nullptr, nullptr)), m_trayWindow(xcb_generate_id(m_connection))
{
    const xcb_screen_t* screen = xcb_setup_roots_iterator(xcb_get_setup(m_connection)).data;
    // xcb expects the values in the order of their mask bits: the background pixel, then the event
    // mask. SUBSTRUCTURE_NOTIFY reports when a child window is mapped, which awaitIcon relies on.
    const uint32_t values[] = {screen->black_pixel, XCB_EVENT_MASK_SUBSTRUCTURE_NOTIFY};
    xcb_create_window(m_connection, XCB_COPY_FROM_PARENT, m_trayWindow, screen->root, 0, 0, 64, 32, 0,
                      XCB_WINDOW_CLASS_INPUT_OUTPUT, XCB_COPY_FROM_PARENT, XCB_CW_BACK_PIXEL | XCB_CW_EVENT_MASK,
                      values);
    xcb_map_window(m_connection, m_trayWindow);
    m_requestAtom = atom("_NET_SYSTEM_TRAY_OPCODE");
    xcb_set_selection_owner(m_connection, m_trayWindow, atom("_NET_SYSTEM_TRAY_S0"), XCB_CURRENT_TIME);
    xcb_flush(m_connection);
}

xcb_window_t TrayPlace::awaitIcon()
{
    while (const auto event = owned(xcb_wait_for_event(m_connection))) {
        // The top bit marks events that another client sent, as tray requests are, and must be
        // removed before comparing types.
        const int type = event->response_type & 0x7f;
        if (type == XCB_CLIENT_MESSAGE) {
            const auto* message = reinterpret_cast<xcb_client_message_event_t*>(event.get());
            // The second value is the opcode, where 0 asks for docking, and the third is the
            // icon's window.
            if (message->type != m_requestAtom || message->data.data32[1] != 0)
                continue;
            const xcb_window_t icon = message->data.data32[2];
            xcb_reparent_window(m_connection, icon, m_trayWindow, 0, 0);
            xcb_map_window(m_connection, icon);
            xcb_flush(m_connection);
        } else if (type == XCB_MAP_NOTIFY) {
            return reinterpret_cast<xcb_map_notify_event_t*>(event.get())->window;
        }
    }
    qFatal("There is no X server");
}

void TrayPlace::awaitPicture(xcb_window_t icon)
{
    // The tray's background is black, so a pixel that isn't grey must come from the icon. The icon
    // needs some colour in its top left 16 by 16 pixels, or the wait doesn't end.
    const auto isColoured = [&] {
        const auto request = xcb_get_image(m_connection, XCB_IMAGE_FORMAT_Z_PIXMAP, icon, 0, 0, 16, 16, ~0U);
        const auto image = owned(xcb_get_image_reply(m_connection, request, nullptr));
        if (!image)
            qFatal("The icon has gone");
        const std::span pixels(reinterpret_cast<const QRgb*>(xcb_get_image_data(image.get())), 16 * 16);
        return !std::ranges::all_of(pixels, qIsGray);
    };
    // The pause limits the error of the measured time to about half a millisecond, without
    // flooding the X server.
    while (!isColoured())
        std::this_thread::sleep_for(std::chrono::microseconds(500));
}

xcb_atom_t TrayPlace::atom(const char* name)
{
    const auto request = xcb_intern_atom(m_connection, false, uint16_t(strlen(name)), name);
    return owned(xcb_intern_atom_reply(m_connection, request, nullptr))->atom;
}
