#include "dictation/typed/TextInputController.h"

#include "dictation/AudioManager.h"
#include "dictation/overlay/RecordingOverlayController.h"
#include "dictation/requests/MissingInputError.h"
#include "support/AtAPanel.h"
#include "support/ScriptedKeyWatcher.h"
#include "ui/windows/QuestionWindow.h"

using namespace Qt::StringLiterals;

class TextInputControllerTest : public AtAPanel
{
protected:
    static void SetUpTestSuite()
    {
        AtAPanel::SetUpTestSuite();
        keys = install<KeyWatcher, ScriptedKeyWatcher>();
    }

    void type(const QString& command)
    {
        TextInputController::shared().showTextInput();
        ASSERT_TRUE(waitUntil(FloatingPanel::shown));
        submit(command);
    }

    static inline ScriptedKeyWatcher* keys;
};

TEST_F(TextInputControllerTest, ARouteGetsTheCommandWithWhatWasInFrontBeforeThePanel)
{
    std::optional<Transcript> taken;
    PasteManager::shared().setRoutes({{[](const Transcript&) { return true; },
                                       [&taken](Transcript transcript, std::stop_token) -> Task<bool> {
                                           taken = transcript;
                                           co_return false;
                                       }}});
    type(u"  "_s);
    EXPECT_TRUE(says(u"For Notes | Text selected"_s));
    workspace->frontmost = Application{.name = u"Quorin"_s};
    submit(u" two\nlines "_s);
    EXPECT_TRUE(waitUntil(isClosed));
    PasteManager::shared().setRoutes({});
    ASSERT_TRUE(taken);
    EXPECT_EQ(taken->text, u"two\nlines"_s);
    EXPECT_EQ(taken->source, Transcript::Source::typed);
    EXPECT_EQ(taken->target->name, u"Notes"_s);
    EXPECT_EQ(taken->selection, u"old words"_s);
}

TEST_F(TextInputControllerTest, ThePanelDoesNotWaitForABusyApplication)
{
    pasteboard->isApplicationBusy = true;
    TextInputController::shared().showTextInput();
    EXPECT_TRUE(waitUntil(FloatingPanel::shown));
    pasteboard->isApplicationBusy = false;
    EXPECT_TRUE(says(u"For Notes | Text selected"_s));
    strike(Qt::Key_Escape);
    EXPECT_TRUE(waitUntil(isClosed));
}

TEST_F(TextInputControllerTest, ChordsRestUntilItIsCancelledAndItsEndSparesTheNext)
{
    AudioManager manager;
    int chords = 0;
    QObject::connect(&manager, &AudioManager::rewriteRequested, [&] { ++chords; });
    const auto pressChord = [&] {
        Q_EMIT keys->changed({.hold = true, .option = true});
        Q_EMIT keys->changed({});
        return chords;
    };
    pasteboard->selected.clear();
    model.on("/api/generate");
    model.answer("/api/generate", reply("Second."));
    type(u"first"_s);
    ASSERT_TRUE(isAsked(model));
    EXPECT_TRUE(says(u"\"first\""_s));
    EXPECT_EQ(pressChord(), 0);
    strike(Qt::Key_Escape);
    EXPECT_EQ(pressChord(), 1);

    type(u"second"_s);
    EXPECT_TRUE(waitUntil(isClosed));
    EXPECT_EQ(pasteboard->pasted, QStringList{u"Second."_s});
    EXPECT_EQ(pressChord(), 2);
}

TEST_F(TextInputControllerTest, AClickElsewhereThrowsNoOrderAway)
{
    HttpServer::Answer& answer = model.on("/api/generate");
    type(u"make it shorter"_s);
    ASSERT_TRUE(isAsked(model));
    clickElsewhere();
    answer.send(reply("Short.")).finish();
    EXPECT_TRUE(waitUntil(isClosed));
    EXPECT_EQ(pasteboard->pasted, QStringList{u"Short."_s});
}

TEST_F(TextInputControllerTest, ThePanelIsGoneWhenAQuestionOpens)
{
    PasteManager::shared().setRoutes(
        {{[](const Transcript&) { return true; },
          [](Transcript, std::stop_token) -> Task<bool> { throw MissingInputError::noText(); }}});
    type(u"translate this"_s);
    ASSERT_TRUE(waitUntil(shownAlert));
    EXPECT_FALSE(FloatingPanel::shown());
    press(u"OK"_s);
    EXPECT_TRUE(waitUntil([] { return !TextInputController::shared().isProcessing(); }));
    PasteManager::shared().setRoutes({});
}

TEST_F(TextInputControllerTest, AFailureLeavesTheSelectionAndTheLine)
{
    RecordingOverlayController::shared().hideOverlay();
    model.answer("/api/generate", R"({"error": "busy"})", 503);
    type(u"make it shorter"_s);
    EXPECT_TRUE(waitUntil(isClosed));
    ASSERT_TRUE(shownAlert());
    press(u"Cancel"_s);
    EXPECT_EQ(pasteboard->pasted, QStringList());
    EXPECT_EQ(await(pasteboard->text()), u"make it shorter"_s);
    for (const QWidget* window : QApplication::topLevelWidgets())
        EXPECT_FALSE(window->isVisible() && dynamic_cast<const RecordingOverlayWindow*>(window));
}
