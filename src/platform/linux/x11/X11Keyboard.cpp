#include "platform/linux/x11/X11Keyboard.h"

#include "platform/linux/Session.h"
#include "platform/linux/x11/X11Selection.h"
#include "platform/Workspace.h"

#include <algorithm>
#include <array>
#include <QCoreApplication>
#include <xcb/xinput.h>
#include <xcb/xtest.h>
#define explicit explicitFields // a name in C
#include <xcb/xkb.h>
#undef explicit
#include <xkbcommon/xkbcommon-x11.h>

X11Keyboard& X11Keyboard::shared()
{
    static auto* const instance = new X11Keyboard;
    return *instance;
}

X11Keyboard::X11Keyboard()
{
    const bool areKeysVisible = session() == Session::x11 || session() == Session::plasma;
    if (!m_server.isOpen() || !areKeysVisible || !m_server.hasExtension("XTEST"))
        return;
    const std::optional<quint8> input =
        m_server.watchInput(XCB_INPUT_XI_EVENT_MASK_RAW_KEY_PRESS | XCB_INPUT_XI_EVENT_MASK_RAW_KEY_RELEASE |
                            XCB_INPUT_XI_EVENT_MASK_RAW_BUTTON_PRESS | XCB_INPUT_XI_EVENT_MASK_RAW_BUTTON_RELEASE);
    if (!input)
        return;
    m_isAvailable = true;
    m_inputExtension = *input;
    m_usesXkb =
        xkb_x11_setup_xkb_extension(m_output.get(), XKB_X11_MIN_MAJOR_XKB_VERSION, XKB_X11_MIN_MINOR_XKB_VERSION,
                                    XKB_X11_SETUP_XKB_EXTENSION_NO_FLAGS, nullptr, nullptr, nullptr, nullptr);
    xcb_connection_t* const server = m_server.get();
    m_symbols = xcb_key_symbols_alloc(server);
    m_primarySelection.watch();
    if (session() == Session::x11)
        m_possibleSelections.emplace(*this);

    if (const auto devices =
            m_server.ask(xcb_input_xi_query_device_reply, xcb_input_xi_query_device(server, XCB_INPUT_DEVICE_ALL))) {
        for (auto device = xcb_input_xi_query_device_infos_iterator(devices.get()); device.rem;
             xcb_input_xi_device_info_next(&device)) {
            const QByteArrayView name(xcb_input_xi_device_info_name(device.data),
                                      xcb_input_xi_device_info_name_length(device.data));
            if (name.contains("XTEST keyboard"))
                m_syntheticDevice = device.data->deviceid;
        }
    }

    // If Quorin crashed while the user was dictating, its device is still holding their keys.
    const auto device = m_server.ask(xcb_input_query_device_state_reply,
                                     xcb_input_query_device_state(server, quint8(m_syntheticDevice)));
    if (device && device->num_classes > 0) {
        const auto* const state = reinterpret_cast<const xcb_input_key_state_t*>(
            xcb_input_query_device_state_classes_iterator(device.get()).data);
        for (int key = 8; state->class_id == XCB_INPUT_INPUT_CLASS_KEY && key < 256; ++key) {
            if (state->keys[key / 8] >> key % 8 & 1)
                m_heldOnOwnDevice.insert(quint8(key));
        }
    }

    connect(&m_server, &X11Connection::received, this, &X11Keyboard::receive);
    qApp->installNativeEventFilter(this);
}

QList<quint8> X11Keyboard::codes(xcb_keysym_t symbol)
{
    if (!m_isAvailable || symbol == XCB_NO_SYMBOL) // this is the symbol of keys without a function
        return {};
    const std::unique_ptr<xcb_keycode_t, decltype(&free)> keys(xcb_key_symbols_get_keycode(m_symbols, symbol), free);
    QList<quint8> found;
    for (const xcb_keycode_t* key = keys.get(); key && *key; ++key)
        found << *key;
    return found;
}

bool X11Keyboard::isHeld(std::initializer_list<xcb_keysym_t> symbols)
{
    return std::ranges::any_of(symbols, [this](xcb_keysym_t symbol) {
        return std::ranges::any_of(codes(symbol), [this](quint8 key) { return isDown(key); });
    });
}

void X11Keyboard::forgetReleased()
{
    if (m_heldKeys.empty())
        return;
    const auto held = m_heldKeys;
    const auto server = m_server.ask(xcb_query_keymap_reply, xcb_query_keymap(m_server.get()));
    m_server.readEvents(); // these releases were reported
    const auto isReleased = [&](const auto& pressed) {
        const quint8 key = pressed.first;
        return held.contains(key) && server && !(server->keys[key / 8] >> key % 8 & 1);
    };
    m_lastChange = std::chrono::steady_clock::now();
    if (std::erase_if(m_heldKeys, isReleased) > 0)
        Q_EMIT heldChanged();
}

void X11Keyboard::forgetPressedBefore(std::chrono::steady_clock::time_point moment)
{
    const QList<quint8> shiftKeys = codes(XKB_KEY_Shift_L) + codes(XKB_KEY_Shift_R);
    const auto isOld = [&](const auto& pressed) {
        return pressed.second < moment && !shiftKeys.contains(pressed.first);
    };
    m_pendingOwnKeys.clear(); // if a menu has received them, the user's next Shift would be taken for Quorin's
    m_lastChange = std::chrono::steady_clock::now();
    if (std::erase_if(m_heldKeys, isOld) > 0)
        Q_EMIT heldChanged();
}

quint8 X11Keyboard::activeCode(xcb_keysym_t symbol)
{
    const QList<quint8> keys = codes(symbol);
    xkb_keymap* const layouts = keys.size() > 1 ? this->layouts() : nullptr; // this takes a few milliseconds
    if (!layouts)
        return keys.value(0);
    const auto pointer = m_server.ask(xcb_query_pointer_reply, xcb_query_pointer(m_server.get(), m_server.root()));
    const xkb_layout_index_t layout = pointer ? pointer->mask >> 13 & 3 : 0;
    const auto active = std::ranges::find_if(keys, [&](quint8 key) {
        const xkb_keysym_t* meant = nullptr;
        return xkb_keymap_key_get_syms_by_level(layouts, key, layout, 0, &meant) == 1 && *meant == symbol;
    });
    return active == keys.end() ? keys.first() : *active;
}

xkb_keymap* X11Keyboard::layouts()
{
    if (m_layouts || !m_usesXkb)
        return m_layouts.get();
    // `m_symbols` only knows two layouts.
    const std::unique_ptr<xkb_context, decltype(&xkb_context_unref)> context(
        xkb_context_new(XKB_CONTEXT_NO_DEFAULT_INCLUDES), xkb_context_unref);
    m_layouts.reset(xkb_x11_keymap_new_from_device(context.get(), m_output.get(),
                                                   xkb_x11_get_core_keyboard_device_id(m_output.get()),
                                                   XKB_KEYMAP_COMPILE_NO_FLAGS));
    return m_layouts.get();
}

bool X11Keyboard::mayHideSelection(xcb_window_t window, std::chrono::steady_clock::time_point moved)
{
    if (!m_possibleSelections)
        return false;
    synchronize();
    return std::max(m_possibleSelections->lastIn(window), moved) > m_primarySelection.lastWrittenIn(window);
}

bool X11Keyboard::mayHideRefusedSelection(xcb_window_t window)
{
    if (!m_possibleSelections)
        return false;
    synchronize();
    const auto selected = m_possibleSelections->lastLikelyIn(window);
    return selected > m_primarySelection.lastTouched(window, false) ||
           m_primarySelection.mayBeUnreportedIn(window, selected);
}

bool X11Keyboard::mayOwnPrimarySelection(xcb_window_t window)
{
    if (!X11Selection::isOwnedBy(window, X11Selection::ownerOf("PRIMARY")))
        return false;
    synchronize();
    return m_primarySelection.mayBeIn(window);
}

std::chrono::steady_clock::time_point X11Keyboard::lastTyped()
{
    synchronize();
    return m_lastTyped;
}

std::chrono::steady_clock::time_point X11Keyboard::lastKey()
{
    synchronize();
    return m_lastKey;
}

bool X11Keyboard::affectsText(quint8 key)
{
    return !m_swallowedKeys.contains(key) && !isModifier(key) && !isDesktopKey(key);
}

bool X11Keyboard::isDesktopShortcut(quint8 key)
{
    quint16 modifiers = 0;
    for (const auto& [symbols, mask] : std::initializer_list<std::pair<std::array<xcb_keysym_t, 2>, quint16>>{
             {{XKB_KEY_Shift_L, XKB_KEY_Shift_R}, XCB_MOD_MASK_SHIFT},
             {{XKB_KEY_Control_L, XKB_KEY_Control_R}, XCB_MOD_MASK_CONTROL},
             {{XKB_KEY_Alt_L, XKB_KEY_Alt_R}, XCB_MOD_MASK_1},
             {{XKB_KEY_Super_L, XKB_KEY_Super_R}, XCB_MOD_MASK_4}}) {
        if (isHeld({symbols[0], symbols[1]}))
            modifiers |= mask;
    }
    // The server only lets one program have a shortcut.
    const auto request = xcb_grab_key_checked(m_output.get(), false, m_output.root(), modifiers, key,
                                              XCB_GRAB_MODE_ASYNC, XCB_GRAB_MODE_ASYNC);
    const std::unique_ptr<xcb_generic_error_t, decltype(&free)> refusal(xcb_request_check(m_output.get(), request),
                                                                        free);
    if (!refusal)
        xcb_ungrab_key(m_output.get(), key, m_output.root(), modifiers);
    xcb_flush(m_output.get());
    return refusal != nullptr;
}

char32_t X11Keyboard::character(quint8 key)
{
    xkb_keymap* const layouts = this->layouts();
    const auto pointer = m_server.ask(xcb_query_pointer_reply, xcb_query_pointer(m_server.get(), m_server.root()));
    if (!layouts || !pointer || keepsSelection(key) || isHeld({XKB_KEY_Control_L, XKB_KEY_Control_R}))
        return 0;
    const std::unique_ptr<xkb_state, decltype(&xkb_state_unref)> state(xkb_state_new(layouts), xkb_state_unref);
    // Only take Caps Lock and Num Lock from the server. Other modifiers may have been released since the key press.
    const xkb_mod_mask_t locked = pointer->mask & (XCB_MOD_MASK_LOCK | XCB_MOD_MASK_2);
    xkb_state_update_mask(state.get(), 0, 0, locked, 0, 0, pointer->mask >> 13 & 3);
    for (const auto& [held, moment] : m_heldKeys) {
        if (isModifier(held))
            xkb_state_update_key(state.get(), held, XKB_KEY_DOWN);
    }
    return xkb_state_key_get_utf32(state.get(), key);
}

bool X11Keyboard::isGrabbed()
{
    xcb_connection_t* const server = m_server.get();
    const auto reply =
        m_server.ask(xcb_grab_keyboard_reply, xcb_grab_keyboard(server, false, m_server.root(), XCB_CURRENT_TIME,
                                                                XCB_GRAB_MODE_ASYNC, XCB_GRAB_MODE_ASYNC));
    if (reply && reply->status == XCB_GRAB_STATUS_SUCCESS)
        xcb_ungrab_keyboard(server, XCB_CURRENT_TIME);
    xcb_flush(server);
    return reply && reply->status == XCB_GRAB_STATUS_ALREADY_GRABBED;
}

void X11Keyboard::swallow(xcb_keysym_t symbol)
{
    for (const quint8 key : std::exchange(m_swallowedKeys, codes(symbol)))
        xcb_ungrab_key(m_server.get(), key, m_server.root(), XCB_MOD_MASK_ANY);
    m_swallowedKeys.removeIf([this](quint8 key) { return isModifier(key); });
    for (const quint8 key : std::as_const(m_swallowedKeys))
        xcb_grab_key(m_server.get(), false, m_server.root(), XCB_MOD_MASK_ANY, key, XCB_GRAB_MODE_ASYNC,
                     XCB_GRAB_MODE_ASYNC);
    xcb_flush(m_server.get());
}

void X11Keyboard::pressAndRelease(const QList<xcb_keysym_t>& keys)
{
    const bool isModified = keys.size() > 1;
    const xcb_keysym_t modifier = isModified ? keys.first() : XKB_KEY_Shift_L;
    // Releasing a key that nobody holds makes the server switch to the layout of Quorin's own keyboard, and does
    // nothing else. Do that before looking up keys: the desktop may have set only the real keyboard's layout.
    constexpr quint8 unusedKey = 8;
    press(unusedKey, false);
    synchronize();
    // Look up the keys first, because that can take a while. What follows depends on the keys that the user is
    // holding, so `m_heldKeys` has to be up to date.
    const quint8 defaultKey = activeCode(modifier);
    QList<quint8> otherKeys;
    for (const xcb_keysym_t key : keys.sliced(isModified))
        otherKeys << activeCode(key);
    synchronize();
    std::set<quint8> releasedKeys;
    for (const auto& [held, moment] : m_heldKeys)
        releasedKeys.insert(held);
    // Release every modifier, because the user may be pressing any of them right now, such as Shift for a capital
    // letter. Ctrl+Shift+Insert would paste something else.
    for (int held = 8; held < 256; ++held) {
        if (isModifier(quint8(held)))
            releasedKeys.insert(quint8(held));
    }
    // If one key of the pair is held, press that one: pressing both switches the layout for some users.
    const QList<quint8> bothSides = codes(modifier) + codes(modifier + 1);
    const auto heldSide = std::ranges::find_if(bothSides, [this](quint8 key) { return isDown(key); });
    const bool isHeld = heldSide != bothSides.end();
    const quint8 modifierKey = isHeld ? *heldSide : defaultKey;
    // Grab the server to keep out keys from other programs, such as an on-screen keyboard.
    xcb_grab_server(m_output.get());
    // Press the modifier before releasing the others, because pressing and releasing only Alt opens the menu bar. Press
    // it even if the user is holding it: they may be about to let go, and Ctrl+V would type a V.
    if (m_heldOnOwnDevice.contains(modifierKey))
        press(modifierKey, false); // otherwise, the server ignores the next press
    press(modifierKey, true);
    if (isHeld)
        m_heldOnOwnDevice.insert(modifierKey);
    releasedKeys.erase(modifierKey);
    for (const quint8 held : releasedKeys)
        press(held, false);
    if (!isModified)
        press(modifierKey, false);
    const quint8 lockedModifiers = lockModifiers(0);
    for (const quint8 key : std::as_const(otherKeys)) {
        press(key, true);
        press(key, false);
    }
    // Keep the user's own Ctrl: if they're saving right now, the S would be a letter without it. But release Shift,
    // because KDE's editor only reports its selection then.
    const bool isShift = modifier == XKB_KEY_Shift_L;
    if (isModified && (isShift || !isHeld))
        press(modifierKey, false);
    if (isModified && isShift && isHeld)
        press(modifierKey, true);
    if (!isModified || !isHeld)
        releasedKeys.insert(modifierKey); // the user may have pressed it in the meantime
    lockModifiers(lockedModifiers);
    xcb_ungrab_server(m_output.get());
    synchronize();

    // Only press modifiers again. If the user is still holding Enter, it would run the line in a terminal.
    for (const quint8 held : releasedKeys) {
        if (m_heldKeys.contains(held) && isModifier(held)) {
            m_heldOnOwnDevice.insert(held);
            press(held, true);
        }
    }
    synchronize();
}

bool X11Keyboard::nativeEventFilter(const QByteArray&, void* message, qintptr*)
{
    // The key may close one of Quorin's windows, so note it before another window has the focus.
    if ((static_cast<const xcb_generic_event_t*>(message)->response_type & 0x7f) == XCB_KEY_PRESS)
        synchronize();
    return false;
}

void X11Keyboard::receive(const xcb_generic_event_t* event)
{
    const int type = event->response_type & 0x7f;
    if (type == XCB_MAPPING_NOTIFY) {
        xcb_mapping_notify_event_t mapping = *reinterpret_cast<const xcb_mapping_notify_event_t*>(event);
        xcb_refresh_keyboard_mapping(m_symbols, &mapping);
        m_layouts.reset();
        // Fetch the new symbols now, while events are being read, or keys that arrive with the reply would be missed.
        code(XKB_KEY_Shift_L);
    } else if (type == XCB_GE_GENERIC) {
        const auto* const key = reinterpret_cast<const xcb_input_raw_key_press_event_t*>(event);
        if (key->extension != m_inputExtension)
            return;
        m_lastChange = X11Connection::momentOf(key->time);
        if (key->event_type == XCB_INPUT_RAW_BUTTON_PRESS) {
            if (key->detail <= XCB_BUTTON_INDEX_3) // the others are the wheel and the buttons for Back and Forward
                m_primarySelection.notePress(
                    xcb_button_t(key->detail),
                    isHeld({XKB_KEY_Shift_L, XKB_KEY_Shift_R, XKB_KEY_Control_L, XKB_KEY_Control_R, XKB_KEY_Alt_L}));
            if (m_possibleSelections)
                m_possibleSelections->noteClick();
            Q_EMIT buttonPressed(xcb_button_t(key->detail));
        } else if (key->event_type == XCB_INPUT_RAW_BUTTON_RELEASE) {
            if (key->detail == XCB_BUTTON_INDEX_1)
                m_primarySelection.noteRelease();
        } else {
            noteKey(key->detail, key->event_type == XCB_INPUT_RAW_KEY_PRESS, key->sourceid);
        }
    }
}

void X11Keyboard::noteKey(quint8 key, bool isPressed, quint16 device)
{
    // On-screen keyboards and remote desktops use the same device as Quorin. In a Wayland session, there's only one
    // device.
    const bool mayBeOwn = device == m_syntheticDevice || session() != Session::x11;
    if (mayBeOwn && !m_pendingOwnKeys.empty() && m_pendingOwnKeys.front() == std::pair(key, isPressed)) {
        m_pendingOwnKeys.pop_front();
        return;
    }
    if (isPressed) {
        m_heldKeys.emplace(key, m_lastChange);
        if (device == m_syntheticDevice)
            m_heldOnOwnDevice.insert(key);
        if (affectsText(key)) {
            m_lastKey = std::chrono::steady_clock::now();
            // With Shift, the key may belong to another shortcut, which only begins like the chord for dictation.
            if (!isCopyOrSave(key) || isHeld({XKB_KEY_Shift_L, XKB_KEY_Shift_R}))
                m_lastTyped = std::chrono::steady_clock::now();
            if (mayEndSelection(key)) {
                const xcb_window_t window = m_primarySelection.activeWindow();
                m_primarySelection.noteTyping(window, writes(key) && !keepsSelection(key));
                if (m_possibleSelections)
                    m_possibleSelections->noteKey(window, key);
            }
        }
    } else {
        m_heldKeys.erase(key);
        // The user has released the real key. If Quorin's device is holding it as well, release it there, too.
        if (m_heldOnOwnDevice.erase(key) && device != m_syntheticDevice)
            press(key, false);
    }
    if (m_swallowedKeys.contains(key) && isPressed) {
        // Otherwise, the grab would keep the keyboard from the active application.
        xcb_ungrab_keyboard(m_server.get(), XCB_CURRENT_TIME);
    }
    xcb_flush(m_server.get());
    xcb_flush(m_output.get());
    Q_EMIT heldChanged();
    if (isPressed)
        Q_EMIT keyPressed(key);
}

bool X11Keyboard::keepsSelection(quint8 key)
{
    // Shortcuts with Alt or Super are for menus and windows.
    return isCopyOrSave(key) || isHeld({XKB_KEY_Alt_L, XKB_KEY_Alt_R, XKB_KEY_Super_L, XKB_KEY_Super_R});
}

bool X11Keyboard::mayEndSelection(quint8 key)
{
    if (!keepsSelection(key))
        return true;
    // In a terminal, Alt and a digit or letter may switch to another tab, or go to the program that runs there.
    return isHeld({XKB_KEY_Alt_L}) && writes(key) &&
           Workspace::shared().frontmostApplication().value_or(Application()).kind == ApplicationKind::terminal;
}

bool X11Keyboard::isCopyOrSave(quint8 key)
{
    return isHeld({XKB_KEY_Control_L, XKB_KEY_Control_R}) &&
           (key == activeCode(XKB_KEY_c) || key == code(XKB_KEY_Insert) || key == activeCode(XKB_KEY_s));
}

bool X11Keyboard::writes(quint8 key)
{
    // Enter and the keys that delete text count as characters, too.
    const xcb_keysym_t symbol = xcb_key_symbols_get_keysym(m_symbols, key, 0);
    return xkb_keysym_to_utf32(symbol) != 0 && symbol != XKB_KEY_Tab && symbol != XKB_KEY_Escape &&
           !isHeld({XKB_KEY_Control_L, XKB_KEY_Control_R});
}

void X11Keyboard::press(quint8 key, bool isPressed)
{
    m_pendingOwnKeys.emplace_back(key, isPressed);
    xcb_test_fake_input(m_output.get(), isPressed ? XCB_KEY_PRESS : XCB_KEY_RELEASE, key, XCB_CURRENT_TIME, XCB_NONE, 0,
                        0, 0);
}

quint8 X11Keyboard::lockModifiers(quint8 modifiers)
{
    if (!m_usesXkb)
        return 0;
    xcb_connection_t* const server = m_output.get();
    // Shortcuts work with Caps Lock and Num Lock.
    constexpr quint8 affected = 0xff & ~(XCB_MOD_MASK_LOCK | XCB_MOD_MASK_2);
    const auto before = m_output.ask(xcb_xkb_get_state_reply, xcb_xkb_get_state(server, XCB_XKB_ID_USE_CORE_KBD));
    xcb_xkb_latch_lock_state(server, XCB_XKB_ID_USE_CORE_KBD, affected, modifiers, false, 0, affected, false, 0);
    return before ? before->lockedMods : 0;
}

void X11Keyboard::synchronize()
{
    if (!m_isAvailable)
        return;
    m_output.synchronize();
    m_server.synchronize();
    m_server.readEvents();
}

bool X11Keyboard::isModifier(quint8 key)
{
    const xcb_keysym_t symbol = xcb_key_symbols_get_keysym(m_symbols, key, 0);
    return (symbol >= XKB_KEY_Shift_L && symbol <= XKB_KEY_Hyper_R) || symbol == XKB_KEY_ISO_Level3_Shift ||
           symbol == XKB_KEY_ISO_Level5_Shift || symbol == XKB_KEY_Mode_switch;
}

bool X11Keyboard::isDesktopKey(quint8 key)
{
    static constexpr xcb_keysym_t others[] = {XKB_KEY_F11, XKB_KEY_Print, XKB_KEY_Pause, XKB_KEY_Scroll_Lock,
                                              XKB_KEY_Num_Lock};
    static constexpr xcb_keysym_t textKeys[] = {XKB_KEY_XF86Back, XKB_KEY_XF86Forward, XKB_KEY_XF86Cut,
                                                XKB_KEY_XF86Paste, XKB_KEY_XF86Clear};
    const xcb_keysym_t symbol = xcb_key_symbols_get_keysym(m_symbols, key, 0);
    const bool switchesLayout = symbol >= XKB_KEY_ISO_Lock && symbol <= XKB_KEY_ISO_Level5_Lock;
    const bool isMedia = symbol >= XKB_KEY_XF86MonBrightnessUp && symbol <= 0x1008ffff;
    return switchesLayout || std::ranges::count(others, symbol) || (isMedia && !std::ranges::count(textKeys, symbol));
}
