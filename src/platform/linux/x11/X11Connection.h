#pragma once

#include <memory>
#include <optional>
#include <QHash>
#include <QObject>
#include <QPoint>
#include <QSocketNotifier>
#include <xcb/xcb.h>

/// Quorin's own line to the X server, beside that of its windows. A window that has vanished gives an empty answer here
/// and ends nothing.
class X11Connection : public QObject
{
    Q_OBJECT

public:
    static X11Connection& shared();

    X11Connection();
    ~X11Connection() override { xcb_disconnect(m_connection); }

    /// False without an X server: then only properties may be asked for.
    bool isOpen() const { return m_isOpen; }

    xcb_connection_t* get() const { return m_connection; }
    xcb_window_t root() const { return m_root; }

    /// Waits for the answer to a request; empty when there is none:
    /// `ask(xcb_get_geometry_reply, xcb_get_geometry(connection, window))`
    template <typename Reply, typename Cookie>
    std::shared_ptr<Reply> ask(Reply* (*wait)(xcb_connection_t*, Cookie, xcb_generic_error_t**), Cookie cookie)
    {
        xcb_generic_error_t* error = nullptr;
        const std::shared_ptr<Reply> reply(wait(m_connection, cookie, &error), free);
        free(error);
        // Events that came with the answer don't wake the notifier.
        QMetaObject::invokeMethod(this, &X11Connection::readEvents, Qt::QueuedConnection);
        return reply;
    }

    /// Ends when the server has dealt with everything so far. Another line's questions could come first otherwise.
    void synchronize() { ask(xcb_get_input_focus_reply, xcb_get_input_focus(m_connection)); }

    bool hasExtension(QByteArrayView name);

    xcb_atom_t atom(const char* name);
    // Properties of a window. Without an X server none has any.
    std::optional<quint32> number(xcb_window_t window, const char* property);
    QList<quint32> numbers(xcb_window_t window, const char* property);
    QByteArray bytes(xcb_window_t window, const char* property);

    /// Where the pointer is, in pixels.
    QPoint pointer();
    /// The windows there: the window manager's frame, then the program's. Only menus have no frame.
    QList<xcb_window_t> windowsUnderPointer();

    /// Tells the window manager something about a window.
    void tellManager(xcb_window_t window, const char* message, quint32 value, quint32 secondValue = 0);

    /// Has `received` tell of input events of these kinds, whichever program they are for, and returns the number of
    /// the extension that sends them. Nothing where programs can't see them.
    std::optional<quint8> watchInput(quint32 kinds);

    /// Passes on what has arrived. Happens by itself in the event loop.
    void readEvents();

Q_SIGNALS:
    void received(const xcb_generic_event_t* event);
    /// The holder of a selection has answered a question.
    void selectionAnswered();

private:
    xcb_connection_t* const m_connection;
    const bool m_isOpen;
    const xcb_window_t m_root;
    QHash<QByteArray, xcb_atom_t> m_atoms;
    QSocketNotifier m_notifier;
};
