#include "platform/ClickArea.h"

#include <QGuiApplication>
#include <QRegion>
#include <QWindow>
#include <vector>
#include <xcb/shape.h>

void acceptClicksOnlyIn(const QRegion& part, QWindow& window)
{
    // Uses Qt's own connection to the X server. If the window is new, other connections may not know it yet.
    const auto* const x11 = qGuiApp->nativeInterface<QNativeInterface::QX11Application>();
    if (!x11 || !x11->connection())
        return;
    const qreal scale = window.devicePixelRatio();
    std::vector<xcb_rectangle_t> pixels;
    for (const QRect& area : part)
        pixels.push_back({int16_t(area.x() * scale), int16_t(area.y() * scale), uint16_t(area.width() * scale),
                          uint16_t(area.height() * scale)});
    xcb_shape_rectangles(x11->connection(), XCB_SHAPE_SO_SET, XCB_SHAPE_SK_INPUT, XCB_CLIP_ORDERING_UNSORTED,
                         xcb_window_t(window.winId()), 0, 0, uint32_t(pixels.size()), pixels.data());
    xcb_flush(x11->connection());
}
