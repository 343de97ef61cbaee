#pragma once

#include <chrono>
#include <memory>
#include <optional>
#include <QHash>
#include <QObject>
#include <QPoint>
#include <QSocketNotifier>
#include <xcb/xcb.h>

/// Quorin's own connection to the X server, in addition to the one for its windows. If a window no longer exists, the
/// reply is just empty.
class X11Connection : public QObject
{
    Q_OBJECT

public:
    static X11Connection& shared();

    X11Connection();
    ~X11Connection() override { xcb_disconnect(m_connection); }

    /// False if there's no X server. Then, only functions that read properties may be called.
    bool isOpen() const { return m_isOpen; }

    xcb_connection_t* get() const { return m_connection; }
    xcb_window_t root() const { return m_root; }

    /// Waits for the reply to a request. Empty if there's none:
    /// `ask(xcb_get_geometry_reply, xcb_get_geometry(connection, window))`
    template <typename Reply, typename Cookie>
    std::shared_ptr<Reply> ask(Reply* (*wait)(xcb_connection_t*, Cookie, xcb_generic_error_t**), Cookie cookie)
    {
        xcb_generic_error_t* error = nullptr;
        const std::shared_ptr<Reply> reply(wait(m_connection, cookie, &error), free);
        free(error);
        // Events that arrived with the reply don't wake up the notifier.
        QMetaObject::invokeMethod(this, &X11Connection::readEvents, Qt::QueuedConnection);
        return reply;
    }

    /// Waits until the server has handled everything that was sent so far. Otherwise, requests on another connection
    /// could be handled first.
    void synchronize() { ask(xcb_get_input_focus_reply, xcb_get_input_focus(m_connection)); }

    bool hasExtension(QByteArrayView name);

    xcb_atom_t atom(const char* name);
    // The properties of a window. Without an X server, there are none.
    std::optional<quint32> number(xcb_window_t window, const char* property);
    QList<quint32> numbers(xcb_window_t window, const char* property);
    QByteArray bytes(xcb_window_t window, const char* property);
    /// Bottommost first.
    QList<xcb_window_t> childrenOf(xcb_window_t window);
    /// The window that has the keyboard focus. XCB_NONE if there's none, or if it isn't an X11 window.
    xcb_window_t activeWindow();

    /// When an event with this timestamp happened. The server uses the same clock, unless it's on another computer.
    static std::chrono::steady_clock::time_point momentOf(xcb_timestamp_t time);

    /// The pointer's position in pixels.
    QPoint pointer();
    /// The windows under the pointer: the window manager's frame comes first, followed by the program's own. Menus
    /// don't have a frame.
    QList<xcb_window_t> windowsUnderPointer();

    /// Makes `received` report only these events (`XCB_EVENT_MASK_…`) of this window from now on.
    void watch(xcb_window_t window, quint32 events);
    /// Makes `received` report the end of this window. After that, another program's window may get its ID.
    void watchEnd(xcb_window_t window) { watch(window, XCB_EVENT_MASK_STRUCTURE_NOTIFY); }

    /// Sends the window manager a message about a window.
    void notifyWindowManager(xcb_window_t window, const char* message, quint32 value, quint32 secondValue = 0);

    /// Makes `received` report input events of these kinds, even if they're for other programs. Returns the ID of the
    /// extension that sends them, or nothing if programs can't see them.
    std::optional<quint8> watchInput(quint32 kinds);

    /// Emits a signal for each event that has arrived. The event loop calls this automatically.
    void readEvents();

Q_SIGNALS:
    void received(const xcb_generic_event_t* event);
    /// The owner of a selection has answered a request.
    void selectionAnswered();

private:
    xcb_connection_t* const m_connection;
    const bool m_isOpen;
    const xcb_window_t m_root;
    QHash<QByteArray, xcb_atom_t> m_atoms;
    QSocketNotifier m_notifier;
};
