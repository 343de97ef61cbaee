/*
 * Builds single settings pages, or the whole settings view, and checks that controls and stored
 * settings follow each other in both directions. A test usually sets some values, creates a page,
 * operates a control found by its name, and compares the setting; or it changes the setting and
 * looks at the control. The desktop, login item, key watcher and secret store are scripted. Notes
 * that depend on a provider's state are mostly awaited, while plain switches must react at once.
 */
#include "config/AppearanceMode.h"
#include "config/Settings.h"
#include "panel/Controls.h"
#include "panel/pages/Pages.h"
#include "panel/SettingsContentView.h"
#include "panel/SettingsSection.h"
#include "support/Await.h"
#include "support/Installed.h"
#include "support/ScriptedDesktop.h"
#include "support/ScriptedKeyWatcher.h"
#include "support/ScriptedLoginItem.h"
#include "support/ScriptedSecretStore.h"
#include "support/ShownAlert.h"
#include "support/UseModel.h"
#include "ui/controls/SegmentedControl.h"
#include "ui/controls/Switch.h"
#include "ui/Theme.h"

#include <gtest/gtest.h>
#include <QLabel>
#include <QMouseEvent>
#include <QSlider>
#include <QWheelEvent>

using namespace Qt::StringLiterals;

class SettingsPagesTest : public testing::Test
{
protected:
    static void SetUpTestSuite()
    {
        install<SecretStore, ScriptedSecretStore>();
        install<KeyWatcher, ScriptedKeyWatcher>();
        desktop = install<Desktop, ScriptedDesktop>();
        loginItem = install<LoginItem, ScriptedLoginItem>();
    }

    static inline ScriptedDesktop* desktop;
    static inline ScriptedLoginItem* loginItem;
    // These are the shared settings, so a value set by one test is still there for later ones in
    // the same process.
    Settings& settings = Settings::shared();
};

TEST_F(SettingsPagesTest, TogglesReflectAndUpdateSettings)
{
    // The Chat switch must show its own value even while judging as a whole is off.
    settings.judgePathChat.set(true);
    const std::unique_ptr<QWidget> page(newJudgmentPage());
    auto* judge = controlNamed<Switch>(*page, u"Enabled"_s);
    EXPECT_FALSE(judge->isChecked());
    EXPECT_TRUE(controlNamed<Switch>(*page, u"Chat"_s)->isChecked());

    int changes = 0;
    // Counts one change for the click and one for the direct set below. A page that wrote the
    // value back while updating its switch could raise the count.
    const auto connection = QObject::connect(&settings, &Settings::judgeSettingsChanged, [&] { ++changes; });
    judge->click();
    EXPECT_TRUE(settings.judgeEnabled());
    EXPECT_EQ(changes, 1);
    settings.judgeEnabled.set(false);
    EXPECT_FALSE(judge->isChecked());
    EXPECT_EQ(changes, 2);
    // The lambda refers to a local variable, and the settings outlive this test.
    QObject::disconnect(connection);
}

TEST_F(SettingsPagesTest, ShowsTheFallbackProvider)
{
    // Groq has a key and the chosen provider was given none here, so Groq is the one to step in.
    await(settings.setApiKey(u"key"_s, AIProvider::groq));
    settings.aiProvider.set(int(AIProvider::anthropic));
    const std::unique_ptr<QWidget> page(newAIProviderPage());
    const auto isNoteShown = [&] {
        return std::ranges::any_of(page->findChildren<QLabel*>(), [](const QLabel* label) {
            // The page is never shown, so isVisible() would be false for every label. isHidden()
            // tells whether the label itself was hidden.
            return !label->isHidden() && label->text().contains(u"Groq will answer until"_s);
        });
    };
    EXPECT_TRUE(waitUntil(isNoteShown));
    settings.aiProvider.set(int(AIProvider::groq));
    EXPECT_TRUE(waitUntil([&] { return !isNoteShown(); }));
}

TEST_F(SettingsPagesTest, ShowsTheDictationShortcutOnceAModelIsReady)
{
    HttpServer ollama;
    // Answers for the same path are used in turn: first no model, then one. The page has to ask
    // again by itself to get the second.
    ollama.answer("/api/tags", R"({"models": []})");
    ollama.answer("/api/tags", R"({"models": [{"name": "qwen3:8b"}]})");
    useModel(ollama);
    const std::unique_ptr<QWidget> page(newAIProviderPage());
    page->show();
    const auto isNoteShown = [&] { return shows(*page, u"hold right Ctrl + Shift"_s); };
    ASSERT_TRUE(waitUntil([&] { return shows(*page, u"No model yet"_s); }));
    EXPECT_FALSE(isNoteShown());
    EXPECT_TRUE(waitUntil(isNoteShown));

    // An empty key leaves Groq unready, so the note must go when Groq is chosen, and return once a
    // key is stored.
    await(settings.setApiKey({}, AIProvider::groq));
    settings.aiProvider.set(int(AIProvider::groq));
    EXPECT_TRUE(waitUntil([&] { return !isNoteShown(); }));
    await(settings.setApiKey(u"key"_s, AIProvider::groq));
    EXPECT_TRUE(waitUntil(isNoteShown));
}

TEST_F(SettingsPagesTest, AppliesTheThemeImmediately)
{
    Theme::applyAppearance();
    const std::unique_ptr<QWidget> page(newSystemPage());
    auto* dark = controlNamed<QAbstractButton>(*page, u"Dark"_s);
    dark->click();
    EXPECT_EQ(settings.appearanceMode(), 2);
    // The conversion to QColor picks the shade for the current appearance, so this shows that the
    // click took effect without a restart.
    EXPECT_EQ(QColor(Theme::Color::text), Theme::Color::text.dark());
    settings.appearanceMode.set(1);
    EXPECT_FALSE(dark->isChecked());
    EXPECT_EQ(QColor(Theme::Color::text), Theme::Color::text.light());
}

TEST_F(SettingsPagesTest, RevertsStartAtLoginOnFailure)
{
    settings.startAtLogin.set(false);
    const std::unique_ptr<QWidget> page(newSystemPage());
    auto* control = controlNamed<Switch>(*page, u"Start at Login"_s);
    // The system refuses the change, so the switch has to jump back, the setting has to stay off,
    // and the user has to be told.
    loginItem->refusesChanges = true;
    control->click();
    EXPECT_FALSE(control->isChecked());
    EXPECT_FALSE(settings.startAtLogin());
    ASSERT_TRUE(shownAlert());
    press(u"OK"_s);
    // The same control must still work after a failure.
    loginItem->refusesChanges = false;
    control->click();
    EXPECT_TRUE(loginItem->isOn);
    EXPECT_TRUE(settings.startAtLogin());
}

TEST_F(SettingsPagesTest, OffersEnglishSpeechRecognitionInOtherLanguages)
{
    desktop->languages = {u"en-GB"_s, u"de-DE"_s};
    // English is among the user's languages here, so there is nothing to choose. The temporary
    // page is deleted at the end of this statement.
    EXPECT_FALSE(std::unique_ptr<QWidget>(newSystemPage())->findChild<SegmentedControl*>());

    desktop->languages = {u"de-DE"_s};
    // True selects the second segment, English. The first is the user's own language under its
    // native name.
    settings.useEnglishSpeechRecognition.set(true);
    const std::unique_ptr<QWidget> page(newSystemPage());
    auto* languages = page->findChild<SegmentedControl*>();
    EXPECT_EQ(languages->tabText(0), u"Deutsch"_s);
    EXPECT_EQ(languages->currentIndex(), 1);
    languages->setCurrentIndex(0);
    EXPECT_FALSE(settings.useEnglishSpeechRecognition());
}

TEST_F(SettingsPagesTest, ScrollingDoesNotChangeSettings)
{
    Theme::applyAppearance();
    desktop->languages = {u"de-DE"_s};
    // Selects the first segment, so that scrolling down would have another one to move to.
    settings.useEnglishSpeechRecognition.set(false);
    settings.judgeProvider.set(int(AIProvider::groq));
    const std::unique_ptr<QWidget> system(newSystemPage());
    const std::unique_ptr<QWidget> judgment(newJudgmentPage());
    for (QWidget* page : {system.get(), judgment.get()})
        page->show();
    QWidget* const controls[] = {system->findChild<SegmentedControl*>(),
                                 controlNamed<QComboBox>(*judgment, u"AI Provider"_s)};
    for (QWidget* control : controls) {
        control->setFocus(); // as if it had been clicked
        // An angle of -120 is one notch of an ordinary wheel, turned down.
        QWheelEvent down({5, 5}, control->mapToGlobal(QPointF(5, 5)), {}, {0, -120}, Qt::NoButton, Qt::NoModifier,
                         Qt::NoScrollPhase, false);
        QApplication::sendEvent(control, &down);
    }
    EXPECT_FALSE(settings.useEnglishSpeechRecognition());
    EXPECT_EQ(settings.judgeProvider(), int(AIProvider::groq));
}

TEST_F(SettingsPagesTest, DisablesAutomationOptionsWhileAutomationIsOff)
{
    // A stored value that the page doesn't know is shown as Confirm.
    settings.automationDefaultApproval.set(u"unheard-of"_s);
    const std::unique_ptr<QWidget> page(newAutomationPage());
    auto* calendar = controlNamed<Switch>(*page, u"Calendar"_s);
    auto* mode = page->findChild<SegmentedControl*>();
    EXPECT_FALSE(calendar->isEnabled() || mode->isEnabled());
    EXPECT_EQ(mode->tabText(mode->currentIndex()), u"Confirm"_s);

    // Both settings are changed behind the page's back, and the switch and the modes must follow
    // at once.
    settings.automationCalendarEnabled.set(true);
    settings.automationEnabled.set(true);
    EXPECT_TRUE(calendar->isEnabled() && calendar->isChecked() && mode->isEnabled());
    mode->setCurrentIndex(0);
    EXPECT_EQ(settings.automationDefaultApproval(), u"auto"_s);
}

TEST_F(SettingsPagesTest, WritingCoachRequiresAtLeastOneStyle)
{
    Theme::applyAppearance();
    // The space before "Fix Grammar" does no harm, while the lowercase "concise" is missing from
    // the list saved after the first click.
    settings.rewriteVisibleActions.set(u"Friendly, Fix Grammar,concise"_s);
    const std::unique_ptr<QWidget> page(newWritingCoachPage());
    const auto click = [&](const QString& name) {
        controlNamed<QAbstractButton>(*page, name)->click();
        return settings.rewriteVisibleActions();
    };
    // The saved order is the page's own: Professional comes first although it was added last.
    EXPECT_EQ(click(u"Professional"_s), u"Professional,Fix Grammar,Friendly"_s);
    click(u"Professional"_s);
    EXPECT_EQ(click(u"Friendly"_s), u"Fix Grammar"_s);
    // The last remaining style can't be switched off. The setting keeps it, and its button has to
    // be checked again.
    EXPECT_EQ(click(u"Fix Grammar"_s), u"Fix Grammar"_s);
    EXPECT_TRUE(controlNamed<QAbstractButton>(*page, u"Fix Grammar"_s)->isChecked());

    auto* const tone = page->findChild<QSlider*>();
    tone->resize(300, 24);
    const QPoint middle = tone->rect().center();
    // Press and release at the same point, without dragging: one click must take the slider
    // straight to the tone there. In a slider 300 wide, that is x = 149.
    for (const QEvent::Type type : {QEvent::MouseButtonPress, QEvent::MouseButtonRelease}) {
        QMouseEvent event(type, middle, tone->mapToGlobal(middle), Qt::LeftButton, Qt::LeftButton, Qt::NoModifier);
        QApplication::sendEvent(tone, &event);
    }
    EXPECT_EQ(settings.toneStyle(), u"Empathetic"_s);
    EXPECT_TRUE(shows(*page, u"🤗 Empathetic"_s));
}

TEST_F(SettingsPagesTest, KeepsQuitVisibleOnSmallScreens)
{
    SettingsContentView view;
    view.setFixedSize(650, 300);
    view.show();
    // Selecting the last section scrolls the list to its end, while the button for quitting has to
    // stay in sight.
    view.selectSection(int(settingsSections().size()) - 1);
    QStringList whollyShown;
    for (const auto* row : view.findChildren<QAbstractButton*>()) {
        // Equal only if no part of the row is cut off.
        if (row->visibleRegion().boundingRect() == row->rect())
            whollyShown << row->text();
    }
    EXPECT_TRUE(whollyShown.contains(u"Writing Coach"_s));
    EXPECT_TRUE(whollyShown.contains(u"Quit Quorin"_s));
    EXPECT_FALSE(whollyShown.contains(u"Quick Actions"_s)); // scrolled out of view, not made smaller
}

TEST_F(SettingsPagesTest, AppliesChangesMadeByScreenReaders)
{
    SettingsContentView view;
    view.selectSection(0);
    // The buttons below are toggled, not clicked. In Qt, toggle() emits toggled() but not
    // clicked(), so pages that listened only for clicks would miss it.
    const auto rows = view.findChildren<QAbstractButton*>();
    (*std::ranges::find(rows, u"Settings"_s, &QAbstractButton::text))->toggle();
    auto* const dark = controlNamed<QAbstractButton>(view, u"Dark"_s);
    ASSERT_TRUE(dark && dark->isVisibleTo(&view));
    dark->toggle();
    EXPECT_EQ(settings.appearanceMode(), int(AppearanceMode::dark));
}

TEST_F(SettingsPagesTest, ExplainsPrivacyModeForCloudModels)
{
    await(settings.setApiKey(u"key"_s, AIProvider::groq));
    settings.aiProvider.set(int(AIProvider::groq));
    // Pairs each page's factory with the setting that turns its feature on, so both go through the
    // same steps.
    for (const auto& [newPage, isOn] : {std::pair(&newKnowledgePage, &settings.ragEnabled),
                                        std::pair(&newUserMemoryPage, &settings.userMemoryEnabled)}) {
        const std::unique_ptr<QWidget> page(newPage());
        const auto isNoteShown = [&page = *page] { return shows(page, u"it gets none of this"_s); };
        EXPECT_FALSE(isNoteShown());
        isOn->set(true);
        EXPECT_TRUE(waitUntil(isNoteShown));
        // Ollama is no cloud model, so the note must go.
        settings.aiProvider.set(int(AIProvider::ollama));
        EXPECT_TRUE(waitUntil([&] { return !isNoteShown(); }));
        // Back to a cloud model with the feature off, so that the next round's first check depends
        // on the feature alone.
        settings.aiProvider.set(int(AIProvider::groq));
        isOn->set(false);
    }
}

TEST_F(SettingsPagesTest, WarnsWhenFactsMayReachTheCloud)
{
    const std::unique_ptr<QWidget> page(newUserMemoryPage());
    auto* enabled = controlNamed<Switch>(*page, u"Enabled"_s);
    auto* privacy = controlNamed<Switch>(*page, u"Privacy Mode"_s);
    const auto warns = [&] { return shows(*page, u"Your memory facts may be sent"_s); };
    // Privacy mode can't be changed while the memory is off. It starts out on, so enabling the
    // memory alone gives no warning.
    EXPECT_FALSE(privacy->isEnabled());
    const auto buttons = page->findChildren<QAbstractButton*>();
    // The button stays enabled, because that window also has the names that the user signs emails with.
    EXPECT_TRUE((*std::ranges::find(buttons, u"View Memory"_s, &QAbstractButton::text))->isEnabled());
    enabled->click();
    EXPECT_FALSE(warns());
    privacy->click();
    EXPECT_TRUE(warns());
    // With the memory off nothing is sent, so the warning goes although privacy mode stays off.
    enabled->click();
    EXPECT_FALSE(warns());
    EXPECT_FALSE(settings.userMemoryPrivacyMode());
}
