#include "dictation/typed/TextInputController.h"

#include "dictation/overlay/RecordingOverlayController.h"
#include "dictation/requests/MissingInputError.h"
#include "support/PanelFixture.h"
#include "support/ScriptedKeyWatcher.h"
#include "ui/windows/QuestionWindow.h"

#include <QPushButton>

using namespace Qt::StringLiterals;

// Adds the two ways in which these tests submit a command: `type` opens the panel first, and
// `requestFor` uses the one that is already open.
class TextInputControllerTest : public PanelFixture
{
protected:
    static void SetUpTestSuite()
    {
        PanelFixture::SetUpTestSuite();
        // Runs after the base class has set up its own suite, once for all tests of this class.
        keys = install<KeyWatcher, ScriptedKeyWatcher>();
    }

    void type(const QString& command)
    {
        TextInputController::shared().showTextInput();
        // An ASSERT returns only from this function, so after a failure here the calling test goes
        // on without having submitted anything.
        ASSERT_TRUE(waitUntil(FloatingPanel::shown));
        submit(command);
    }

    /// Submits a command, and returns the request that it becomes.
    static std::optional<Transcript> requestFor(const QString& command)
    {
        // Filled by the handler below through a reference, so the handler must not outlive this
        // function.
        std::optional<Transcript> taken;
        // This single route accepts everything and records the transcript instead of asking the
        // model.
        PasteManager::shared().setRoutes({{[](const Transcript&) { return true; },
                                           [&taken](Transcript transcript, std::stop_token) -> Task<bool> {
                                               taken = transcript;
                                               co_return false;
                                           }}});
        submit(command);
        // Waits for the handler as well as for the panel to close, so that nothing is still under
        // way when the routes are replaced.
        EXPECT_TRUE(waitUntil([&taken] { return taken && isClosed(); }));
        PasteManager::shared().setRoutes({});
        return taken;
    }

    static inline ScriptedKeyWatcher* keys;
};

// The target and selection belong to the moment when the panel opened, not to the moment of
// submission.
TEST_F(TextInputControllerTest, UsesTheOriginalWindowAndSelection)
{
    // A command of nothing but spaces isn't submitted: the panel stays open and still shows its
    // target.
    type(u"  "_s);
    EXPECT_TRUE(says(u"For Notes | Text selected"_s));
    // Once the panel has focus, the app itself is in front. Looking up the target only now would
    // give Quorin instead of Notes.
    workspace->frontmost = Application{.name = u"Quorin"_s};
    // The spaces around the command are removed, but the line break inside it must survive.
    const std::optional<Transcript> taken = requestFor(u" two\nlines "_s);
    ASSERT_TRUE(taken);
    EXPECT_EQ(taken->text, u"two\nlines"_s);
    EXPECT_EQ(taken->source, Transcript::Source::typed);
    EXPECT_EQ(taken->target->name, u"Notes"_s);
    EXPECT_EQ(taken->selection, u"old words"_s);
}

// Reading the selection can take long in a busy application, so the panel must appear first and
// fill in its label later.
TEST_F(TextInputControllerTest, OpensWithoutWaitingForABusyApplication)
{
    pasteboard->isApplicationBusy = true;
    TextInputController::shared().showTextInput();
    EXPECT_TRUE(waitUntil(FloatingPanel::shown));
    pasteboard->isApplicationBusy = false;
    EXPECT_TRUE(says(u"For Notes | Text selected"_s));
    pressKey(Qt::Key_Escape);
    EXPECT_TRUE(waitUntil(isClosed));
}

// If the selection can't be read while the panel opens, it must be looked up again when the
// command is submitted.
TEST_F(TextInputControllerTest, FindsASelectionThatABusyApplicationCouldNotCopy)
{
    // On GNOME, it can't copy once the panel is open.
    const Pasteboard::Contents selected = std::exchange(pasteboard->selected, {});
    pasteboard->isApplicationBusy = true;
    TextInputController::shared().showTextInput();
    ASSERT_TRUE(waitUntil(FloatingPanel::shown));
    pasteboard->isApplicationBusy = false;
    // The first attempt borrows the clipboard. Waiting until it is given back makes sure that this
    // attempt has ended without finding the selection that is restored next.
    ASSERT_TRUE(waitUntil([] { return !pasteboard->isBorrowed(); }));
    pasteboard->selected = selected;
    const std::optional<Transcript> taken = requestFor(u"make it shorter"_s);
    ASSERT_TRUE(taken);
    EXPECT_EQ(taken->selection, u"old words"_s);
}

// Leaving the panel in any way other than Escape or Cancel keeps the text as a draft and also
// reports it through `heard`.
TEST_F(TextInputControllerTest, OnlyEscapeAndCancelDiscardText)
{
    // The space at the end matters: the draft must keep it, while the text in the history is
    // trimmed.
    const QString typed = u"Write to Ann that the meeting on "_s;
    QStringList inHistory;
    // The connection ends together with this object, so the lambda can't be called after
    // `inHistory` is gone.
    const QObject scope;
    QObject::connect(&PasteManager::shared(), &PasteManager::heard, &scope,
                     [&](const Transcript& transcript) { inHistory << transcript.text; });
    const auto open = [] {
        TextInputController::shared().showTextInput();
        EXPECT_TRUE(says(u"For Notes | Text selected"_s));
    };
    // The flag tells whether the text survives that way of closing the panel.
    const std::pair<std::function<void()>, bool> ways[] = {
        {clickElsewhere, true},
        {open, true}, // the shortcut again
        {[] { FloatingPanel::shown()->close(); }, true},
        {[] { pressKey(Qt::Key_Escape); }, false},
        {[] { FloatingPanel::shown()->findChild<QPushButton*>()->click(); }, false}, // Cancel
    };
    for (const auto& [close, keepsText] : ways) {
        inHistory.clear();
        open();
        // The previous way may have left a draft in the field, and inserting without clearing
        // would add to it.
        field()->clear();
        field()->insert(typed);
        close();
        open();
        EXPECT_EQ(field()->text(), keepsText ? typed : QString()) << "way " << &close - &ways[0].first;
        // A restored draft is selected as a whole, so typing replaces it at once. For a discarded
        // text, both sides are empty.
        EXPECT_EQ(field()->selectedText(), field()->text());
        EXPECT_EQ(inHistory, keepsText ? QStringList{typed.trimmed()} : QStringList());
    }
    model.answer("/api/generate", reply("Dear Ann"));
    // Submitting successfully uses up the draft, so the panel must be empty when it opens again.
    submit(typed);
    EXPECT_TRUE(waitUntil(isClosed));
    open();
    EXPECT_EQ(field()->text(), QString());
    pressKey(Qt::Key_Escape);
}

// Escape in the panel of a running request must not discard a draft that was written for the next
// one.
TEST_F(TextInputControllerTest, CancelingPreservesTheNextDraft)
{
    // No answer is ever sent, which keeps the first request running for the whole test.
    model.on("/api/generate");
    type(u"first"_s);
    ASSERT_TRUE(receivesRequest(model));
    // Remembered now because FloatingPanel::shown() gives the panel of the next command after it
    // opens.
    FloatingPanel* const working = FloatingPanel::shown();
    TextInputController::shared().showTextInput();
    ASSERT_TRUE(says(u"For Notes | Text selected | Runs after your last request"_s));
    field()->insert(u"the second"_s);
    clickElsewhere();
    QKeyEvent escape(QEvent::KeyPress, Qt::Key_Escape, Qt::NoModifier);
    // Sent straight to the first panel, so that Escape cancels the running request rather than
    // closing the panel of the draft.
    QApplication::sendEvent(working, &escape);
    TextInputController::shared().showTextInput();
    ASSERT_TRUE(waitUntil(FloatingPanel::shown));
    EXPECT_EQ(field()->text(), u"the second"_s);
    pressKey(Qt::Key_Escape);
}

// While a selection waits to be replaced, the panel stays open and keeps the focus. Keys pressed
// in the meantime then can't overwrite the selected text.
TEST_F(TextInputControllerTest, KeepsFocusWhileReplacingSelectedText)
{
    HttpServer::Answer& answer = model.on("/api/generate");
    workspace->frontmost->window = 7000;
    type(u"make it shorter"_s);
    ASSERT_TRUE(receivesRequest(model));
    EXPECT_FALSE(isClosed());
    EXPECT_FALSE(workspace->activatedWindows.contains(7000)) << "the next key would replace the selected text";
    answer.send(reply("Short.")).finish();
    EXPECT_TRUE(waitUntil(isClosed));
}

// Canceling must free the queue at once, even though the model never answers the first request.
TEST_F(TextInputControllerTest, ProcessesTheNextRequestAfterCanceling)
{
    model.on("/api/generate");
    model.answer("/api/generate", reply("Second."));
    type(u"first"_s);
    ASSERT_TRUE(receivesRequest(model));
    EXPECT_TRUE(says(u"\"first\""_s));
    pressKey(Qt::Key_Escape);
    // Checked without waiting: Escape has to end the request immediately, not when the model
    // replies.
    EXPECT_FALSE(PasteManager::shared().isAnswering());
    type(u"make it shorter"_s);
    EXPECT_TRUE(waitUntil([] { return pasteboard->pasted == QStringList{u"Second."_s}; }));
}

// Only canceling stops a request. A click outside comes while the answer is still held back, and
// the answer must be pasted all the same.
TEST_F(TextInputControllerTest, ClickingElsewhereDoesNotCancelTheRequest)
{
    HttpServer::Answer& answer = model.on("/api/generate");
    type(u"make it shorter"_s);
    ASSERT_TRUE(receivesRequest(model));
    clickElsewhere();
    answer.send(reply("Short.")).finish();
    EXPECT_TRUE(waitUntil(isClosed));
    EXPECT_EQ(pasteboard->pasted, QStringList{u"Short."_s});
}

// A handler that fails shows an alert, and the panel must be gone by then so that it doesn't
// compete with it.
TEST_F(TextInputControllerTest, ClosesBeforeAnAlertOpens)
{
    PasteManager::shared().setRoutes(
        {{[](const Transcript&) { return true; },
          [](Transcript, std::stop_token) -> Task<bool> { throw MissingInputError::noText(); }}});
    type(u"translate this"_s);
    ASSERT_TRUE(waitUntil(shownAlert));
    EXPECT_FALSE(FloatingPanel::shown());
    press(u"OK"_s);
    // The request ends only after the alert is answered, so this waits before taking the routes
    // away.
    EXPECT_TRUE(waitUntil([] { return !PasteManager::shared().isAnswering(); }));
    PasteManager::shared().setRoutes({});
}

// After a failure nothing is pasted, which leaves the selected text as it was, and the command
// lands on the clipboard so that it needn't be typed again.
TEST_F(TextInputControllerTest, PreservesSelectionAndRequestAfterAFailure)
{
    // Hidden beforehand, so that an overlay found at the end can only have been opened by the
    // failure.
    RecordingOverlayController::shared().hideOverlay();
    model.answer("/api/generate", R"({"error": "busy"})", 503);
    type(u"make it shorter"_s);
    EXPECT_TRUE(waitUntil(isClosed));
    ASSERT_TRUE(shownAlert());
    press(u"Cancel"_s);
    EXPECT_EQ(pasteboard->pasted, QStringList());
    EXPECT_EQ(await(pasteboard->text()), u"make it shorter"_s);
    // A typed command that fails must not bring up the overlay of the voice recorder. The cast
    // picks that window out of all top-level widgets, and it may exist as long as it is hidden.
    for (const QWidget* window : QApplication::topLevelWidgets())
        EXPECT_FALSE(window->isVisible() && dynamic_cast<const RecordingOverlayWindow*>(window));
}

// Without a selection there is nothing to protect, so the panel closes and gives the focus back
// before the answer arrives. A second command then waits for the first.
TEST_F(TextInputControllerTest, ReturnsFocusAndQueuesTheNextRequest)
{
    // Looks at what the model received rather than at what was pasted, so it also notices a
    // request that was sent too early.
    const auto isSecondQuestionAsked = [&] {
        return std::ranges::any_of(model.requests(), [](const auto& one) { return one.body.contains("the second"); });
    };
    HttpServer::Answer& first = model.on("/api/generate");
    model.answer("/api/generate", reply("Second."));
    pasteboard->selected.clear();
    workspace->frontmost->window = 7001;
    type(u"the first"_s);
    EXPECT_TRUE(waitUntil(isClosed));
    EXPECT_EQ(workspace->activatedWindows.last(), 7001);
    ASSERT_TRUE(receivesRequest(model));

    type(u"the second"_s);
    // The first answer is still held back, so the second command must not reach the model during
    // these 50 ms.
    EXPECT_TRUE(staysSo([&] { return !isSecondQuestionAsked(); }, 50ms));
    first.send(reply("First.")).finish();
    // The answers arrive in the order of the commands. The second gains a space in front, since it
    // directly follows "First." in the same text.
    EXPECT_TRUE(waitUntil([] { return pasteboard->pasted == QStringList{u"First."_s, u" Second."_s}; }));
}
