/*
 * Simulates typing on one particular keyboard by sending XTEST events that carry its device
 * number. The constructor finds that device by name, and m_pressed remembers the held keys in the
 * order they went down. The destructor lets go of whatever is still held, last key first.
 */
#include "support/Fingers.h"

#include <xcb/xcb_keysyms.h>
#include <xcb/xinput.h>
#include <xcb/xtest.h>
#include <xkbcommon/xkbcommon.h>

Fingers::Fingers()
{
    m_firstEvent = xcb_get_extension_data(m_server.get(), &xcb_input_id)->first_event;
    m_server.ask(xcb_input_xi_query_version_reply, xcb_input_xi_query_version(m_server.get(), 2, 2));
    const auto devices =
        m_server.ask(xcb_input_xi_query_device_reply, xcb_input_xi_query_device(m_server.get(), XCB_INPUT_DEVICE_ALL));
    for (auto device = xcb_input_xi_query_device_infos_iterator(devices.get()); device.rem;
         xcb_input_xi_device_info_next(&device)) {
        const QByteArray name(xcb_input_xi_device_info_name(device.data),
                              xcb_input_xi_device_info_name_length(device.data));
        if (name == "Xvfb keyboard")
            m_keyboard = device.data->deviceid;
    }
}

Fingers::~Fingers()
{
    release();
}

void Fingers::press(std::initializer_list<const char*> keys)
{
    xcb_key_symbols_t* const symbols = xcb_key_symbols_alloc(m_server.get());
    for (const char* name : keys) {
        // The list belongs to the caller. Its first keycode is used, so the name must be a key in
        // the server's current keymap.
        xcb_keycode_t* const codes =
            xcb_key_symbols_get_keycode(symbols, xkb_keysym_from_name(name, XKB_KEYSYM_NO_FLAGS));
        press(*codes);
        free(codes);
    }
    xcb_key_symbols_free(symbols);
}

void Fingers::press(quint8 key)
{
    m_pressed.append(key);
    send(key, true);
}

void Fingers::tap(const char* key)
{
    press({key});
    // press() has just appended this key, so keys that were already held stay down.
    send(m_pressed.takeLast(), false);
}

void Fingers::release()
{
    while (!m_pressed.isEmpty())
        send(m_pressed.takeLast(), false);
}

void Fingers::send(quint8 key, bool isPressed)
{
    // XInput numbers its events from m_firstEvent: a key press is 1 above it, a key release 2.
    xcb_test_fake_input(m_server.get(), m_firstEvent + (isPressed ? 1 : 2), key, 0, 0, 0, 0, m_keyboard);
    m_server.synchronize(); // also because the server discards the pending events of a client that has disconnected
}
