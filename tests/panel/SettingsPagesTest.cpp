#include "config/Settings.h"
#include "panel/Controls.h"
#include "panel/pages/Pages.h"
#include "support/Await.h"
#include "support/Installed.h"
#include "support/ScriptedDesktop.h"
#include "support/ScriptedLoginItem.h"
#include "support/ScriptedSecretStore.h"
#include "support/ShownAlert.h"
#include "ui/SegmentedControl.h"
#include "ui/Switch.h"
#include "ui/Theme.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

class SettingsPagesTest : public testing::Test
{
protected:
    static void SetUpTestSuite()
    {
        install<SecretStore, ScriptedSecretStore>();
        desktop = install<Desktop, ScriptedDesktop>();
        loginItem = install<LoginItem, ScriptedLoginItem>();
    }

    static inline ScriptedDesktop* desktop;
    static inline ScriptedLoginItem* loginItem;
    Settings& settings = Settings::shared();
};

TEST_F(SettingsPagesTest, ASwitchStoresOnceAndFollowsChangesFromElsewhereInSilence)
{
    settings.judgePathChat.set(true);
    const std::unique_ptr<QWidget> page(newJudgmentPage());
    auto* judge = controlNamed<Switch>(*page, u"Judge answers"_s);
    EXPECT_FALSE(judge->isChecked());
    EXPECT_TRUE(controlNamed<Switch>(*page, u"Chat"_s)->isChecked());

    int changes = 0;
    const auto counting = QObject::connect(&settings, &Settings::judgeSettingsChanged, [&] { ++changes; });
    judge->click();
    EXPECT_TRUE(settings.judgeEnabled());
    EXPECT_EQ(changes, 1);
    settings.judgeEnabled.set(false);
    EXPECT_FALSE(judge->isChecked());
    EXPECT_EQ(changes, 2);
    QObject::disconnect(counting);
}

TEST_F(SettingsPagesTest, AChosenThemeIsShownAtOnce)
{
    Theme::applyAppearance();
    const std::unique_ptr<QWidget> page(newSystemPage());
    auto* dark = controlNamed<QAbstractButton>(*page, u"Dark"_s);
    dark->click();
    EXPECT_EQ(settings.appearanceMode(), 2);
    EXPECT_EQ(QColor(Theme::Color::text), Theme::Color::text.dark());
    settings.appearanceMode.set(1);
    EXPECT_FALSE(dark->isChecked());
    EXPECT_EQ(QColor(Theme::Color::text), Theme::Color::text.light());
}

TEST_F(SettingsPagesTest, ARefusedLoginItemLeavesTheSwitchAndTheSetting)
{
    settings.startAtLogin.set(false);
    const std::unique_ptr<QWidget> page(newSystemPage());
    auto* control = controlNamed<Switch>(*page, u"Start at login"_s);
    loginItem->refuses = true;
    control->click();
    EXPECT_FALSE(control->isChecked());
    EXPECT_FALSE(settings.startAtLogin());
    ASSERT_TRUE(shownAlert());
    press(u"OK"_s);
    loginItem->refuses = false;
    control->click();
    EXPECT_TRUE(loginItem->enabled);
    EXPECT_TRUE(settings.startAtLogin());
}

TEST_F(SettingsPagesTest, TheSpeechLanguageCanBeChosenWhereItIsNotEnglishAnyway)
{
    desktop->languages = {u"en-GB"_s, u"de-DE"_s};
    EXPECT_FALSE(std::unique_ptr<QWidget>(newSystemPage())->findChild<SegmentedControl*>());

    desktop->languages = {u"de-DE"_s};
    settings.useEnglishSpeechRecognition.set(true);
    const std::unique_ptr<QWidget> page(newSystemPage());
    auto* languages = page->findChild<SegmentedControl*>();
    EXPECT_EQ(languages->tabText(0), u"Deutsch"_s);
    EXPECT_EQ(languages->currentIndex(), 1);
    languages->setCurrentIndex(0);
    EXPECT_FALSE(settings.useEnglishSpeechRecognition());
}
