#pragma once

#include "base/Files.h"
#include "e2e/Program.h"
#include "support/Await.h"
#include "support/ServerProcess.h"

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
    /// Call this before any other window opens, because the tray would take the keyboard away from it.
    [[nodiscard]] bool open()
    {
        const QString settings = m_folder.filePath(u"tint2rc"_s);
        writeFile(settings, "panel_items = S\npanel_position = top right horizontal\npanel_size = 100% 32\n"
                            "panel_shrink = 1\nsystray_icon_size = 24\n");
        m_process.launch(u"tint2"_s, {u"-c"_s, settings});
        return waitUntil([] { return !shownWindow(u"tint2"_s).isEmpty(); });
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
    QTemporaryDir m_folder;
    ServerProcess m_process;
};
