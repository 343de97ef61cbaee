/*
 * Combines the user's input with the X server's events to tell whether a program still shows its
 * selection or has only a caret. The `note` methods and `receive` change the same two fields,
 * `m_owner` and `m_caret`, and clear them through `forgetIfIn`. A press saves the mark that it may
 * clear, and `noteRelease` can bring it back, so a press has to be reported before its release.
 */
#include "platform/linux/x11/X11Mark.h"

#include "platform/linux/x11/X11Selection.h"

#include <algorithm>
#include <xcb/xfixes.h>

X11Mark::X11Mark(X11Connection& server) : m_server(server)
{
    const xcb_query_extension_reply_t* const extension = xcb_get_extension_data(server.get(), &xcb_xfixes_id);
    // Without XFixes, `receive` is never connected, so `m_owner` stays `XCB_NONE` and `isShownIn`
    // returns false for every window.
    if (!extension->present)
        return;
    m_changed = extension->first_event + XCB_XFIXES_SELECTION_NOTIFY;
    // The server refuses the next request unless the version was negotiated.
    server.ask(xcb_xfixes_query_version_reply, xcb_xfixes_query_version(server.get(), 1, 0));
    xcb_xfixes_select_selection_input(server.get(), server.root(), XCB_ATOM_PRIMARY,
                                      XCB_XFIXES_SELECTION_EVENT_MASK_SET_SELECTION_OWNER |
                                          XCB_XFIXES_SELECTION_EVENT_MASK_SELECTION_WINDOW_DESTROY |
                                          XCB_XFIXES_SELECTION_EVENT_MASK_SELECTION_CLIENT_CLOSE);
    xcb_flush(server.get());
    connect(&server, &X11Connection::received, this, &X11Mark::receive);
}

void X11Mark::noteTyping(bool isText)
{
    if (const auto reply = m_server.ask(xcb_get_input_focus_reply, xcb_get_input_focus(m_server.get())))
        noteChange(reply->focus, isText);
}

void X11Mark::noteChange(xcb_window_t window, bool isText)
{
    m_touches[X11Selection::programOf(window)] = std::chrono::steady_clock::now();
    // Forget the old state before setting `m_caret`, because `forgetIfIn` would clear a new caret
    // in the same program.
    forgetIfIn(window);
    // A release after this change must not bring back the mark from before the press.
    m_atPress = XCB_NONE;
    if (isText) {
        m_caret = window;
        m_server.watchEnd(window);
    }
}

void X11Mark::notePress(bool isFirst, bool isModified)
{
    const auto now = std::chrono::steady_clock::now();
    const xcb_window_t caret = m_caret;
    // Save this before the loop, in which `forgetIfIn` may clear `m_owner`.
    m_atPress = m_owner;
    const QPoint place = m_server.pointer();
    const QList<xcb_window_t> windows = m_server.windowsUnderPointer();
    for (const xcb_window_t window : windows) {
        m_touches[X11Selection::programOf(window)] = now;
        if (isFirst)
            forgetIfIn(window);
    }
    if (!isFirst)
        return;
    m_pressedAt = place;
    // The exchange also stores this press for the next comparison. Of three presses at 0, 500 and
    // 1000 ms, the third counts too, because it's only 500 ms after the second.
    const bool isSecond = now - std::exchange(m_pressed, now) < 600ms; // a double click selects a word
    if (!isModified && !isSecond && !X11Selection::areOfOneProgram(windows.value(0), caret))
        m_caret = caret;
}

void X11Mark::noteRelease()
{
    constexpr int tremor = 3;
    constexpr int line = 20;
    if (m_caret == XCB_NONE && m_atPress == XCB_NONE)
        return;
    // The distance is the sum of both directions: 2 pixels across and 1 down make 3, which keeps
    // the caret. With 6 and 4, the caret is dropped, but only more than 20 can restore the mark.
    const int way = (m_server.pointer() - m_pressedAt).manhattanLength();
    if (way > tremor)
        m_caret = XCB_NONE;
    // If the pointer was over text, this has selected something, and the program reports it. If it was a scroll bar,
    // the old selection is still there.
    if (way > line && m_owner == XCB_NONE)
        m_owner = m_atPress;
}

bool X11Mark::isShownIn(xcb_window_t window) const
{
    return m_owner != XCB_NONE && X11Selection::areOfOneProgram(m_owner, window);
}

bool X11Mark::isCaretAloneIn(xcb_window_t window) const
{
    // In some programs, another window inside the program's own window has the focus.
    for (xcb_window_t inner = m_caret; X11Selection::areOfOneProgram(inner, window);) {
        if (inner == window)
            return true;
        const auto reply = m_server.ask(xcb_query_tree_reply, xcb_query_tree(m_server.get(), inner));
        inner = reply ? reply->parent : XCB_NONE;
    }
    return false;
}

std::chrono::steady_clock::time_point X11Mark::lastTouched(xcb_window_t window, bool isMarked) const
{
    const xcb_window_t program = X11Selection::programOf(window);
    return isMarked ? std::max(m_touches.value(program), m_losses.value(program)) : m_touches.value(program);
}

void X11Mark::receive(const xcb_generic_event_t* event)
{
    const int type = event->response_type & 0x7f;
    if (type == XCB_DESTROY_NOTIFY && reinterpret_cast<const xcb_destroy_notify_event_t*>(event)->window == m_caret)
        m_caret = XCB_NONE;
    if (type != m_changed)
        return;
    const xcb_window_t owner = reinterpret_cast<const xcb_xfixes_selection_notify_event_t*>(event)->owner;
    forgetIfIn(owner);
    m_owner = owner;
    // Unlike `m_owner`, `m_holder` survives typing and clicks, so a loss is recorded even if the
    // mark was no longer shown.
    if (const xcb_window_t before = std::exchange(m_holder, owner); !X11Selection::areOfOneProgram(before, owner))
        m_losses[X11Selection::programOf(before)] = std::chrono::steady_clock::now();
}

void X11Mark::forgetIfIn(xcb_window_t window)
{
    if (isShownIn(window))
        m_owner = XCB_NONE;
    if (X11Selection::areOfOneProgram(m_caret, window))
        m_caret = XCB_NONE;
}
