#pragma once

#include "platform/linux/CaretMoves.h"
#include "platform/linux/x11/TypedText.h"
#include "platform/linux/x11/X11Connection.h"

#include <QPoint>

/// Follows what the user does in a window, because a text may no longer belong where the caret is after that. The
/// pointer's shape shows what they click: text, something that opens another page, or a tool.
class X11Caret : public QObject
{
public:
    X11Caret();

    struct Moves : CaretMoves
    {
        QHash<QString, Time> keys; ///< the last `key` on each page, by its `pageName`
        TypedText typed;           ///< right before the caret
    };
    /// In one window.
    Moves in(quint32 window)
    {
        catchUp();
        return m_moves.value(window);
    }
    /// Reads the latest clicks, and finds out which window is active.
    void catchUp();
    /// Whether the active window shows a menu or a list of suggestions, which receives the arrow keys.
    bool isMenuOpen();

    // The user has pressed this key for the window in front.
    void noteMove();
    void noteTab() { m_moves[front()].tab = std::chrono::steady_clock::now(); }
    void noteTyping()
    {
        Moves& moves = m_moves[front()];
        moves.field = moves.back;
    }
    void noteTurn()
    {
        m_moves[front()].turn = std::chrono::steady_clock::now();
        typed().forget();
    }
    TypedText& typed() { return m_moves[front()].typed; }
    void notePaste(xcb_window_t window, const QString& text) { m_moves[window].typed = TypedText(text); }

private:
    enum class Pointer { arrow, hand, text };

    /// The window that gets the keys. Plasma shows some of those for Wayland windows, too.
    quint32 front() const;
    void receive(const xcb_generic_event_t* event);
    void notePress();
    void noteRelease();
    Pointer pointer();
    bool isTooltip(xcb_window_t window);
    /// Whether there's text to the right of this point.
    bool isBeforeText(QPoint point);

    X11Connection m_server; ///< not the shared one, which tells other things of the screen
    quint8 m_input = 0;
    xcb_window_t m_front = XCB_NONE; ///< none while a Wayland window is in front
    QHash<quint32, Moves> m_moves;   ///< by the workspace's numbers
    QHash<quint32, Moves> m_before;  ///< the last press of a button
    Pointer m_pressed = Pointer::arrow;
    QPoint m_pressedAt;
};
