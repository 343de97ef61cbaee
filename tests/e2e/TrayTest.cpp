#include "base/Files.h"
#include "base/Json.h"
#include "e2e/Program.h"

#include <csignal>
#include <gtest/gtest.h>
#include <QGuiApplication>
#include <QPixmap>
#include <QScreen>

using namespace Qt::StringLiterals;

namespace {
/// Where our icon's blue shows in the upper right corner of the screen; nothing until it does.
std::optional<QPoint> findIcon()
{
    const QPoint corner(1500, 0);
    const QImage picture = QGuiApplication::primaryScreen()->grabWindow(0, corner.x(), corner.y(), 100, 32).toImage();
    for (int y = 0; y < picture.height(); ++y) {
        for (int x = 0; x < picture.width(); ++x) {
            const QColor color = picture.pixelColor(x, y);
            if (color.hslHueF() > 0.6 && color.hslHueF() < 0.7 && color.hslSaturationF() > 0.4)
                return corner + QPoint(x, y);
        }
    }
    return std::nullopt;
}
} // namespace

class TrayTest : public testing::Test
{
protected:
    void SetUp() override
    {
        m_tray.start(u"trayer"_s, {u"--edge"_s, u"top"_s, u"--align"_s, u"right"_s, u"--widthtype"_s, u"request"_s,
                                   u"--height"_s, u"32"_s});
        quorin.start();
        ASSERT_TRUE(eventually([this] { return (icon = findIcon()).has_value(); })) << "no icon in the tray";
    }

    void TearDown() override
    {
        m_tray.kill();
        m_tray.waitForFinished();
    }

    QJsonObject settings() const
    {
        return Json::parseObject(readFile(quorin.home() + u"/.local/share/Quorin/settings.json"_s));
    }

    Program quorin;
    std::optional<QPoint> icon;

private:
    QProcess m_tray;
};

TEST_F(TrayTest, QuitInTheMenuOfTheIconStoresTheSettingsAndEnds)
{
    const auto click = [](QPoint place) {
        output(u"xdotool"_s,
               {u"mousemove"_s, QString::number(place.x()), QString::number(place.y()), u"click"_s, u"1"_s});
    };
    click(*icon);
    // The icon is a window, too.
    ASSERT_TRUE(eventually([] {
        return output(u"xdotool"_s, {u"search"_s, u"--onlyvisible"_s, u"--class"_s, u"quorin"_s}).count(u'\n') == 1;
    })) << "no menu";
    click(*icon + QPoint(-40, 36));

    ASSERT_TRUE(quorin.hasEnded());
    EXPECT_EQ(quorin.exitCode(), 0);
    EXPECT_TRUE(settings().value(u"hasRegisteredLoginItem"_s).toBool());
}

TEST_F(TrayTest, ATerminatedProgramEndsInOrder)
{
    kill(pid_t(quorin.processId()), SIGTERM);
    ASSERT_TRUE(quorin.hasEnded());
    EXPECT_EQ(quorin.exitCode(), 0);
    EXPECT_TRUE(settings().value(u"hasRegisteredLoginItem"_s).toBool());
}
