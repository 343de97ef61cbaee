#include "platform/linux/x11/X11Caret.h"

#include "platform/KnownPages.h"
#include "platform/linux/x11/X11Popups.h"
#include "platform/linux/x11/X11Screen.h"
#include "platform/linux/x11/X11Selection.h"
#include "platform/Workspace.h"

#include <algorithm>
#include <QRect>
#include <xcb/xfixes.h>
#include <xcb/xinput.h>

X11Caret::X11Caret()
{
    const std::optional<quint8> input =
        m_server.watchInput(XCB_INPUT_XI_EVENT_MASK_RAW_BUTTON_PRESS | XCB_INPUT_XI_EVENT_MASK_RAW_BUTTON_RELEASE);
    if (!input)
        return;
    m_inputExtension = *input;
    // Requests to the window manager are only sent to programs that ask for certain events. Those of Qt need the last
    // one.
    const quint32 changes =
        XCB_EVENT_MASK_PROPERTY_CHANGE | XCB_EVENT_MASK_SUBSTRUCTURE_NOTIFY | XCB_EVENT_MASK_STRUCTURE_NOTIFY;
    xcb_change_window_attributes(m_server.get(), m_server.root(), XCB_CW_EVENT_MASK, &changes);
    // The server refuses other requests unless the version was negotiated.
    m_server.ask(xcb_xfixes_query_version_reply, xcb_xfixes_query_version(m_server.get(), 1, 0));
    findActiveWindow({});
    connect(&m_server, &X11Connection::received, this, &X11Caret::receive);
}

void X11Caret::catchUp()
{
    if (!m_inputExtension)
        return;
    m_server.synchronize();
    m_server.readEvents();
}

X11Caret::Moves X11Caret::movesIn(const Application& application)
{
    catchUp();
    Moves moves = m_moves.value(application.window);
    const CaretMoves::Time request = m_requests.value(application.window);
    moves.pageSwitch = std::max(moves.pageSwitch, request);
    if (isBrowser(application)) // many web pages have the same title for all conversations
        moves.otherClick = std::max(moves.otherClick, request);
    return moves;
}

quint32 X11Caret::activeWindow() const
{
    const xcb_window_t window = m_keyPress < m_lastSwitch ? m_previousWindow : m_activeWindow;
    return window ? window : Workspace::shared().frontmostApplication().value_or(Application()).window;
}

void X11Caret::noteMove(CaretMoves::Time when)
{
    const quint32 window = activeWindow();
    auto& keys = m_moves[window].caretKeysByPage;
    keys.removeIf([when](auto key) { return when - key.value() > 1h; });
    CaretMoves::Time& last = keys[pageName(Workspace::shared().windowTitle({.window = window}))];
    last = std::max(last, when);
}

void X11Caret::noteTyping()
{
    Moves& moves = m_moves[activeWindow()];
    moves.usedActivatingClick = moves.activatingClick;
    // The last click may have chosen "Find" in a menu, which opens another field.
    if (const CaretMoves::Time chosen = std::exchange(moves.menuClick, {}); chosen != CaretMoves::Time())
        noteMove(chosen);
}

void X11Caret::noteMenu()
{
    for (Moves& moves : m_moves)
        moves.noteMenu(std::chrono::steady_clock::now());
}

bool X11Caret::isListOpen()
{
    return std::ranges::any_of(X11Popups::all(m_server), [this](xcb_window_t window) {
        return X11Selection::belongToSameProgram(window, m_activeWindow) && !isTooltip(window);
    });
}

bool X11Caret::isDialogOpen(xcb_window_t window)
{
    xcb_window_t dialog = m_server.activeWindow();
    if (dialog == window || !m_server.numbers(dialog, "_NET_WM_STATE").contains(m_server.atom("_NET_WM_STATE_MODAL")))
        return false;
    // A question, such as whether to replace a file, belongs to another dialog.
    for (int depth = 0; depth < 3 && dialog != XCB_NONE && dialog != window; ++depth)
        dialog = m_server.number(dialog, "WM_TRANSIENT_FOR").value_or(XCB_NONE);
    return window != XCB_NONE && dialog == window;
}

bool X11Caret::isTooltip(xcb_window_t window)
{
    // Some lists of suggestions claim to be tooltips, but they're at the caret instead of the pointer.
    constexpr int maxDistance = 40;
    const auto geometry = m_server.ask(xcb_get_geometry_reply, xcb_get_geometry(m_server.get(), window));
    return m_server.number(window, "_NET_WM_WINDOW_TYPE") == m_server.atom("_NET_WM_WINDOW_TYPE_TOOLTIP") && geometry &&
           QRect(geometry->x, geometry->y, geometry->width, geometry->height)
               .adjusted(-maxDistance, -maxDistance, maxDistance, maxDistance)
               .contains(m_server.pointer());
}

void X11Caret::receive(const xcb_generic_event_t* event)
{
    const int type = event->response_type & 0x7f;
    if (type == XCB_PROPERTY_NOTIFY) {
        const auto* const change = reinterpret_cast<const xcb_property_notify_event_t*>(event);
        if (change->atom == m_server.atom("_NET_ACTIVE_WINDOW"))
            findActiveWindow(X11Connection::momentOf(change->time));
    } else if (type == XCB_MAP_NOTIFY) {
        const auto* const shown = reinterpret_cast<const xcb_map_notify_event_t*>(event);
        m_hasPopupOpened |= bool(shown->override_redirect);
        if (shown->override_redirect && X11Popups::isMenu(m_server, shown->window) &&
            X11Selection::belongToSameProgram(shown->window, m_activeWindow))
            noteMenu();
    } else if (type == XCB_CLIENT_MESSAGE) {
        noteRequest(*reinterpret_cast<const xcb_client_message_event_t*>(event));
    } else if (type == XCB_DESTROY_NOTIFY) {
        const xcb_window_t window = reinterpret_cast<const xcb_destroy_notify_event_t*>(event)->window;
        m_moves.remove(window);
        m_movesBeforePress.remove(window);
        m_requests.remove(window);
    } else if (type == XCB_GE_GENERIC) {
        const auto* const press = reinterpret_cast<const xcb_input_raw_button_press_event_t*>(event);
        const bool isWheel = press->detail >= XCB_BUTTON_INDEX_4 && press->detail <= 7;
        if (press->extension != m_inputExtension)
            return;
        if (isWheel)
            m_lastScrolled = std::chrono::steady_clock::now();
        else if (press->event_type == XCB_INPUT_RAW_BUTTON_PRESS)
            notePress(press->time);
        else
            noteRelease();
    }
}

void X11Caret::findActiveWindow(CaretMoves::Time changed)
{
    const xcb_window_t before = std::exchange(m_activeWindow, m_server.activeWindow());
    if (before != XCB_NONE && before != m_activeWindow) { // between two windows, there may be none for a moment
        m_previousWindow = before;
        m_lastSwitch = changed;
    }
    if (m_activeWindow != XCB_NONE)
        m_server.watchEnd(m_activeWindow);
}

void X11Caret::noteRequest(const xcb_client_message_event_t& message)
{
    constexpr quint32 fromProgram = 1; // taskbars have another number, and Alt+Tab doesn't send a message
    if (message.type != m_server.atom("_NET_ACTIVE_WINDOW") || message.data.data32[0] != fromProgram)
        return;
    // Qt programs also do this after each click that brings their window to the front.
    constexpr quint32 maxDelay = 100; // in milliseconds, like the server's time
    if (message.data.data32[1] - m_pressServerTime < maxDelay && m_pressedWindows.contains(message.window))
        return;
    m_requests[message.window] = std::chrono::steady_clock::now();
}

void X11Caret::notePress(xcb_timestamp_t serverTime)
{
    const CaretMoves::Time now = std::chrono::steady_clock::now();
    const QList<xcb_window_t> windows = m_server.windowsUnderPointer(); // first, because a click may close one of them
    m_pressedWindows = windows;
    m_pressServerTime = serverTime;
    m_pressedPointer = pointerShape();
    m_pressPosition = m_server.pointer();
    m_hasPopupOpened = false;
    const bool isBetweenLetters = m_pressedPointer == PointerShape::text && isBeforeText(m_pressPosition);
    m_movesBeforePress = m_moves;
    const xcb_window_t topmost = windows.value(0);
    if (X11Selection::belongToSameProgram(topmost, m_activeWindow) && X11Popups::all(m_server).contains(topmost) &&
        X11Popups::isMenu(m_server, topmost))
        m_moves[m_activeWindow].menuClick = m_moves[m_activeWindow].pageSwitch = now;
    // When a click activates a window, the click is reported first.
    for (const xcb_window_t window : windows) {
        Moves& moves = m_moves[window];
        if (m_pressedPointer == PointerShape::text && (window == m_activeWindow || isBetweenLetters))
            moves.textClick = now;
        else if (m_pressedPointer == PointerShape::hand ||
                 (m_pressedPointer == PointerShape::arrow && window == m_activeWindow))
            moves.otherClick = now;
        else if (m_pressedPointer == PointerShape::text)
            moves.activatingClick = now;
        if (m_pressedPointer != PointerShape::text)
            moves.pageSwitch = now;
        if (moves.textClick == now || moves.otherClick == now)
            moves.textBeforeCaret.forget();
    }
}

void X11Caret::noteRelease()
{
    constexpr int clickTolerance = 3;
    constexpr int dragDistance = 10; // up to here, most programs still take it for a click
    const QPoint drag = m_server.pointer() - m_pressPosition;
    const int distance = drag.manhattanLength();
    if (m_pressedPointer == PointerShape::text || distance <= clickTolerance)
        return;
    // The pointer has moved. If it has dragged a scroll bar or the window, the caret is still where it was. But it may
    // also have chosen something in a menu that was open only in the meantime, or another conversation.
    const CaretMoves::Time pageSwitch = m_moves.value(m_activeWindow).pageSwitch;
    m_moves = m_movesBeforePress;
    // A long list of conversations scrolls vertically, but each of them is as wide as the list.
    if (m_hasPopupOpened || distance <= dragDistance || std::abs(drag.x()) > std::abs(drag.y()))
        m_moves[m_activeWindow].pageSwitch = pageSwitch;
    if (!m_hasPopupOpened)
        return;
    // What was dragged had a picture at the pointer. A file that's dropped on a conversation opens it.
    const QPoint end = fromPixels({m_server.pointer(), QSize(1, 1)}).topLeft();
    for (const Application& application : Workspace::shared().shownApplications()) {
        if (!m_pressedWindows.contains(application.window) && Workspace::shared().geometry(application).contains(end))
            m_moves[application.window].pageSwitch = std::chrono::steady_clock::now();
    }
}

X11Caret::PointerShape X11Caret::pointerShape()
{
    const auto image = m_server.ask(xcb_xfixes_get_cursor_image_reply, xcb_xfixes_get_cursor_image(m_server.get()));
    if (!image)
        return PointerShape::arrow;
    // Not all programs name their pointers, so check the position of the hot spot. It's in the top-left corner of an
    // arrow, at the top edge of a hand, and in the middle of a text pointer. A text pointer may be invisible, because
    // some programs hide it while the user types.
    QRect shape;
    const quint32* const pixels = xcb_xfixes_get_cursor_image_cursor_image(image.get());
    for (int i = 0; i < image->width * image->height; ++i) {
        if (pixels[i] >> 31)
            shape |= QRect(i % image->width, i / image->width, 1, 1);
    }
    if (image->yhot > shape.top() + shape.height() / 4)
        return PointerShape::text;
    return image->xhot > shape.left() + shape.width() / 5 ? PointerShape::hand : PointerShape::arrow;
}

bool X11Caret::isBeforeText(QPoint point)
{
    constexpr quint16 width = 60;
    constexpr quint16 height = 14;
    constexpr quint16 caretWidth = 4;
    const auto image =
        m_server.ask(xcb_get_image_reply,
                     xcb_get_image(m_server.get(), XCB_IMAGE_FORMAT_Z_PIXMAP, m_server.root(),
                                   qint16(point.x() + caretWidth), qint16(point.y() - height / 2), width, height, ~0U));
    if (!image)
        return false; // at the edge of the screen
    // Only compare pixels in the same row, because the caret's line may have another background color.
    const QByteArrayView pixels(xcb_get_image_data(image.get()), xcb_get_image_data_length(image.get()));
    const qsizetype row = pixels.size() / height;
    const qsizetype pixel = row / width;
    for (qsizetype start = 0; start < pixels.size(); start += row) {
        const QByteArrayView line = pixels.sliced(start, row);
        if (line.sliced(pixel) != line.chopped(pixel))
            return true;
    }
    return false;
}
