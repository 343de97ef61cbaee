#pragma once

#include <QScreen>

/// The screen's place in the X server's own pixels, which a scaled screen has more of. Its corner is the same in both.
inline QRect pixelsOf(const QScreen& screen)
{
    return {screen.geometry().topLeft(), screen.geometry().size() * screen.devicePixelRatio()};
}
