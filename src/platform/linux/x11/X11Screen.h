#pragma once

#include <QGuiApplication>
#include <QScreen>

/// The screen's geometry in the X server's pixels. On a scaled screen, these are smaller than Qt's, but the top-left
/// corner has the same coordinates in both.
inline QRect pixelsOf(const QScreen& screen)
{
    return {screen.geometry().topLeft(), screen.geometry().size() * screen.devicePixelRatio()};
}

/// Converts an area from the X server's pixels to Qt's.
inline QRect fromPixels(const QRect& area)
{
    for (const QScreen* screen : QGuiApplication::screens()) {
        const QPoint origin = screen->geometry().topLeft();
        const qreal scale = screen->devicePixelRatio();
        if (pixelsOf(*screen).contains(area.center()))
            return {origin + (area.topLeft() - origin) / scale, area.size() / scale};
    }
    return area;
}
