#include "base/Files.h"
#include "base/Json.h"
#include "e2e/User.h"
#include "support/Await.h"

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

QString frontWindow()
{
    return output(u"xdotool"_s, {u"getactivewindow"_s});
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
        ASSERT_TRUE(waitUntil([] { return !shownWindow(u"panel"_s).isEmpty(); }));
        quorin.start();
        ASSERT_TRUE(waitUntil([this] { return (icon = findIcon()).has_value(); })) << "no icon in the tray";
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
    User user{quorin};
    std::optional<QPoint> icon;

private:
    QProcess m_tray;
};

TEST_F(TrayTest, TheSettingsOpenAtTheFirstStartByTheIconAndByASecondStart)
{
    ASSERT_TRUE(waitUntil(settingsAreShown));
    click(*icon);
    ASSERT_TRUE(waitUntil([] { return !settingsAreShown(); }));
    await(sleepFor(500ms)); // or it is a double click
    click(*icon);
    ASSERT_TRUE(waitUntil(settingsAreShown));
    click({100, 900}); // the desktop, which takes no keyboard
    ASSERT_TRUE(waitUntil([] { return !settingsAreShown(); }));

    quorin.startAgain();
    ASSERT_TRUE(waitUntil(settingsAreShown));
    ASSERT_TRUE(user.click(u"Quit Quorin"_s));
    ASSERT_TRUE(quorin.hasEnded());
    EXPECT_EQ(quorin.exitCode(), 0);
    EXPECT_TRUE(settings().value(u"hasRegisteredLoginItem"_s).toBool());
}

TEST_F(TrayTest, AQuestionWaitsBehindAnotherWindowUntilTheIconIsClicked)
{
    ASSERT_TRUE(waitUntil(settingsAreShown));
    const QString settings = shownWindow(u"Quorin"_s);
    ASSERT_TRUE(user.choose(u"AI provider"_s, u"OpenAI (ChatGPT)"_s));
    ASSERT_TRUE(user.click(u"Set…"_s));
    ASSERT_TRUE(user.sees(u"API Key for OpenAI"_s));
    QString question;
    ASSERT_TRUE(waitUntil([&] { return !(question = frontWindow()).isEmpty() && question != settings; }));

    QProcess terminal;
    terminal.start(u"xterm"_s, {u"-geometry"_s, u"250x70+0+0"_s});
    ASSERT_TRUE(waitUntil([&] { return !QStringList{{}, question, settings}.contains(frontWindow()); }));
    const QString fromBelow = output(u"xprop"_s, {u"-root"_s, u"_NET_CLIENT_LIST_STACKING"_s});
    const auto height = [&](const QString& window) { return fromBelow.indexOf(QString::number(window.toUInt(), 16)); };
    EXPECT_GT(height(frontWindow()), height(question)) << fromBelow.toStdString();

    click(*icon);
    EXPECT_TRUE(waitUntil([&] { return frontWindow() == question; }));
    terminal.kill();
    terminal.waitForFinished();
}

TEST_F(TrayTest, ATerminatedProgramEndsInOrder)
{
    kill(pid_t(quorin.processId()), SIGTERM);
    ASSERT_TRUE(quorin.hasEnded());
    EXPECT_EQ(quorin.exitCode(), 0);
    EXPECT_TRUE(settings().value(u"hasRegisteredLoginItem"_s).toBool());
}
