#pragma once

#include "platform/linux/CaretMoves.h"
#include "platform/linux/x11/TypedText.h"
#include "platform/linux/x11/X11Connection.h"
#include "platform/linux/x11/X11Popups.h"

#include <algorithm>
#include <QPoint>

/// Keeps track of what the user does in a window, because after that, the caret may no longer be where Quorin's text
/// belongs. The pointer's shape shows what they click: text, something that opens another page, or a tool.
class X11Caret : public QObject
{
public:
    X11Caret();

    struct Moves : CaretMoves
    {
        QHash<QString, Time> caretKeysByPage; ///< `caretKey` for each page, by `pageName`
        TypedText textBeforeCaret;
        Time menuClick; ///< the last click in a menu, if the user hasn't typed since
    };
    /// What the user has done in this application's window.
    Moves movesIn(const Application& application);
    CaretMoves::Time lastScrolled()
    {
        catchUp();
        return m_lastScrolled;
    }
    /// Reads the latest clicks, and finds out which window is active.
    void catchUp();
    /// Call this before recording a key press. By then, the key may have closed the window that it was for.
    void prepareFor(CaretMoves::Time keyPress)
    {
        m_keyPress = keyPress;
        catchUp();
    }
    /// Whether the active window shows a menu or a list of suggestions, which receives the arrow keys.
    bool isListOpen();
    /// Whether any application shows a menu.
    bool isMenuOpen() { return !X11Popups::menus(m_server).isEmpty(); }
    /// Whether the active window is a dialog that this window waits for.
    bool isDialogOpen(xcb_window_t window);

    // These functions record a key press in the window that was active at that moment.
    void noteMove(CaretMoves::Time when = std::chrono::steady_clock::now());
    void noteFieldSwitch() { m_moves[activeWindow()].fieldSwitch = std::chrono::steady_clock::now(); }
    void noteUnderlinedLetter() { m_moves[activeWindow()].noteUnderlinedLetter(std::chrono::steady_clock::now()); }
    void noteTabSwitch() { m_moves[activeWindow()].tabSwitch = std::chrono::steady_clock::now(); }
    void noteTyping();
    void noteNavigation()
    {
        m_moves[activeWindow()].pageSwitch = std::chrono::steady_clock::now();
        textBeforeCaret().forget();
    }
    TypedText& textBeforeCaret() { return m_moves[activeWindow()].textBeforeCaret; }
    /// A program has opened a menu.
    void noteMenu();
    /// Quorin has pasted this text into this window. If the text is empty, the paste has failed.
    void notePaste(xcb_window_t window, const QString& text) { m_moves[window].textBeforeCaret.notePaste(text); }
    /// The user has pasted something into the active window.
    void noteUserPaste()
    {
        start(readPaste([this, window = activeWindow()]() -> TypedText& { return m_moves[window].textBeforeCaret; }),
              "reading what the user has pasted");
    }

private:
    enum class PointerShape { arrow, hand, text };

    /// The window that received the last key. In Plasma, it can be a Wayland window.
    quint32 activeWindow() const;
    void receive(const xcb_generic_event_t* event);
    void findActiveWindow(CaretMoves::Time changed);
    /// A program asks to be shown, even if it's in front already, when the user chooses something outside its window
    /// that opens a page there: a notification, its icon in the tray, or a name in its list of contacts.
    void noteRequest(const xcb_client_message_event_t& message);
    void notePress(xcb_timestamp_t serverTime);
    void noteRelease();
    PointerShape pointerShape();
    bool isTooltip(xcb_window_t window);
    /// Whether there's text to the right of this point.
    bool isBeforeText(QPoint point);

    X11Connection m_server; ///< not the shared connection, which is used for other events on the screen
    quint8 m_inputExtension = 0;
    xcb_window_t m_activeWindow = XCB_NONE;   ///< XCB_NONE while a Wayland window is active
    xcb_window_t m_previousWindow = XCB_NONE; ///< was active until `m_lastSwitch`
    CaretMoves::Time m_lastSwitch;
    CaretMoves::Time m_keyPress;
    QHash<quint32, Moves> m_moves;               ///< by `Application::window`
    QHash<quint32, Moves> m_movesBeforePress;    ///< `m_moves` as it was before the last press of a mouse button
    QHash<quint32, CaretMoves::Time> m_requests; ///< when each window's program last asked to show it
    PointerShape m_pressedPointer = PointerShape::arrow;
    QPoint m_pressPosition;
    QList<xcb_window_t> m_pressedWindows;
    xcb_timestamp_t m_pressServerTime = XCB_CURRENT_TIME;
    CaretMoves::Time m_lastScrolled;
    bool m_hasPopupOpened = false; ///< since the last press
};
