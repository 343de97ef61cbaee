/*
 * Sorts key presses and clicks from the X server into writing, cursor moves, shortcuts, and
 * pastes, and stores them for the window that received them. Keys go to the active window. Clicks
 * go to the ordinary window under the pointer, or to the active one if they hit its menu. A
 * connection of its own watches for changes of the active window, which tell whether a click only
 * returned to a window, and for closed windows, whose records are dropped.
 */
#include "platform/linux/activity/X11Activity.h"

#include "platform/linux/activity/CaretKeys.h"
#include "platform/linux/x11/X11Keyboard.h"
#include "platform/linux/x11/X11Selection.h"
#include "platform/Workspace.h"

#include <algorithm>
#include <QWidget>

using Clock = std::chrono::steady_clock;

X11Activity::X11Activity(X11Keyboard& keyboard) : m_keyboard(keyboard)
{
    connect(&keyboard, &X11Keyboard::keyPressed, this, &X11Activity::noteKey);
    connect(&keyboard, &X11Keyboard::buttonPressed, this, [this](xcb_button_t button) {
        // X11 reports scrolling as presses of buttons 4 to 7, and scrolling doesn't move the
        // cursor.
        const bool isWheel = button >= XCB_BUTTON_INDEX_4 && button <= 7;
        if (!isWheel)
            findClick();
    });
    connect(&keyboard, &X11Keyboard::pasted, this,
            [this](xcb_window_t window, const QString& text) { changedIn(window).notePaste(text); });
    m_server.watch(m_server.root(), XCB_EVENT_MASK_PROPERTY_CHANGE); // such as another active window
    connect(&m_server, &X11Connection::received, this, &X11Activity::receive);
}

X11Activity::TimePoint X11Activity::lastMoveAround(quint32 window) const
{
    // Clicks outside ordinary windows count for every program, because it's unknown which one they
    // affect.
    return std::max(m_lastMoves.value(X11Selection::programOf(window)), m_lastClickOutside);
}

void X11Activity::receive(const xcb_generic_event_t* event)
{
    // The highest bit only marks events that another client has sent, so it's masked out before
    // comparing types.
    const int type = event->response_type & 0x7f;
    if (type == XCB_DESTROY_NOTIFY) {
        // A new window may get the ID of a closed one.
        m_windows.remove(reinterpret_cast<const xcb_destroy_notify_event_t*>(event)->window);
    } else if (type == XCB_PROPERTY_NOTIFY) {
        const auto* const change = reinterpret_cast<const xcb_property_notify_event_t*>(event);
        const quint32 before = m_activeWindow;
        if (change->atom == m_server.atom("_NET_ACTIVE_WINDOW"))
            m_activeWindow = m_server.activeWindow();
        if (m_activeWindow != before) // some window managers only confirm it
            m_activation = X11Connection::momentOf(change->time);
    }
}

void X11Activity::noteKey(quint8 key)
{
    const auto isOneOf = [&](const CaretKeys::Symbols& symbols) {
        return std::ranges::any_of(symbols, [&](quint32 symbol) { return m_keyboard.codes(symbol).contains(key); });
    };
    const CaretKeys& keys = CaretKeys::shared();
    const bool isControl = m_keyboard.isHeld({XKB_KEY_Control_L, XKB_KEY_Control_R});
    const bool isShift = m_keyboard.isHeld({XKB_KEY_Shift_L, XKB_KEY_Shift_R});
    if (!m_keyboard.affectsText(key) || m_keyboard.isHeld({XKB_KEY_Super_L, XKB_KEY_Super_R}))
        return;
    const quint32 active = activeWindow();
    if (isControl && isOneOf(keys.staying))
        return changedIn(active).noteShortcut(Clock::now());
    const char32_t character = m_keyboard.character(key);
    const bool isCharacter = character >= U' ' && character != 0x7f; // that's the Delete key
    // The right Alt key is left out because on many layouts it's AltGr, which writes characters.
    const bool isShortcut = isControl || m_keyboard.isHeld({XKB_KEY_Alt_L});
    // With a shortcut, every key counts as a move unless it's known to write. Without one, only
    // known cursor keys that write no character do. A plain letter fails both tests and is noted
    // as writing below.
    if (isShortcut ? !isOneOf(keys.writing) : !isCharacter && isOneOf(keys.toStart + keys.toEnd + keys.leaving)) {
        if (isShortcut && m_keyboard.isDesktopShortcut(key))
            return;
        WindowActivity& window = movedIn(active);
        // Shift+End selects text instead of just going to its end, so it's noted as a move.
        if (isOneOf({XKB_KEY_End, XKB_KEY_KP_End}) && !isShift)
            window.noteEnd(Clock::now());
        else
            window.noteMove(Clock::now());
        // This has to follow the notes above. `noteEnd` sets `lastText`, and `noteMove` keeps it,
        // so `textBefore` could still ask for a space.
        if (isOneOf(keys.toStart)) // before a word or at the start of a line, even in a word processor
            window.lastText = {};
        return;
    }
    WindowActivity& window = changedIn(active);
    window.noteWriting(Clock::now());
    if (isControl ? isOneOf({XKB_KEY_v}) : isShift && isOneOf({XKB_KEY_Insert})) {
        // `noteWriting` has already stored the time of this key, which `readPaste` compares with
        // later keys. The window is looked up anew each time, because adding windows to the hash
        // can move its entries.
        start(readPaste([this, active]() -> WindowActivity& { return m_windows[active]; }),
              "reading what the user has pasted");
        Q_EMIT pastePressed();
    } else if (isControl && !isShift && isOneOf({XKB_KEY_z})) {
        window.lastText.undo();
    } else {
        // Keys that write no character, such as Return, are passed on as a line break, and so is
        // Ctrl+Backspace.
        window.lastText.type(isCharacter || (character == U'\b' && !isControl) ? character : U'\n');
    }
}

void X11Activity::findClick()
{
    const QList<xcb_window_t> clicked = m_server.windowsUnderPointer(); // first, because the click may close them
    const xcb_window_t outer = clicked.value(0);
    const quint32 active = activeWindow();
    // This has to come before `m_activation` is compared below, or an activation that is still
    // queued would be missed.
    m_server.readEvents(); // the click itself may have activated the window
    constexpr auto tolerance = 5ms;
    // If the window became active at 1,000 ms and the last change was at 1,003 ms, the click
    // itself probably activated it. With a change at 1,200 ms, it was active before.
    const bool wasActive = m_activation + tolerance < m_keyboard.lastChange();
    const quint32 window = ordinaryWindowIn(outer);
    if (window != 0 && !clicked.contains(window))
        return; // on the title bar, where a click doesn't move the cursor
    // A click in a menu never counts as a return, since its program was already active.
    if (window != 0)
        noteClick(window, window != active || !wasActive);
    else if (outer != XCB_NONE && X11Selection::belongToSameProgram(outer, active)) // a menu
        noteClick(active, false);
    else if (outer != XCB_NONE && !QWidget::find(outer)) // Quorin's own buttons don't open anything elsewhere
        m_lastClickOutside = Clock::now();
}

WindowActivity& X11Activity::changedIn(quint32 window)
{
    // When the window is destroyed, `receive` removes its entry. The returned reference is only
    // good until another window is added.
    m_server.watchEnd(window);
    return m_windows[window];
}

WindowActivity& X11Activity::movedIn(quint32 window)
{
    m_lastMoves[X11Selection::programOf(window)] = Clock::now();
    return changedIn(window);
}

quint32 X11Activity::activeWindow()
{
    const xcb_window_t window = m_server.activeWindow();
    // Without any frontmost application either, this is the window of a default `Application`.
    return window ? window : Workspace::shared().frontmostApplication().value_or(Application()).window;
}

quint32 X11Activity::ordinaryWindowIn(xcb_window_t frame)
{
    const QList<quint32> shown = m_server.numbers(m_server.root(), "_NET_CLIENT_LIST");
    // Window managers usually put a program's window inside a frame of their own, so this searches
    // level by level. The list grows during the loop, which is why it's read by index.
    QList<xcb_window_t> inner{frame};
    for (qsizetype i = 0; i < inner.size(); ++i) {
        if (shown.contains(inner[i])) {
            // Panels and the desktop count, too, because clicks there don't open another conversation.
            constexpr const char* ordinary[] = {"_NET_WM_WINDOW_TYPE_NORMAL", "_NET_WM_WINDOW_TYPE_DIALOG",
                                                "_NET_WM_WINDOW_TYPE_UTILITY", "_NET_WM_WINDOW_TYPE_DOCK",
                                                "_NET_WM_WINDOW_TYPE_DESKTOP"};
            const std::optional<quint32> type = m_server.number(inner[i], "_NET_WM_WINDOW_TYPE");
            // A window that doesn't state its type counts as ordinary.
            const bool isOrdinary =
                !type || std::ranges::any_of(ordinary, [&](const char* each) { return type == m_server.atom(each); });
            return isOrdinary ? inner[i] : XCB_NONE;
        }
        inner << m_server.childrenOf(inner[i]);
    }
    return XCB_NONE;
}
