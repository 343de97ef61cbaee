#pragma once

#include "e2e/Program.h"
#include "support/Await.h"

#include <QGuiApplication>
#include <QPixmap>
#include <QScreen>

using namespace Qt::StringLiterals;

inline void click(QPoint place, Qt::MouseButton button = Qt::LeftButton)
{
    output(u"xdotool"_s, {u"mousemove"_s, QString::number(place.x()), QString::number(place.y()), u"click"_s,
                          button == Qt::RightButton ? u"3"_s : u"1"_s});
}

/// The window's ID. Empty if there's no visible window with this title.
inline QString shownWindow(const QString& title)
{
    return output(u"xdotool"_s, {u"search"_s, u"--onlyvisible"_s, u"--name"_s, u'^' + title + u'$'});
}

/// A tray in the upper-right corner of the screen.
class Tray
{
public:
    ~Tray()
    {
        m_process.kill();
        m_process.waitForFinished();
    }

    /// Call this before any other window opens, because the tray would take the keyboard away from it.
    [[nodiscard]] bool open()
    {
        m_process.start(u"trayer"_s, {u"--edge"_s, u"top"_s, u"--align"_s, u"right"_s, u"--widthtype"_s, u"request"_s,
                                      u"--height"_s, u"32"_s});
        return waitUntil([] { return !shownWindow(u"panel"_s).isEmpty(); });
    }

    /// Where the blue of Quorin's icon is on the screen, or nothing as long as it isn't there.
    static std::optional<QPoint> findIcon()
    {
        const QPoint corner(1500, 0);
        const QImage picture =
            QGuiApplication::primaryScreen()->grabWindow(0, corner.x(), corner.y(), 100, 32).toImage();
        for (int y = 0; y < picture.height(); ++y) {
            for (int x = 0; x < picture.width(); ++x) {
                const QColor color = picture.pixelColor(x, y);
                if (color.hslHueF() > 0.6 && color.hslHueF() < 0.7 && color.hslSaturationF() > 0.4)
                    return corner + QPoint(x, y);
            }
        }
        return std::nullopt;
    }

private:
    QProcess m_process;
};
