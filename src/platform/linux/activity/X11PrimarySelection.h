#pragma once

#include "platform/linux/x11/X11Connection.h"

#include <chrono>
#include <QHash>
#include <QPoint>
#include <QSet>

/// The X11 primary selection, which users make with the mouse or with Shift and the arrow keys.
/// Programs still provide it long after they've stopped showing it, and many still show it after another program has
/// made a new one. So this class tracks which windows show selected text. It also knows which window has only a caret.
class X11PrimarySelection : public QObject
{
public:
    /// The connection must also report the user's keys and clicks, so that all events arrive in order.
    explicit X11PrimarySelection(X11Connection& server) : m_server(server) {}

    /// Until this is called, nothing is known to be selected.
    void watch();

    /// Call this when the user has pressed a key, which may have moved the caret in the focused program. If the key
    /// typed text (`isText`), nothing is selected anymore. `active` is the `activeWindow`.
    void noteTyping(xcb_window_t active, bool isText);
    /// Like `noteTyping`, but for a known window.
    void noteChange(xcb_window_t window, bool isText);
    /// Call this when the user has pressed a mouse button. The left button may have moved the caret in the program
    /// under the pointer, and the middle one pastes. A single click without a modifier doesn't select anything, except
    /// in menus.
    void notePress(xcb_button_t button, bool isModified);
    /// The user has released the button. If the pointer has moved, they may have selected something.
    void noteRelease();

    /// Whether this window still shows selected text.
    bool isShownIn(xcb_window_t window) const { return m_windowsWithSelection.contains(mainWindow(window)); }
    /// Like `isShownIn`, but only if the program has reported the selection since the pointer was last dragged there.
    /// Dragging it over the empty part of a terminal ends a selection, and reports nothing.
    bool isReportedIn(xcb_window_t window) const
    {
        return isShownIn(window) && m_lastReport > m_lastDrags.value(mainWindow(window));
    }
    /// Assumes that nothing is selected in this window until its program reports a selection again.
    void forget(xcb_window_t window) { m_windowsWithSelection.remove(mainWindow(window)); }
    /// When text was last typed or pasted there.
    std::chrono::steady_clock::time_point lastWrittenIn(xcb_window_t window) const
    {
        return m_lastWritten.value(mainWindow(window));
    }
    /// Whether the user may have selected something in this window, whose program has never reported a selection. If
    /// they did it with the keyboard, that was at this time.
    bool mayBeUnreportedIn(xcb_window_t window, std::chrono::steady_clock::time_point selectedWithKeys) const;
    /// Whether the primary selection may be from this window, and not from another one of the same program.
    bool mayBeIn(xcb_window_t window) const
    {
        return m_selectionWindow == XCB_NONE || m_selectionWindow == mainWindow(window);
    }
    /// Whether this window has only a caret and no selection, because text was last typed or pasted there.
    bool hasOnlyCaretIn(xcb_window_t window) const;
    /// When the user last typed or clicked in this program. If `isSelected` is true, a new selection in another program
    /// also counts, because some programs then drop their own.
    std::chrono::steady_clock::time_point lastTouched(xcb_window_t window, bool isSelected) const;
    /// The window that has the focus, or that its dialog belongs to.
    xcb_window_t activeWindow() const;

private:
    /// The window that a dialog or a menu belongs to. For any other window, returns the window itself.
    xcb_window_t mainWindow(xcb_window_t window) const;
    /// Call this when something other than a click has changed the text or moved the caret in this window.
    void endSelection(xcb_window_t window, bool isText);
    void receive(const xcb_generic_event_t* event);
    void noteOwner(xcb_window_t owner);
    /// The active window of the program that owns the selection, or its topmost one. Returns 0 if the program has none.
    xcb_window_t frontWindowOf(xcb_window_t owner) const;
    void forgetCaretIn(xcb_window_t window);

    X11Connection& m_server;
    quint8 m_changeEvent = 0;        ///< the type of the event for a new primary selection
    xcb_window_t m_owner = XCB_NONE; ///< the window that owns the primary selection. It's often an invisible one
    QSet<xcb_window_t> m_owners;     ///< all windows that have ever owned it
    std::chrono::steady_clock::time_point m_lastReport;       ///< when a program last reported a new one
    xcb_window_t m_selectionWindow = XCB_NONE;                ///< the window with the selection, if that's known
    QHash<xcb_window_t, xcb_window_t> m_windowsWithSelection; ///< the windows that show selected text, and their owners
    QHash<xcb_window_t, std::chrono::steady_clock::time_point> m_lastWritten; ///< by window
    std::pair<xcb_window_t, xcb_window_t> m_removedByPress; ///< from `m_windowsWithSelection`, by the last click
    xcb_window_t m_caretWindow = XCB_NONE; ///< the window where text was last typed, while it has only a caret
    // For each program:
    QHash<xcb_window_t, std::chrono::steady_clock::time_point> m_lastTouches;
    QHash<xcb_window_t, std::chrono::steady_clock::time_point> m_lastLosses; ///< when another program took over
    QHash<xcb_window_t, std::chrono::steady_clock::time_point> m_lastDrags;  ///< or double clicks, by window
    std::chrono::steady_clock::time_point m_pressTime;
    bool m_isDoubleClick = false;
    QPoint m_pressPosition;
};
