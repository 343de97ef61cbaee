/*
 * Tracks which X11 windows show selected text, and which one is known to have only a caret, by
 * combining reports of the primary selection's owner with the user's keys and clicks. Selections
 * are stored by main window along with the owner that reported them. A press takes the selection
 * away provisionally, and the release may put it back. `watch` has to run before any reports
 * arrive, while the note methods pass in the user's input.
 */
#include "platform/linux/activity/X11PrimarySelection.h"

#include "platform/linux/x11/X11Selection.h"

#include <algorithm>
#include <xcb/xfixes.h>

void X11PrimarySelection::watch()
{
    X11Connection& server = m_server;
    const xcb_query_extension_reply_t* const extension = xcb_get_extension_data(server.get(), &xcb_xfixes_id);
    // Without the XFixes extension, `receive` is never connected, so no owner gets noted.
    if (!extension->present)
        return;
    // The server assigns extensions their event numbers at run time, so the number is relative to
    // the extension's first event.
    m_changeEvent = extension->first_event + XCB_XFIXES_SELECTION_NOTIFY;
    // The server refuses the next request unless the version was negotiated.
    server.ask(xcb_xfixes_query_version_reply, xcb_xfixes_query_version(server.get(), 1, 0));
    xcb_xfixes_select_selection_input(server.get(), server.root(), XCB_ATOM_PRIMARY,
                                      XCB_XFIXES_SELECTION_EVENT_MASK_SET_SELECTION_OWNER |
                                          XCB_XFIXES_SELECTION_EVENT_MASK_SELECTION_WINDOW_DESTROY |
                                          XCB_XFIXES_SELECTION_EVENT_MASK_SELECTION_CLIENT_CLOSE);
    // XCB buffers requests, and no reply is awaited here that would send this one.
    xcb_flush(server.get());
    connect(&server, &X11Connection::received, this, &X11PrimarySelection::receive);
}

void X11PrimarySelection::noteTyping(xcb_window_t active, bool isText)
{
    endSelection(active, isText);
    // The focus can be in a window inside the active one, or in another one, so both are updated.
    if (const auto reply = m_server.ask(xcb_get_input_focus_reply, xcb_get_input_focus(m_server.get())))
        noteChange(reply->focus, isText);
}

void X11PrimarySelection::noteChange(xcb_window_t window, bool isText)
{
    m_lastTouches[X11Selection::programOf(window)] = std::chrono::steady_clock::now();
    endSelection(mainWindow(window), isText);
    forgetCaretIn(window);
    // The selection is gone for good now, so a later release must not restore it.
    m_removedByPress = {};
    if (isText) {
        // Only after writing text is it known that there's just a caret. This has to follow
        // `forgetCaretIn`, which would clear it again.
        m_caretWindow = window;
        m_server.watchEnd(window);
    }
}

void X11PrimarySelection::endSelection(xcb_window_t window, bool isText)
{
    m_windowsWithSelection.remove(window);
    if (isText)
        m_lastWritten[window] = std::chrono::steady_clock::now();
}

void X11PrimarySelection::notePress(xcb_button_t button, bool isModified)
{
    const auto now = std::chrono::steady_clock::now();
    const xcb_window_t caret = m_caretWindow;
    const bool isLeftButton = button == XCB_BUTTON_INDEX_1;
    m_removedByPress = {};
    const QPoint position = m_server.pointer();
    const QList<xcb_window_t> windows = m_server.windowsUnderPointer();
    for (const xcb_window_t window : windows) {
        m_lastTouches[X11Selection::programOf(window)] = now;
        // The right button usually opens a menu and keeps the selection. For other buttons, the
        // entry is taken out but remembered for `noteRelease`. Nested windows share a main window,
        // and once its entry is taken, the inner ones don't overwrite what was remembered.
        if (const xcb_window_t shown = mainWindow(window);
            button != XCB_BUTTON_INDEX_3 && m_windowsWithSelection.contains(shown))
            m_removedByPress = {shown, m_windowsWithSelection.take(shown)};
        if (isLeftButton)
            forgetCaretIn(window);
    }
    if (!isLeftButton)
        return;
    m_pressPosition = position;
    // The exchange also stores this press for the next comparison. Left presses at 1,000 and 1,500
    // ms are a double click, being 500 ms apart.
    m_isDoubleClick = now - std::exchange(m_pressTime, now) < 600ms; // a double click selects a word
    if (!isModified && !m_isDoubleClick && !X11Selection::belongToSameProgram(windows.value(0), caret))
        m_caretWindow = caret;
}

void X11PrimarySelection::noteRelease()
{
    constexpr int clickTolerance = 3;
    constexpr int lineHeight = 20;
    // Emptying it here ensures that one press restores a selection at most once.
    const auto [shown, owner] = std::exchange(m_removedByPress, {});
    // Moving 2 pixels right and 2 down gives 4, which counts as a drag but is too short to restore
    // the old selection. Moving 30 pixels down does both.
    const int distance = (m_server.pointer() - m_pressPosition).manhattanLength();
    if (distance > clickTolerance || m_isDoubleClick)
        m_lastDrags[activeWindow()] = m_pressTime;
    else
        m_lastDrags.remove(activeWindow());
    // A drag may have selected text, so it's no longer certain that there's only a caret.
    if (distance > clickTolerance)
        m_caretWindow = XCB_NONE;
    // If the user dragged the pointer over text, that has selected something, and the program reports it. If they
    // dragged a scroll bar, the old selection is still there.
    if (distance > lineHeight && shown != XCB_NONE)
        m_windowsWithSelection.insert(shown, owner);
}

bool X11PrimarySelection::hasOnlyCaretIn(xcb_window_t window) const
{
    // In some programs, another window inside the program's own window has the focus.
    for (xcb_window_t inner = m_caretWindow; X11Selection::belongToSameProgram(inner, window);) {
        if (inner == window)
            return true;
        const auto reply = m_server.ask(xcb_query_tree_reply, xcb_query_tree(m_server.get(), inner));
        inner = reply ? reply->parent : XCB_NONE;
    }
    return false;
}

bool X11PrimarySelection::mayBeUnreportedIn(xcb_window_t window,
                                            std::chrono::steady_clock::time_point selectedWithKeys) const
{
    const bool hasReported = std::ranges::any_of(
        m_owners, [window](xcb_window_t owner) { return X11Selection::belongToSameProgram(owner, window); });
    // Programs that have reported a selection are trusted to report the next one. For others,
    // input decides: a drag at 2,000 ms counts if the last writing was at 1,500 ms, but not if it
    // was at 2,500 ms.
    return !hasReported && std::max(selectedWithKeys, m_lastDrags.value(mainWindow(window))) > lastWrittenIn(window);
}

std::chrono::steady_clock::time_point X11PrimarySelection::lastTouched(xcb_window_t window, bool isSelected) const
{
    const xcb_window_t program = X11Selection::programOf(window);
    // While something is selected, losing the primary selection to another program counts as a
    // touch, too.
    return isSelected ? std::max(m_lastTouches.value(program), m_lastLosses.value(program))
                      : m_lastTouches.value(program);
}

xcb_window_t X11PrimarySelection::mainWindow(xcb_window_t window) const
{
    // The limit also ends the loop if windows name each other as parents.
    constexpr int maxDepth = 5; // submenus belong to their menu
    for (int depth = 0; depth < maxDepth; ++depth) {
        const quint32 parent = m_server.number(window, "WM_TRANSIENT_FOR").value_or(XCB_NONE);
        if (parent == XCB_NONE || parent == m_server.root())
            break;
        window = parent;
    }
    return window;
}

xcb_window_t X11PrimarySelection::activeWindow() const
{
    return mainWindow(m_server.activeWindow());
}

void X11PrimarySelection::receive(const xcb_generic_event_t* event)
{
    const int type = event->response_type & 0x7f;
    if (type == XCB_DESTROY_NOTIFY) {
        const xcb_window_t window = reinterpret_cast<const xcb_destroy_notify_event_t*>(event)->window;
        if (window == m_caretWindow)
            m_caretWindow = XCB_NONE;
        // The destroyed window is compared with the owners, which are the values here. The keys
        // are main windows.
        m_windowsWithSelection.removeIf([window](const auto& shown) { return shown.value() == window; });
        m_owners.remove(window);
    } else if (type == m_changeEvent) {
        noteOwner(reinterpret_cast<const xcb_xfixes_selection_notify_event_t*>(event)->owner);
    }
}

void X11PrimarySelection::noteOwner(xcb_window_t owner)
{
    const xcb_window_t before = std::exchange(m_owner, owner);
    // A program that replaces its own selection hasn't lost it.
    if (!X11Selection::belongToSameProgram(before, owner))
        m_lastLosses[X11Selection::programOf(before)] = std::chrono::steady_clock::now();
    const xcb_window_t selectionWindow = std::exchange(m_selectionWindow, XCB_NONE);
    if (owner == XCB_NONE) { // the program itself has given up the selection
        // If another program takes over instead, the old entry stays, because the earlier window
        // may still show its selection.
        m_windowsWithSelection.remove(selectionWindow);
        return;
    }
    forgetCaretIn(owner);
    m_lastReport = std::chrono::steady_clock::now();
    m_owners.insert(owner);
    m_server.watchEnd(owner);
    m_selectionWindow = frontWindowOf(owner);
    // The owner may have no window in the list. Then its report still counts, but no window is
    // marked.
    if (m_selectionWindow != XCB_NONE)
        m_windowsWithSelection.insert(m_selectionWindow, owner);
}

xcb_window_t X11PrimarySelection::frontWindowOf(xcb_window_t owner) const
{
    const auto isOwners = [owner](xcb_window_t window) { return X11Selection::isOwnedBy(window, owner); };
    if (const xcb_window_t active = activeWindow(); isOwners(active))
        return active;
    // On a busy computer, the user may have moved on to another program before the selection is reported.
    const QList<xcb_window_t> windows = m_server.numbers(m_server.root(), "_NET_CLIENT_LIST_STACKING"); // topmost last
    // Searching backwards finds the topmost match. If the stack is A, B, C from the bottom and the
    // owner has A and B, this gives B.
    const auto top = std::find_if(windows.rbegin(), windows.rend(), isOwners);
    return top == windows.rend() ? XCB_NONE : mainWindow(*top);
}

void X11PrimarySelection::forgetCaretIn(xcb_window_t window)
{
    // This compares programs, since the caret may be in a different window of the same one.
    if (X11Selection::belongToSameProgram(m_caretWindow, window))
        m_caretWindow = XCB_NONE;
}
