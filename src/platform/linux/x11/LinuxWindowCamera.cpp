/*
 * Redirects a window to off-screen storage for a moment, copies its pixels through a named pixmap,
 * and then ends the redirection. Without Composite, or if the pixels can't be read or have another
 * size than four bytes, the picture is null.
 */
#include "platform/linux/x11/LinuxWindowCamera.h"

#include "platform/linux/x11/X11Connection.h"

#include <xcb/composite.h>

Task<QImage> LinuxWindowCamera::picture(Application application)
{
    if (!hasComposite())
        co_return {};
    xcb_connection_t* const connection = m_server.get();
    xcb_composite_redirect_window(connection, application.window, XCB_COMPOSITE_REDIRECT_AUTOMATIC);
    // Otherwise, the request could stay in the buffer during the sleep.
    xcb_flush(connection);
    co_await sleepFor(50ms); // give the application time to paint the covered parts
    QImage pixels = pixelsOf(application.window);
    xcb_composite_unredirect_window(connection, application.window, XCB_COMPOSITE_REDIRECT_AUTOMATIC);
    xcb_flush(connection);
    co_return pixels;
}

bool LinuxWindowCamera::hasComposite()
{
    // A request to a missing extension would close the connection.
    if (!m_server.isOpen() || !xcb_get_extension_data(m_server.get(), &xcb_composite_id)->present)
        return false;
    // Clients have to negotiate the version before they use the extension.
    return bool(m_server.ask(xcb_composite_query_version_reply, xcb_composite_query_version(m_server.get(), 0, 4)));
}

QImage LinuxWindowCamera::pixelsOf(quint32 window)
{
    xcb_connection_t* const connection = m_server.get();
    const xcb_pixmap_t pixmap = xcb_generate_id(connection);
    xcb_composite_name_window_pixmap(connection, window, pixmap);
    // Ask for the pixmap's size, not the window's, because the pixmap keeps its size if the window
    // is resized meanwhile.
    const auto size = m_server.ask(xcb_get_geometry_reply, xcb_get_geometry(connection, pixmap));
    if (!size)
        return {};
    const auto reply = m_server.ask(xcb_get_image_reply, xcb_get_image(connection, XCB_IMAGE_FORMAT_Z_PIXMAP, pixmap, 0,
                                                                       0, size->width, size->height, ~0u));
    xcb_free_pixmap(connection, pixmap);
    // Only pixels with four bytes are supported.
    if (!reply || xcb_get_image_data_length(reply.get()) != qint64(size->width) * size->height * 4)
        return {};
    // This `QImage` only borrows the reply's memory, which is freed on return, so a deep copy is
    // needed.
    return QImage(xcb_get_image_data(reply.get()), size->width, size->height, QImage::Format_RGB32).copy();
}
