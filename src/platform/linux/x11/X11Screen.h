#pragma once

#include <QGuiApplication>
#include <QScreen>

/// The screen's place in the X server's own pixels, which a scaled screen has more of. Its corner is the same in both.
inline QRect pixelsOf(const QScreen& screen)
{
    return {screen.geometry().topLeft(), screen.geometry().size() * screen.devicePixelRatio()};
}

/// A place in those pixels, as Qt counts.
inline QRect fromPixels(const QRect& place)
{
    for (const QScreen* screen : QGuiApplication::screens()) {
        const QPoint origin = screen->geometry().topLeft();
        const qreal scale = screen->devicePixelRatio();
        if (pixelsOf(*screen).contains(place.center()))
            return {origin + (place.topLeft() - origin) / scale, place.size() / scale};
    }
    return place;
}
