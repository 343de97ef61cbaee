#include "base/Files.h"
#include "base/Json.h"
#include "e2e/Program.h"

#include <csignal>
#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

class TrayTest : public testing::Test
{
protected:
    void SetUp() override
    {
        m_tray.start(u"trayer"_s, {u"--edge"_s, u"top"_s, u"--align"_s, u"right"_s, u"--widthtype"_s, u"request"_s,
                                   u"--height"_s, u"32"_s});
        quorin.start();
        icon = awaitOutput(u"xdotool"_s, {u"search"_s, u"--onlyvisible"_s, u"--name"_s, u"QSystemTrayIconSys"_s});
        ASSERT_FALSE(icon.isEmpty()) << "no icon in the tray";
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
    QString icon;

private:
    QProcess m_tray;
};

TEST_F(TrayTest, QuitInTheMenuOfTheIconStoresTheSettingsAndEnds)
{
    output(u"xdotool"_s, {u"mousemove"_s, u"--window"_s, icon, u"12"_s, u"12"_s, u"click"_s, u"1"_s});
    const QStringList menus{u"search"_s, u"--onlyvisible"_s, u"--pid"_s, QString::number(quorin.processId()),
                            u"--name"_s, u"^quorin$"_s};
    ASSERT_FALSE(awaitOutput(u"xdotool"_s, menus).isEmpty()) << "no menu";
    output(u"xdotool"_s, {u"key"_s, u"Down"_s, u"Return"_s});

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
