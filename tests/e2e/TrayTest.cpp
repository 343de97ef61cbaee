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

void click(QPoint place)
{
    output(u"xdotool"_s, {u"mousemove"_s, QString::number(place.x()), QString::number(place.y()), u"click"_s, u"1"_s});
}

QString shownWindow(const QString& name)
{
    return output(u"xdotool"_s, {u"search"_s, u"--onlyvisible"_s, u"--name"_s, u'^' + name + u'$'});
}

bool settingsAreShown()
{
    return !shownWindow(u"Quorin"_s).isEmpty();
}
} // namespace

class TrayTest : public testing::Test
{
protected:
    void SetUp() override
    {
        m_tray.start(u"trayer"_s, {u"--edge"_s, u"top"_s, u"--align"_s, u"right"_s, u"--widthtype"_s, u"request"_s,
                                   u"--height"_s, u"32"_s});
        // A window that comes later takes the keyboard.
        ASSERT_TRUE(eventually([] { return !shownWindow(u"panel"_s).isEmpty(); }));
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

TEST_F(TrayTest, TheSettingsOpenAtTheFirstStartByTheIconAndByASecondStart)
{
    ASSERT_TRUE(eventually(settingsAreShown));
    click(*icon);
    ASSERT_TRUE(eventually([] { return !settingsAreShown(); }));
    QThread::msleep(500); // or it is a double click
    click(*icon);
    ASSERT_TRUE(eventually(settingsAreShown));
    click({100, 900}); // the desktop, which takes no keyboard
    ASSERT_TRUE(eventually([] { return !settingsAreShown(); }));

    quorin.startAgain();
    ASSERT_TRUE(eventually(settingsAreShown));
    const QString place = output(u"xdotool"_s, {u"getwindowgeometry"_s, u"--shell"_s, shownWindow(u"Quorin"_s)});
    const QPoint corner(place.section(u'=', 2, 2).section(u'\n', 0, 0).toInt(),
                        place.section(u'=', 3, 3).section(u'\n', 0, 0).toInt());
    click(corner + QPoint(90, 608)); // Quit, at the end of the sidebar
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
