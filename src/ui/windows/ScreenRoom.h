#pragma once

#include <QGuiApplication>
#include <QScreen>

/// Where windows may lie on the screen that has this point, or else on the primary one.
inline QRect screenRoomAt(QPoint point)
{
    const QScreen* screen = QGuiApplication::screenAt(point);
    if (!screen)
        screen = QGuiApplication::primaryScreen();
    return screen ? screen->availableGeometry() : QRect();
}
