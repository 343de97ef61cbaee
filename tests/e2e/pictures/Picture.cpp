/*
 * Takes windows from an X screen and combines them into one small PNG file. `add` finds a window
 * with xdotool, waits for it to stand still, and keeps its image with its place on the screen.
 * `save` paints these layers in the order they were added, so a later one covers an earlier one,
 * and leaves everything around them transparent.
 */
#include "e2e/pictures/Picture.h"

#include "e2e/Program.h"
#include "support/Await.h"

#include <algorithm>
#include <gtest/gtest.h>
#include <QGuiApplication>
#include <QPainter>
#include <QPixmap>
#include <QScreen>

using namespace Qt::StringLiterals;

namespace {
/// Reduces the picture to its most frequent colors. Each one has to be different enough from those before it.
QImage withPalette(const QImage& picture)
{
    QHash<QRgb, int> uses;
    for (int y = 0; y < picture.height(); ++y) {
        for (int x = 0; x < picture.width(); ++x)
            ++uses[picture.pixel(x, y)];
    }
    QList<QRgb> colors = uses.keys();
    std::ranges::sort(colors, std::greater(), [&uses](QRgb color) { return uses[color]; });
    QList<QRgb> palette;
    for (const QRgb color : std::as_const(colors)) {
        // Adds up the differences of the four channels. Next to (200, 200, 200), the color (204,
        // 204, 203) is 4 + 4 + 3 = 11 away and gets dropped, while (204, 204, 204) is 12 away and
        // stays.
        const auto isLike = [color](QRgb other) {
            return std::abs(qRed(color) - qRed(other)) + std::abs(qGreen(color) - qGreen(other)) +
                       std::abs(qBlue(color) - qBlue(other)) + std::abs(qAlpha(color) - qAlpha(other)) <
                   12;
        };
        if (palette.size() < 64 && std::ranges::none_of(palette, isLike))
            palette.append(color);
    }
    // Without dithering, flat areas stay flat, which also keeps the file small.
    return picture.convertToFormat(QImage::Format_Indexed8, palette, Qt::ThresholdDither | Qt::AvoidDither);
}

/// The last window that has opened with this title. The search depth leaves out icons in the tray, which are deeper
/// than a window in its frame.
QString findWindow(const QString& title)
{
    const QStringList search{u"search"_s, u"--onlyvisible"_s, u"--maxdepth"_s, u"2"_s};
    const QStringList pattern =
        title.isEmpty() ? QStringList{u"--classname"_s, u"^quorin$"_s} : QStringList{u"--name"_s, u'^' + title};
    // An empty result means that there's no such window yet, so `add` keeps asking.
    return output(u"xdotool"_s, search + pattern).section(u'\n', -1);
}
} // namespace

Picture& Picture::add(const QString& title)
{
    QString window;
    EXPECT_TRUE(waitUntil([&] { return !(window = findWindow(title)).isEmpty(); })) << qPrintable(title);
    const auto grab = [&window] {
        QImage image = QGuiApplication::primaryScreen()->grabWindow(window.toULongLong()).toImage();
        // The size has to count the screen's own pixels, as the place from xwininfo does.
        image.setDevicePixelRatio(1);
        return image;
    };
    QImage image;
    for (int pictures = 0; pictures < 4; ++pictures) {
        // The first round compares with an empty image, so there are at least two grabs. After the
        // fourth, the last one counts even if something still changes.
        const QImage before = std::exchange(image, grab());
        if (image == before)
            break;
        await(sleepFor(150ms));
    }
    const QString place = output(u"xwininfo"_s, {u"-id"_s, window});
    // From "Absolute upper-left X:  120", this takes what follows the key up to the end of the
    // line, and `toInt` ignores the spaces: 120.
    const auto number = [&place](const QString& key) { return place.section(key, 1).section(u'\n', 0, 0).toInt(); };
    m_layers.append({{number(u"Absolute upper-left X:"_s), number(u"Absolute upper-left Y:"_s)}, image});
    return *this;
}

void Picture::save(const QString& name) const
{
    const qreal scale = qGuiApp->devicePixelRatio();
    const qreal radius = 20 * scale; // that of the window with the roundest corners
    QRect all;
    for (const Layer& layer : m_layers)
        all |= QRect(layer.place, layer.image.size());

    QImage picture(all.size(), QImage::Format_ARGB32);
    picture.fill(Qt::transparent);
    QPainter painter(&picture);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.translate(-all.topLeft());
    for (const Layer& layer : m_layers) {
        // The pen is centered on the outline. Half its width further in, the whole border stays
        // inside the window's rectangle.
        const QRectF frame =
            QRectF(layer.place, layer.image.size()).adjusted(scale / 2, scale / 2, -scale / 2, -scale / 2);
        painter.setPen(QPen(QColor(0xc8, 0xc8, 0xd0), scale));
        // As a brush, the image fills just the rounded shape, so its corners stay transparent. The
        // brush has to start at the window's corner, or the image would be shifted.
        painter.setBrush(layer.image);
        painter.setBrushOrigin(layer.place);
        painter.drawRoundedRect(frame, radius, radius);
    }
    painter.end();
    // For PNG, quality 0 means the strongest compression.
    EXPECT_TRUE(withPalette(picture).save(qEnvironmentVariable("PICTURES") + u'/' + name + u".png"_s, nullptr, 0));
}
