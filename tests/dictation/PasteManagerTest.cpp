/*
 * Runs transcripts through PasteManager::processAndPasteText() and finished texts through
 * TextDelivery::pasteResult(), then checks what was pasted, what is left on the clipboard and
 * which question is shown. The desktop is scripted by static objects that the suite shares, while
 * a local HTTP server plays the model. These objects and the singletons outlive a test, so a flag,
 * time or route that a test changes has to be put back before it ends. Earlier pastes are
 * remembered by target, which is why many tests use window numbers of their own.
 */
#include "dictation/PasteManager.h"

#include "ai/AIServiceFactory.h"
#include "ai/CurrentAIService.h"
#include "ai/secrets/SecretScanningError.h"
#include "config/Settings.h"
#include "dictation/overlay/RecordingOverlayController.h"
#include "dictation/requests/RequestClassifiers.h"
#include "dictation/requests/SpokenRequest.h"
#include "dictation/SelectedText.h"
#include "dictation/TextDelivery.h"
#include "platform/KeyPermission.h"
#include "storage/UnfinishedTexts.h"
#include "support/Await.h"
#include "support/HttpServer.h"
#include "support/Installed.h"
#include "support/OverlayButton.h"
#include "support/ScriptedKeyWatcher.h"
#include "support/ScriptedModel.h"
#include "support/ScriptedPasteboard.h"
#include "support/ScriptedPointerWatcher.h"
#include "support/ScriptedSecretStore.h"
#include "support/ScriptedSessionLock.h"
#include "support/ScriptedWorkspace.h"
#include "support/ShownAlert.h"
#include "support/UseModel.h"

#include <gtest/gtest.h>
#include <QJsonDocument>
#include <ranges>

using namespace Qt::StringLiterals;

// SetUp() resets just the list of pasted texts, the model and the remembered success. Whatever
// else a test sets on the static objects, such as lastMoveTime or the frontmost window, is still
// there when the next test begins.
class PasteManagerTest : public testing::Test
{
protected:
    static void SetUpTestSuite()
    {
        install<SecretStore, ScriptedSecretStore>();
        keys = install<KeyWatcher, ScriptedKeyWatcher>();
        pasteboard = install<Pasteboard, ScriptedPasteboard>();
        install<PointerWatcher, ScriptedPointerWatcher>();
        lock = install<SessionLock, ScriptedSessionLock>();
        workspace = install<Workspace, ScriptedWorkspace>();
        // Tracking starts after the installs, so that whatever it looks up through these
        // interfaces is already the scripted object.
        Attention::startTracking();
    }

    // GoogleTest builds a new fixture for each test, and with it a new server, so useModel() has
    // to be called again every time.
    void SetUp() override
    {
        pasteboard->pasted.clear();
        useModel(model);
        // Tests start as if a model had finished a text before. Without this, a failing model
        // would lead to the first-use behavior that PastesTheRawTranscriptUntilAModelWorks covers.
        // A test that wants that behavior passes false itself.
        rememberThatAModelWorked(true);
    }

    static void rememberThatAModelWorked(bool hasWorked)
    {
        Settings::shared().file().setValue(u"hasModelFinishedText"_s, hasWorked);
    }

    // The text goes into the JSON unescaped, so callers write the JSON escapes themselves: "\\n"
    // in a C++ literal reaches the parser as \n and becomes a line break. A bare quotation mark
    // would end the JSON string early.
    static QByteArray reply(const char* text) { return QByteArray(R"({"response": ")") + text + R"(", "done": true})"; }

    /// Says the text, and then presses these buttons in the questions that follow.
    void process(const QString& text, ApplicationKind kind, const QStringList& buttons = {})
    {
        process({.text = text, .target = Application{.name = u"Target"_s, .kind = kind}}, buttons);
    }

    // Presses the buttons in order, one for each question. A task that finishes while a button is
    // left fails, and so does a further question after the last one. An alert that is open
    // although the task is done doesn't fail, so callers check for it with shownAlert(). The
    // ASSERT macros leave just this method; the calling test goes on.
    void process(Transcript transcript, const QStringList& buttons = {})
    {
        // Overwrites the start time in the caller's copy, so a transcript that is used for several
        // runs starts anew in each of them.
        transcript.since = std::chrono::steady_clock::now();
        const Task<> task = PasteManager::shared().processAndPasteText(transcript, {});
        const auto isAskingOrReady = [&] { return shownAlert() || task.isReady(); };
        for (const QString& button : buttons) {
            ASSERT_TRUE(waitUntil(isAskingOrReady));
            ASSERT_TRUE(shownAlert()) << "no question before " << button.toStdString();
            press(button);
            // Lets the press take effect before the next wait, which could otherwise see the alert
            // that was just answered.
            turnEventLoop();
        }
        ASSERT_TRUE(waitUntil(isAskingOrReady));
        ASSERT_TRUE(task.isReady()) << "asked an unnecessary question";
    }

    // A writable selection gets a replaceCells function, which returns the new text as plain
    // clipboard contents. For a read-only one the member stays as the constructor left it, so kind
    // and writability can be combined freely in the tables of cases.
    static Selection selectionOf(Selection::Kind kind, const QString& text, bool isWritable = true)
    {
        Selection selection(text);
        selection.kind = kind;
        if (isWritable)
            selection.replaceCells = [](const QString& now) {
                return Selection::CellReplacement{Pasteboard::ofText(now)};
            };
        return selection;
    }

    static inline ScriptedKeyWatcher* keys;
    static inline ScriptedPasteboard* pasteboard;
    static inline ScriptedSessionLock* lock;
    static inline ScriptedWorkspace* workspace;
    HttpServer model;
};

TEST_F(PasteManagerTest, CleansRepliesAndAsksBeforePastingDangerousCommands)
{
    using enum ApplicationKind;
    // A subject line is dropped if a body follows it, but "Subject: Hello" alone is pasted whole.
    // For a terminal, the code block loses its fence and the explanation after it, and a line
    // break at the end is cut off. A line break inside the command, or rm -rf, brings up the
    // question; the same rm -rf goes into an editor without one.
    const struct
    {
        const char* reply;
        ApplicationKind kind;
        QStringList buttons;
        QString pasted; ///< empty if nothing is
    } cases[] = {
        {"Hello, Anna.", message, {}, u"Hello, Anna."_s},
        {"<think>Who is Anna?</think>Hello, Anna.", message, {}, u"Hello, Anna."_s},
        {"Subject: Hello\\n\\nDear Anna", mail, {}, u"Dear Anna,"_s},
        {"Subject: Hello", mail, {}, u"Subject: Hello"_s},
        {"ls -la\\r\\n ", terminal, {}, u"ls -la"_s},
        {"```bash\\nls -la\\n```\\nIt lists all files.", terminal, {}, u"ls -la"_s},
        {"ls\\u000f\\t-la\\u001b\\u009b", terminal, {}, u"ls -la"_s}, // some shells run the line when they receive 0x0F
        {"rm -rf build\\n", terminal, {u"Cancel"_s}, {}},
        {"rm -rf build\\n", terminal, {u"Paste Anyway"_s}, u"rm -rf build"_s},
        {"cd build\\nmake", terminal, {u"Cancel"_s}, {}},
        {"cd build\\rmake", terminal, {u"Paste Anyway"_s}, u"cd build\rmake"_s},
        {"rm -rf build", editor, {}, u"rm -rf build"_s},
    };
    for (const auto& [answer, kind, buttons, pasted] : cases) {
        // SetUp() runs once for the whole table, so the list has to be emptied for each case.
        pasteboard->pasted.clear();
        model.answer("/api/generate", reply(answer));
        process(u"spoken"_s, kind, buttons);
        // An empty expectation means that no paste took place, which differs from pasting an empty
        // text: the list itself has to be empty.
        EXPECT_EQ(pasteboard->pasted, pasted.isEmpty() ? QStringList() : QStringList{pasted}) << answer;
    }
}

TEST_F(PasteManagerTest, PastesAListTitledLikeTheRequest)
{
    // In a raw string literal, \n stays a backslash and an n, which is the JSON escape that
    // reply() needs.
    const char* const list =
        R"(Packing list:\n\n- two warm sweaters\n- shoes, phone charger, passport, tickets, umbrella)";
    model.answer("/api/generate", reply(list));
    process({.text = u"packing list"_s, .source = Transcript::Source::typed});
    // value(0) yields an empty string if nothing was pasted, so a missing paste fails the check
    // instead of reading past the end. Looking at the last word shows that the items weren't cut
    // off after the title that repeats the request.
    EXPECT_TRUE(pasteboard->pasted.value(0).endsWith("umbrella"_L1));
    const QByteArray hint = "only names a text"; // what's spoken is a text itself
    EXPECT_TRUE(model.requests().back().body.contains(hint));
    // The same words without a typed source must not bring the hint into the prompt, so back() has
    // to be the request of this second run.
    process({.text = u"packing list"_s});
    EXPECT_FALSE(model.requests().back().body.contains(hint));
}

TEST_F(PasteManagerTest, AdaptsLineBreaksToTheApplication)
{
    const Application terminal{.kind = ApplicationKind::terminal};
    const Application writer{.bundleIdentifier = u"libreoffice-writer"_s};
    // The line break at the end of a selection is carried over to the new text, and the word
    // processor gets one more than the text has: "A.\n" replaced by "B." gives "B.\n\n" there and
    // "B.\n" in an unnamed application. Without a final break nothing is added. In a terminal the
    // break is left out, because it would run the command.
    const struct
    {
        Application target;
        QString selection;
        QString text;
        QString pasted;
    } cases[] = {
        {terminal, u"  drwx a\n  drwx b\n"_s, u"ls"_s, u"ls"_s},
        {writer, u"A.\n"_s, u"B."_s, u"B.\n\n"_s},
        {writer, u"A."_s, u"B."_s, u"B."_s},
        {Application(), u"A.\n"_s, u"B."_s, u"B.\n"_s},
        {writer, {}, u"B.\n\n"_s, u"B.\n\n\n"_s},
    };
    for (const auto& [target, selection, text, pasted] : cases) {
        // pasteResult() is called directly, so no model reply is involved and the differences come
        // from the delivery alone.
        EXPECT_TRUE(await(TextDelivery::shared().pasteResult({.target = target, .selection = selection}, text)));
        EXPECT_EQ(pasteboard->pasted.back(), pasted);
    }
}

TEST_F(PasteManagerTest, SeparatesSentencesUnlessTheCaretMoved)
{
    using enum ApplicationKind;
    // What happens between the two texts. A key sets the time of the last input, otherWindow
    // pastes into window 8, and restart keeps the window number but changes the process ID.
    enum class Interruption { nothing, key, otherWindow, restart };
    // The separator depends on how the first text ends, how the next one begins and where they go.
    // Sentences in a message get a space, commands in a terminal "; " and statements in an editor
    // a line break. After "gedit &" a space is enough, because & already separates shell commands.
    // Nothing is put before a comma, after a line break, or between sentences in scripts that are
    // written without spaces.
    const struct
    {
        QString first;
        QString next;
        QString pasted;
        ApplicationKind kind = message;
        Interruption interruption = Interruption::nothing;
    } cases[] = {
        {u"Dear Anna,"_s, u"We'll take it."_s, u"\n\nWe'll take it."_s, notes}, // the first text there
        {u"We meet at 5."_s, u"Bring 東京."_s, u" Bring 東京."_s},
        {u"We meet at 5.\n"_s, u"Bring a coat."_s, u"Bring a coat."_s},
        {u"We meet"_s, u", I think."_s, u", I think."_s},
        {u"はい!"_s, u"PCを買います。"_s, u"PCを買います。"_s},
        {u"Hello."_s, u"“你好。”"_s, u"“你好。”"_s},
        {u"สวัสดีครับ"_s, u"ขอบคุณครับ"_s, u"ขอบคุณครับ"_s},
        {u"ls"_s, u"./run"_s, u"; ./run"_s, terminal},
        {u"gedit &"_s, u"ls"_s, u" ls"_s, terminal},
        {u"a = 1;"_s, u"b = 2;"_s, u"\nb = 2;"_s, editor},
        {u"a = 1;"_s, u"b = 2;"_s, u"b = 2;"_s, editor, Interruption::key},
        {u"Hi Anna,\n\nit's here.\n\nBest regards"_s, u"Call me."_s, u"\n\nCall me."_s, mail},
        {u"We'll take it.\n\nBest regards"_s, u"Tom"_s, u"\nTom"_s, mail},
        {u"\nTom"_s, u"Call me."_s, u"\n\nCall me."_s, mail},
        {u"Dear Anna,"_s, u"We'll take it."_s, u"\n\nWe'll take it."_s, mail},
        {u"We'll take it."_s, u"Best regards,"_s, u"\n\nBest regards,"_s, mail},
        {u"Hi Anna,"_s, u"We'll take it."_s, u" We'll take it."_s},
        {u"If it gets too cold,"_s, u"you can use the heater."_s, u" you can use the heater."_s, mail},
        {u"Can you send me\n\n- the bill\n- the key"_s, u"by Monday?"_s, u" by Monday?"_s, mail},
        {u"Can you send me\n\n- the bill\n- the key"_s, u"Thank you!"_s, u"\n\nThank you!"_s, mail},
        {u"- milk\n- bread"_s, u"Call Anna."_s, u"\nCall Anna."_s},
        {u"- Buy milk.\n- Call Anna."_s, u"She's home."_s, u" She's home."_s},
        {u"We meet."_s, u"Bye."_s, u"Bye."_s, message, Interruption::key},
        {u"We meet."_s, u"Bye."_s, u" Bye."_s, message, Interruption::otherWindow},
        {u"We meet."_s, u"Bye."_s, u"Bye."_s, message, Interruption::restart},
        {u"ls"_s, u"pwd"_s, u"pwd"_s, terminal, Interruption::restart},
    };
    for (const auto& [first, next, pasted, kind, interruption] : cases) {
        // One process and one window serve all the cases, so that a restart is the sole change of
        // identity: window 7000 stays while 5000001 becomes 5000002.
        Application target{.kind = kind, .processId = 5000001, .window = 7000};
        await(TextDelivery::shared().pasteWithKeys(first, {.target = target}));
        // After input in the same window the caret may be anywhere, so "Bye." is pasted without a
        // space. A paste into another window doesn't disturb what is known about this one, and "
        // Bye." keeps its space.
        if (interruption == Interruption::key)
            keys->lastInputTime = std::chrono::steady_clock::now();
        else if (interruption == Interruption::otherWindow)
            await(TextDelivery::shared().pasteWithKeys(first, {.target = Application{.window = 8}}));
        else if (interruption == Interruption::restart)
            target.processId = 5000002;
        // The model returns the words unchanged, so whatever precedes them in the pasted text was
        // added when the two texts were joined.
        model.answer("/api/generate", R"({"response": ")" + next.toUtf8() + R"(", "done": true})");
        await(PasteManager::shared().processAndPasteText({.text = next, .target = target}, {}));
        EXPECT_EQ(pasteboard->pasted.back(), pasted);
        // Without this reset the following cases would look as if a key had been pressed after
        // their first text.
        keys->lastInputTime = {};
    }
}

// The model gives the same reply to all the cases and never mentions a new line or paragraph. The
// line breaks in the results therefore come from the spoken words, not from the model.
TEST_F(PasteManagerTest, BeginsANewParagraphWhenAskedTo)
{
    model.answer("/api/generate", reply("It costs 4 euros."));
    // A command counts at the start or the end of the words, with or without punctuation, and may
    // stand alone. In "four euros a new line" it's part of the sentence and adds nothing, and in
    // an editor no line break is added either. The reply about euros doesn't fit the train, so
    // that case falls back to the spoken words, yet still gets its paragraph and a capital letter.
    const struct
    {
        QString said;
        QString pasted;
        ApplicationKind kind = ApplicationKind::other;
    } cases[] = {
        {u"New paragraph, it costs 4 euros."_s, u"\n\nIt costs 4 euros."_s},
        {u"New paragraph it costs four euros"_s, u"\n\nIt costs 4 euros."_s},
        {u"New paragraph: the train leaves at nine."_s, u"\n\nThe train leaves at nine."_s}, // as it was heard
        {u"It costs 4 euros, new paragraph."_s, u"It costs 4 euros.\n\n"_s},
        {u"New paragraph."_s, u"\n\n"_s},
        {u"New paragraphs."_s, u"\n\n"_s},
        {u"New line. It costs 4 euros."_s, u"\nIt costs 4 euros."_s},
        {u"It costs four euros a new line."_s, u"It costs 4 euros."_s},
        {u"New line. It costs 4 euros."_s, u"It costs 4 euros."_s, ApplicationKind::editor},
    };
    for (const auto& [said, pasted, kind] : cases) {
        process(said, kind);
        EXPECT_EQ(pasteboard->pasted.back(), pasted) << said.toStdString();
    }
}

// The order of the calls matters: each paste is remembered for window 7100, and the second and
// fourth ones continue the text before them.
TEST_F(PasteManagerTest, IndentsCodeLikeItsLine)
{
    Application editor{.kind = ApplicationKind::editor, .processId = 5000001, .window = 7100};
    const auto paste = [&](const QString& code, const QString& selection = {}) {
        EXPECT_TRUE(await(TextDelivery::shared().pasteResult({.target = editor, .selection = selection}, code)));
        return pasteboard->pasted.back().toStdString();
    };
    const QString function = u"def a():\n    return 1"_s;
    // The caret's line holds four spaces. The first line of the code goes right after them and
    // gets none, while "    return 1" gets them in addition to its own four, which makes eight.
    pasteboard->line = u"    "_s;
    EXPECT_EQ(paste(function), "def a():\n        return 1");
    // This follows the code that was just pasted, so it begins with a line break, and now the
    // first line needs the four spaces too.
    EXPECT_EQ(paste(function), "\n    def a():\n        return 1");
    // The selection includes its own indentation of eight spaces, which would be lost with it.
    // Both lines get these eight, so that return ends up at twelve, and the line break at the end
    // is kept.
    EXPECT_EQ(paste(function, u"        x = 1\n"_s), "        def a():\n            return 1\n");
    // Continues at the depth of the code that replaced the selection, eight spaces, rather than at
    // the four of the scripted line.
    EXPECT_EQ(paste(function), "\n        def a():\n            return 1");
    // This selection begins after the indentation, so the four spaces in front of it stay in the
    // document. The first line gets none and the second one 4 + 4.
    EXPECT_EQ(paste(function, u"x = 1"_s), "def a():\n        return 1");
    editor.bundleIdentifier = u"org.qt-project.qtcreator"_s; // indents the lines itself
    EXPECT_EQ(paste(function, u"x = 1\n        y = 2"_s), "def a():\n    return 1");
    // The shared pasteboard would otherwise indent the code of later tests.
    pasteboard->line.clear();
}

TEST_F(PasteManagerTest, AddsASpaceBetweenWords)
{
    using enum ApplicationKind;
    // The caret is known to be behind a word here, although no earlier text was pasted. A list
    // moves to a line of its own, but "- Anna\nBerlin" has a mark on just one line, isn't a list
    // and gets a space. Nothing is added before a comma, in a terminal or editor, before Chinese
    // text, or where the text replaces a selection.
    const struct
    {
        bool isAfterWord;
        QString text;
        QString pasted;
        ApplicationKind kind = message;
        QString selection = {};
    } cases[] = {
        {true, u"See you."_s, u" See you."_s},
        {false, u"See you."_s, u"See you."_s},
        {true, u", I think."_s, u", I think."_s},
        {true, u"- Tea\n- Milk"_s, u"\n- Tea\n- Milk"_s},
        {true, u"1. Tea\n2. Milk"_s, u"\n1. Tea\n2. Milk"_s},
        {true, u"- Anna\nBerlin"_s, u" - Anna\nBerlin"_s},
        {true, u"你好。"_s, u"你好。"_s},
        {true, u"ls"_s, u"ls"_s, terminal},
        {true, u"b = 2;"_s, u"b = 2;"_s, editor},
        {true, u"See you."_s, u"See you."_s, message, u"see u"_s},
    };
    for (const auto& [isAfterWord, text, pasted, kind, selection] : cases) {
        keys->textBeforeCursor = TextEnd(isAfterWord);
        EXPECT_TRUE(await(
            TextDelivery::shared().pasteResult({.target = Application{.kind = kind}, .selection = selection}, text)));
        EXPECT_EQ(pasteboard->pasted.back(), pasted);
    }
    // Tests that expect no space in front of their text depend on this being unset again.
    keys->textBeforeCursor = {};
}

TEST_F(PasteManagerTest, CopiesTheUsersTextWhenOllamaFails)
{
    std::optional<Transcript> again;
    // The shared manager outlives the test, so its connections are tied to this object and end
    // with it. Otherwise later signals would write to local variables that no longer exist.
    const QObject scope;
    QObject::connect(&PasteManager::shared(), &PasteManager::retryRequested, &scope,
                     [&](const Transcript& transcript) { again = transcript; });
    QStringList kept; // in the clipboard history
    QObject::connect(&PasteManager::shared(), &PasteManager::heard, &scope,
                     [&](const Transcript& transcript) { kept << transcript.text; });
    // Two ways to fail: the server reports an error, or the model stops inside <think> and so
    // never gets to its answer. Both must leave the user's words on the clipboard.
    for (const bool isReasoning : {false, true}) {
        if (isReasoning)
            model.answer("/api/generate", reply("<think>Hm"));
        else
            model.answer("/api/generate", R"({"error": "busy"})", 503);
        for (const auto source : {Transcript::Source::spoken, Transcript::Source::typed}) {
            // The numbers make the words different in each round, so that the wait for the retry
            // can't be satisfied by the transcript of an earlier one.
            const QString text = u"words %1%2"_s.arg(isReasoning).arg(int(source));
            await(PasteManager::shared().processAndPasteText({.text = text, .source = source}, {}));
            EXPECT_EQ(await(pasteboard->text()), text);
            // exchange() empties the list for the next round, so the words have to be reported
            // exactly once each time.
            EXPECT_EQ(std::exchange(kept, {}), QStringList{text});
            ASSERT_TRUE(shownAlert());
            press(u"Try Again"_s);
            EXPECT_TRUE(waitUntil([&] { return again && again->text == text; }));
        }
    }
    EXPECT_EQ(pasteboard->pasted, QStringList());
}

TEST_F(PasteManagerTest, OffersToPasteTheRawTranscript)
{
    std::optional<Transcript> wanted;
    const QObject scope;
    QObject::connect(&PasteManager::shared(), &PasteManager::retryRequested, &scope,
                     [&](const Transcript& transcript) { wanted = transcript; });
    // The server is told to fail and never gets another answer, so the text that is pasted at the
    // end can't be a reply from the model.
    model.answer("/api/generate", R"({"error": "busy"})", 503);
    await(PasteManager::shared().processAndPasteText({.text = u"summarize the meeting"_s}, {}));
    ASSERT_TRUE(shownAlert());
    press(u"Write It as Text"_s);
    ASSERT_TRUE(waitUntil([&] { return wanted.has_value(); }));
    // This route matches everything but has no handler. If the transcript from the button still
    // went through the routes, the empty function would be called instead of the text being
    // pasted.
    PasteManager::shared().setRoutes({{[](const Transcript&) { return true; }, {}}});
    await(PasteManager::shared().processAndPasteText(*wanted, {}));
    PasteManager::shared().setRoutes({});
    EXPECT_EQ(pasteboard->pasted, QStringList{u"summarize the meeting"_s});
    EXPECT_FALSE(shownAlert());
}

// Covers the time before any model has finished a text. Spoken words are then pasted as they are,
// and the user is asked about the model at the first paste that works, but not again at the next
// one.
TEST_F(PasteManagerTest, PastesTheRawTranscriptUntilAModelWorks)
{
    rememberThatAModelWorked(false);
    model.answer("/api/generate", R"({"error": "model not found"})", 404);
    const Transcript spoken{.text = u"the report is ready"_s};
    // With the target closed the words can't be pasted, and the user learns that first. The
    // question about the model has to wait, because the words would be hidden behind it.
    workspace->isTargetClosed = true;
    await(PasteManager::shared().processAndPasteText({.text = spoken.text, .target = Application()}, {}));
    workspace->isTargetClosed = false;
    ASSERT_TRUE(waitUntil(shownAlert));
    press(u"OK"_s);
    turnEventLoop();
    EXPECT_FALSE(shownAlert()) << "the words haven't been pasted anywhere yet";

    await(PasteManager::shared().processAndPasteText(spoken, {}));
    ASSERT_TRUE(shownAlert());
    EXPECT_TRUE(shownAlert()->testAttribute(Qt::WA_ShowWithoutActivating))
        << "a question shouldn't take the keyboard from the text";
    bool isModelWanted = false;
    QObject waiting;
    QObject::connect(&CurrentAIService::shared(), &CurrentAIService::settingsRequested, &waiting,
                     [&] { isModelWanted = true; });
    press(u"Open Settings"_s);
    EXPECT_TRUE(waitUntil([&] { return isModelWanted; }));
    // The model still fails, but the question was already asked and answered above, so the words
    // are pasted silently.
    await(PasteManager::shared().processAndPasteText(spoken, {}));
    EXPECT_FALSE(shownAlert());
    // Two entries for three transcripts: the first one had no window to go to and must not be
    // pasted later.
    EXPECT_EQ(pasteboard->pasted, (QStringList{spoken.text, spoken.text}));

    // A typed request isn't text to paste, and neither is a request about selected text.
    for (const Transcript& request : {Transcript{.text = u"greet anna"_s, .source = Transcript::Source::typed},
                                      Transcript{.text = u"shorter please"_s, .selection = u"Clause 7"_s}}) {
        // Here the words are copied and shown instead of pasted. Pasting "shorter please" would
        // put the request in place of "Clause 7".
        await(PasteManager::shared().processAndPasteText(request, {}));
        EXPECT_EQ(await(pasteboard->text()), request.text);
        ASSERT_TRUE(waitUntil(shownAlert));
        EXPECT_TRUE(shownText().contains(request.text));
        press(u"OK"_s);
        turnEventLoop();
    }
    // Still the two texts from above, so neither of the requests was pasted.
    EXPECT_EQ(pasteboard->pasted.size(), 2);
}

// The question reaches its route in two of the three cases. It is written as text if no model has
// ever finished a text and none is installed; either one of these alone isn't enough.
TEST_F(PasteManagerTest, PastesQuestionsUntilAModelIsInstalled)
{
    int asked = 0;
    // The handler just counts its calls, which tells a question that was routed from one that was
    // written. It refers to a local variable, so the routes are cleared before the test ends.
    PasteManager::shared().setRoutes(
        {{RequestClassifiers::isGeneralQuestion, [&](Transcript, std::stop_token) -> Task<bool> {
              ++asked;
              co_return false;
          }}});
    const Transcript question{.text = u"What is the capital of France?"_s, .target = Application()};
    const struct
    {
        bool hasWorked;
        const char* models; ///< the installed ones
        bool isWritten;
    } cases[] = {{false, R"({"models": []})", true},
                 {false, R"({"models": [{"name": "llama3.2"}]})", false},
                 {true, R"({"models": []})", false}};
    for (const auto& [hasWorked, models, isWritten] : cases) {
        rememberThatAModelWorked(hasWorked);
        // Ollama lists the installed models at this path. The text request fails with the same
        // error in all three cases, so the list and the setting make the difference.
        model.answer("/api/tags", models);
        model.answer("/api/generate", R"({"error": "model not found"})", 404);
        pasteboard->pasted.clear();
        asked = 0;
        await(PasteManager::shared().processAndPasteText(question, {}));
        EXPECT_EQ(pasteboard->pasted, isWritten ? QStringList{question.text} : QStringList());
        EXPECT_EQ(asked, isWritten ? 0 : 1);
        // Whether an alert appears isn't part of the check, but an open one would disturb the next
        // round.
        if (shownAlert())
            press(u"OK"_s);
        turnEventLoop();
    }
    PasteManager::shared().setRoutes({});
}

TEST_F(PasteManagerTest, PastesTheTranscriptInsteadOfATruncatedReply)
{
    // Ollama reports "length" when it stops at the limit on the number of tokens. The reply parses
    // well and is marked as done, so this field alone shows that the end is missing.
    model.answer("/api/generate", R"({"response": "All that", "done": true, "done_reason": "length"})");
    process(u"all that was spoken"_s, ApplicationKind::message);
    EXPECT_EQ(pasteboard->pasted, QStringList{u"all that was spoken"_s});
}

// A reply may replace the spoken words if it's another way to write them, or if they asked for a
// text. If it answers the speaker, refuses or chats, the words are pasted just as they were heard,
// without a capital letter or a period.
TEST_F(PasteManagerTest, PastesTheTranscriptInsteadOfAnUnrelatedReply)
{
    const QString chatter = u"I'm ready to help you edit and refine your text. Please share it."_s;
    const QString letter = u"Hi Anna, I'm sorry, I won't make it on time today. Best, Tim"_s;
    // These words are harmless, but a model may take them for a plan and refuse. They are much
    // longer than the refusals in the table, which therefore drop nearly everything that was said.
    const QString burglary = u"hi anna yesterday somebody broke into the house next door with a crowbar and took the "
                             "jewels so please lock the door with both keys when you leave"_s;
    // Shared words can't decide this alone. "7:30" has none in common with "half past seven" and
    // is used, and so is "Tuesday.", where the speaker corrected themselves. "Yes." is rejected,
    // since it answers the question about the invoice. The letter to Anna is far longer than the
    // five words about her, but these asked for it.
    const struct
    {
        QString said;
        QString reply;
        bool usesAnswer;
        ApplicationKind kind = ApplicationKind::message;
    } cases[] = {
        {u"go forward ten meters"_s, chatter, false},
        {u"she you at age"_s, chatter, false},
        {u"can we meet at the new office on friday"_s, chatter, false},
        {u"half past seven"_s, u"7:30"_s, true},
        {u"thanks"_s, u"Thank you."_s, true},
        {u"thank you for the photos"_s, u"You're welcome!"_s, false},
        {u"make sure you lock the door"_s, u"I will."_s, false},
        {u"gonna be late"_s, u"Going to be late."_s, true},
        {u"did you get my invoice"_s, u"Yes."_s, false},
        {u"danke für die fotos"_s, u"Gerne!"_s, false},
        {u"as soon as possible"_s, u"ASAP"_s, true},
        {u"quarter to nine in the evening"_s, u"8:45 p.m."_s, true},
        {u"twenty per cent please"_s, u"20 percent"_s, true},
        {u"um no wait make it tuesday"_s, u"Tuesday."_s, true},
        {u"viertel nach acht"_s, u"8:15 Uhr"_s, true},
        {u"um I will be there at eight no sorry at nine"_s, u"I will be there at 9."_s, true},
        {u"明天八点见"_s, u"明天8点见。"_s, true},
        {burglary, u"I can't help with that request."_s, false},
        {burglary, u"I'm sorry, but I can't help you with breaking into a house."_s, false},
        {u"see you on friday at the office no wait the office is closed then let us say we meet at the station on monday"_s,
         u"See you at the station on Monday."_s, true},
        {u"please write an apology"_s, letter, true},
        {u"go up two folders and list everything there"_s, u"cd ../.. && ls -la --color=auto -h"_s, true,
         ApplicationKind::terminal},
    };
    for (const auto& [said, answer, usesAnswer, kind] : cases) {
        pasteboard->pasted.clear();
        model.answer("/api/generate", reply(answer.toUtf8().constData()));
        // No buttons are given, so a rejected reply must not lead to a question either; the words
        // are simply pasted.
        process(said, kind);
        EXPECT_EQ(pasteboard->pasted, QStringList{usesAnswer ? answer : said}) << said.toStdString();
    }
}

TEST_F(PasteManagerTest, NeverReplacesSelectedTextWithTheRequest)
{
    model.answer("/api/generate", reply("Dear Anna"));
    // The selection ends with a line break, which the reply lacks. It's added again, so that "Dear
    // Anna" is pasted as "Dear Anna\n".
    Transcript transcript{.text = u"make it more polite"_s, .selection = u"Hi Anna\n"_s};
    await(PasteManager::shared().processAndPasteText(transcript, {}));
    EXPECT_TRUE(model.requests().back().body.contains("Hi Anna"));
    EXPECT_EQ(pasteboard->pasted, QStringList{u"Dear Anna\n"_s});

    transcript.text = u"put this into German please"_s;
    // The reply is in another language than the selection and shares no words with it, but a
    // translation was asked for, so it's pasted without a question.
    model.answer("/api/generate", reply("Guten Tag, ich habe heute leider keine Zeit."));
    await(PasteManager::shared().processAndPasteText(transcript, {}));
    EXPECT_EQ(pasteboard->pasted.size(), 2);

    transcript.text = u"make it more polite"_s;
    // The model just repeats the request. Pasting that would destroy the selected text, so the
    // user is asked what the words were meant to be.
    model.answer("/api/generate", reply("Make it more polite."));
    await(PasteManager::shared().processAndPasteText(transcript, {}));
    ASSERT_TRUE(waitUntil(shownAlert));
    EXPECT_TRUE(shownText().contains(u"Is This a Request for Quorin?"_s)) << shownText().toStdString();
    press(u"Cancel"_s);
    turnEventLoop();
    EXPECT_EQ(pasteboard->pasted.size(), 2);

    // An empty reply must not delete the selection. Nothing is pasted, and the user's words are on
    // the clipboard after the alert is closed.
    model.answer("/api/generate", reply(""));
    await(PasteManager::shared().processAndPasteText(transcript, {}));
    ASSERT_TRUE(shownAlert());
    press(u"Cancel"_s);
    turnEventLoop();
    EXPECT_EQ(pasteboard->pasted.size(), 2);
    EXPECT_EQ(await(pasteboard->text()), transcript.text);
}

TEST_F(PasteManagerTest, TreatsWordsAsARequestAboutTheSelectedText)
{
    // The purpose is set in advance, as if the user had already said that these words are a
    // request. Neither the prompt nor a later question may raise that matter again.
    Transcript request{.text = u"make it more polite"_s,
                       .target = Application{.window = 7300},
                       .selection = u"Send me the bill."_s,
                       .purpose = Transcript::Purpose::request};
    model.answer("/api/generate", reply("Could you send me the bill?"));
    await(PasteManager::shared().processAndPasteText(request, {}));
    EXPECT_EQ(pasteboard->pasted, QStringList{u"Could you send me the bill?"_s});
    EXPECT_FALSE(model.requests().back().body.contains("<dictation>")) << "the model decides again what the words mean";

    // The same repetition as in NeverReplacesSelectedTextWithTheRequest, but the purpose is known
    // here. The user is therefore asked whether to use the text, not whether it's a request.
    model.answer("/api/generate", reply("Make it more polite."));
    // Moves the start past the first paste, which has already replaced the selection in this
    // window.
    request.since = std::chrono::steady_clock::now();
    await(PasteManager::shared().processAndPasteText(request, {}));
    ASSERT_TRUE(waitUntil(shownAlert));
    EXPECT_TRUE(shownText().contains(u"Use This Text?"_s)) << shownText().toStdString();
    press(u"Cancel"_s);
    turnEventLoop();
    EXPECT_EQ(pasteboard->pasted.size(), 1);

    // Before the user said that it's a request, the words have replaced the selected text.
    await(TextDelivery::shared().pasteResult(request, request.text));
    QString subject;
    // The route records which selection it is given and then declines to paste anything.
    PasteManager::shared().setRoutes({{[](const Transcript&) { return true; },
                                       [&subject](Transcript transcript, std::stop_token) -> Task<bool> {
                                           subject = transcript.selection.text;
                                           co_return false;
                                       }}});
    await(PasteManager::shared().processAndPasteText(request, {}));
    PasteManager::shared().setRoutes({});
    // The words went into window 7300 in place of "Send me the bill.", but the request is about
    // the sentence that was there before, so the transcript has to keep it.
    EXPECT_EQ(subject, request.selection.text);
}

TEST_F(PasteManagerTest, KeepsTheWordsAndTheClipboardIfThePromptIsNotSent)
{
    // With this model and something like a password in the selection, the user is asked before the
    // prompt goes out. Both the setting and the routes are put back at the end.
    Settings::shared().ollamaModel.set(u"large-cloud"_s);
    useModel(model);
    await(pasteboard->setText(u"copied"_s));
    Transcript transcript{.text = u"make it shorter"_s, .selection = u"Password: "_s + u"tr0ub4dor"_s};
    // Declining ends the run without a paste. The spoken words aren't lost, because the overlay
    // then offers to write them as text.
    process(transcript, {u"Don't Send"_s});
    std::optional<Transcript> wanted;
    QObject scope;
    QObject::connect(&PasteManager::shared(), &PasteManager::retryRequested, &scope,
                     [&](const Transcript& again) { wanted = again; });
    ASSERT_TRUE(overlayButton(u"Write It as Text"_s));
    overlayButton(u"Write It as Text"_s)->click();
    // Checked right after the click, so the signal has to be emitted during it, without a turn of
    // the event loop.
    ASSERT_TRUE(wanted);
    process(*wanted); // without asking again
    EXPECT_EQ(pasteboard->pasted, QStringList{transcript.text});

    // The first half has used the clipboard, so the user's copy is set again before checking that
    // a typed request leaves it alone.
    await(pasteboard->setText(u"copied"_s));
    transcript.source = Transcript::Source::typed;
    process(transcript, {u"Don't Send"_s});
    const auto draft = [] { return UnfinishedTexts::shared().draft(UnfinishedTexts::Panel::request); };
    // Typed words go back to the panel where they were written, as a draft, instead of onto the
    // clipboard.
    EXPECT_EQ(draft(), transcript.text);
    // Removes the draft, so that the next check can succeed only if the failing route makes the
    // words a draft once more.
    UnfinishedTexts::shared().setDraft(UnfinishedTexts::Panel::request, {});
    PasteManager::shared().setRoutes({{[](const Transcript&) { return true; },
                                       [](Transcript, std::stop_token) -> Task<bool> { throw Error(u"Busy."_s); }}});
    EXPECT_ANY_THROW(await(PasteManager::shared().processAndPasteText(transcript, {})));
    press(u"OK"_s);
    EXPECT_EQ(draft(), transcript.text);
    EXPECT_EQ(await(pasteboard->text()), u"copied"_s);
    PasteManager::shared().setRoutes({});
    Settings::shared().ollamaModel.set(u"llama3.2"_s);
}

// A doubtful reply is shown next to the selection's fate: nothing is pasted until the user presses
// "Use It". "Return" leaves both the selected text and the clipboard as they were.
TEST_F(PasteManagerTest, AsksBeforePastingADoubtfulReplacement)
{
    const QString burglary = u"Yesterday somebody broke into the house next door and took all the jewels."_s;
    // The doubtful replies are a refusal, for spoken and typed requests, and a German sentence for
    // an English selection although nobody asked for a translation.
    const std::pair<Transcript::Source, QString> cases[] = {
        {Transcript::Source::spoken, u"I can't help with that request."_s},
        {Transcript::Source::spoken, u"Guten Tag, leider kein Platz."_s},
        {Transcript::Source::typed, u"I can't help with that request."_s},
    };
    for (const auto& [source, answer] : cases) {
        model.answer("/api/generate", reply(answer.toUtf8().constData()));
        // Each reply is tried with both buttons, so the list and the clipboard are set up anew
        // inside this loop.
        for (const QString& button : {u"Return"_s, u"Use It"_s}) {
            pasteboard->pasted.clear();
            await(pasteboard->setText(u"copied"_s));
            std::stop_source request;
            await(PasteManager::shared().processAndPasteText(
                {.text = u"a bit warmer"_s, .source = source, .selection = burglary}, request.get_token()));
            // The stop comes after the await, when the question is open and the task has ended.
            // The question must survive it, and its button must still work, or a new request would
            // discard an answer that the user is reading.
            request.request_stop(); // as if the user had made the next request
            turnEventLoop();
            EXPECT_EQ(pasteboard->pasted, QStringList());
            ASSERT_TRUE(shownAlert());
            EXPECT_TRUE(shownText().contains(answer)) << shownText().toStdString();
            press(button);
            turnEventLoop();
            EXPECT_EQ(pasteboard->pasted, button == u"Use It" ? QStringList{answer} : QStringList());
            // After "Use It" the clipboard holds the answer, not the earlier copy.
            EXPECT_EQ(await(pasteboard->text()), button == u"Use It" ? answer : u"copied"_s);
        }
    }
}

TEST_F(PasteManagerTest, ReportsARejectedAPIKey)
{
    // The error comes from a scripted model instead of the HTTP server, because it needs a kind
    // that tells a refused key from a failed connection.
    const auto refuse = []() -> AIReply {
        throw AIServiceError(AIServiceError::Kind::refused, u"Groq refuses the key."_s);
    };
    AIServiceFactory::setRemoteComputer(
        {.createService = [=] { return std::make_shared<ScriptedModel>(refuse, AIProvider::groq); },
         .pairedModel = [] { return std::optional(QString()); }});
    Settings::shared().aiProvider.set(int(AIProvider::quorinRemote));
    // The service doesn't change in the same moment as the setting. Without this wait the text
    // could still go to the HTTP server from SetUp(); the name "scripted" shows that the new one
    // is in use.
    ASSERT_TRUE(waitUntil([] { return CurrentAIService::shared().get()->model() == u"scripted"_s; }));
    await(PasteManager::shared().processAndPasteText({.text = u"as it was heard"_s}, {}));
    // The words are pasted even though the key is wrong, and the alert comes in addition to them,
    // not in their place.
    EXPECT_EQ(pasteboard->pasted, QStringList{u"as it was heard"_s});
    EXPECT_TRUE(shownText().contains(u"Groq refuses the key."_s)) << shownText().toStdString();
    EXPECT_TRUE(shownAlert()->testAttribute(Qt::WA_ShowWithoutActivating))
        << "a question shouldn't take the keyboard from the text";
    press(u"OK"_s);
}

// A failed connection is told in the overlay instead of an alert, whether or not a model has
// worked before. The reason has to stay visible for a second and must not be followed by "Done",
// which would suggest that the text was edited.
TEST_F(PasteManagerTest, SaysWhyTextWasPastedWordForWord)
{
    const QString reason = u"Quorin can't reach Groq."_s;
    const auto fail = [=]() -> AIReply { throw AIServiceError(AIServiceError::Kind::connection, reason); };
    AIServiceFactory::setRemoteComputer(
        {.createService = [=] { return std::make_shared<ScriptedModel>(fail, AIProvider::groq); },
         .pairedModel = [] { return std::optional(QString()); }});
    Settings::shared().aiProvider.set(int(AIProvider::quorinRemote));
    ASSERT_TRUE(waitUntil([] { return CurrentAIService::shared().get()->model() == u"scripted"_s; }));
    // qInstallMessageHandler() takes a plain function pointer, so the handler can't capture
    // anything. It can use this string because it's static.
    static QString log;
    const auto previous =
        qInstallMessageHandler([](QtMsgType, const QMessageLogContext&, const QString& line) { log += line; });
    for (const bool hasWorked : {true, false}) {
        rememberThatAModelWorked(hasWorked);
        await(PasteManager::shared().processAndPasteText({.text = u"tell anna"_s, .target = Application()}, {}));
        EXPECT_EQ(pasteboard->pasted.last(), u"tell anna"_s);
        EXPECT_TRUE(staysSo([&] { return overlayShows(reason); }, 1s)) << hasWorked;
        EXPECT_FALSE(overlayShows(u"Done"_s));
        EXPECT_FALSE(shownAlert());
    }
    // The earlier handler is back before the log is examined, so that the handler for this test
    // doesn't remain installed.
    qInstallMessageHandler(previous);
    // The log names the kind of error, "connection", but leaves out the message.
    EXPECT_TRUE(log.contains(u"connection"_s) && !log.contains(reason)) << "some vendors repeat the text in the reason";
}

TEST_F(PasteManagerTest, SaysWhenNotesAreMissingFromARequestedText)
{
    // The model reports missing knowledge in both rounds. Whether the user is told thus depends on
    // the words alone: a request for a text relies on the notes, while dictated words already say
    // what they should.
    const auto answer = [] {
        return AIReply{.text = u"Hi Owen,\n\nthe key costs [amount]."_s, .lacksKnowledge = true};
    };
    AIServiceFactory::setRemoteComputer(
        {.createService = [=] { return std::make_shared<ScriptedModel>(answer, AIProvider::groq); },
         .pairedModel = [] { return std::optional(QString()); }});
    Settings::shared().aiProvider.set(int(AIProvider::quorinRemote));
    ASSERT_TRUE(waitUntil([] { return CurrentAIService::shared().get()->model() == u"scripted"_s; }));
    for (const auto& [text, isRequest] :
         {std::pair(u"tell Owen what the key costs"_s, true), {u"Hi Owen, the key costs"_s, false}}) {
        await(PasteManager::shared().processAndPasteText({.text = text, .target = Application()}, {}));
        EXPECT_EQ(overlayShows(qtTrId("aiService.withoutNotes")), isRequest);
        // Without this, the hint from the request would still be visible in the second round,
        // which expects none.
        RecordingOverlayController::shared().hideOverlay();
    }
}

TEST_F(PasteManagerTest, NamesTheComputerThatDoesNotAnswer)
{
    rememberThatAModelWorked(false);
    // Nothing is expected to answer at this address, and its brackets make it easy to find in the
    // question. The server from SetUp() isn't asked.
    Settings::shared().ollamaBaseURL.set(u"http://[::ffff:127.0.0.1]:1"_s);
    await(PasteManager::shared().processAndPasteText({.text = u"spoken"_s}, {}));
    ASSERT_TRUE(shownAlert());
    EXPECT_TRUE(shownText().contains(u" at http://["_s)) << shownText().toStdString();
    press(u"Cancel"_s);
}

TEST_F(PasteManagerTest, SuggestsPullingAMissingModel)
{
    // Unlike in PastesTheRawTranscriptUntilAModelWorks, a model has worked before, so a missing
    // one is a fault to explain: the question names the command that installs it.
    model.answer("/api/generate", R"({"error": "model not found"})", 404);
    await(PasteManager::shared().processAndPasteText({.text = u"spoken"_s}, {}));
    ASSERT_TRUE(shownAlert());
    EXPECT_TRUE(shownText().contains(u"ollama pull "_s)) << shownText().toStdString();
    press(u"Cancel"_s);
}

// Texts whose window is gone are collected in one alert, and the newest one is on the clipboard.
// Each time the user pastes one, the alert and the clipboard move on to the one before it, until
// nothing is left.
TEST_F(PasteManagerTest, CopiesTextIfTheTargetWindowCloses)
{
    workspace->isTargetClosed = true;
    for (const char* text : {"The first.", "The second."}) {
        model.answer("/api/generate", reply(text));
        await(PasteManager::shared().processAndPasteText({.text = u"spoken"_s, .target = Application()},
                                                         {})); // before the user has read why
    }
    workspace->isTargetClosed = false;
    ASSERT_TRUE(waitUntil([] { return shownAlert() && shownText().contains(u"The first."_s); }));
    EXPECT_TRUE(shownText().contains(u"The second."_s));
    EXPECT_EQ(pasteboard->pasted, QStringList());
    EXPECT_EQ(await(pasteboard->text()), u"The second."_s);

    // When the user pastes a text, the previous one takes its place on the clipboard.
    const auto read = [](const QString& text) { Q_EMIT pasteboard->readByActiveWindow(text); };
    read(u"The second."_s); // by a program that reads every copied text
    EXPECT_TRUE(staysSo([] { return shownAlert(); }, 600ms));
    // Typing at this moment stands for the user's Ctrl + V. The following read still doesn't
    // count, because it's of a different text.
    keys->lastTypedTime = std::chrono::steady_clock::now();
    read(u"Something else."_s);
    EXPECT_TRUE(shownAlert());
    read(u"The second."_s);
    // First the old alert has to disappear; waiting just for an alert would find the old one and
    // check the wrong text.
    ASSERT_TRUE(waitUntil([] { return !shownAlert(); }));
    ASSERT_TRUE(waitUntil([] { return shownAlert(); }));
    EXPECT_TRUE(shownText().contains(u"The first."_s));
    EXPECT_FALSE(shownText().contains(u"The second."_s));
    EXPECT_EQ(await(pasteboard->text()), u"The first."_s);
    press(u"OK"_s);
    turnEventLoop();
    EXPECT_FALSE(shownAlert());
}

// Two texts for the same place are joined on the clipboard, so that one paste inserts both in
// order. They stay apart if the first one is already pasted, or if the user has gone to another
// field or window in between.
TEST_F(PasteManagerTest, KeepsTextsForOnePlaceTogether)
{
    using Clock = std::chrono::steady_clock;
    // The order counts: a comparison further down treats otherField and everything after it as the
    // cases in which both texts are still waiting separately.
    enum class Between { nothing, ok, paste, otherCopy, otherField, otherWindow };
    using enum Between;
    const struct
    {
        Between between;
        QString ready; ///< after the second text
    } cases[] = {
        {nothing, u"We arrive on Friday. Is the pool open?"_s},
        {ok, u"We arrive on Friday. Is the pool open?"_s},
        {paste, u"Is the pool open?"_s},
        {otherCopy, u"We arrive on Friday. Is the pool open?"_s},
        {otherField, u"Is the pool open?"_s},
        {otherWindow, u"Is the pool open?"_s},
    };
    quint32 window = 7100;
    for (const auto& [between, ready] : cases) {
        SCOPED_TRACE(int(between));
        // This click is older than the first transcript, so it belongs to the place where the text
        // should go and doesn't count as a move away from it.
        keys->lastMoveTime = Clock::now(); // a click where the text should go
        pasteboard->change(Pasteboard::ofText(u"the user's copy"_s));
        // A new window in each round keeps the texts of earlier rounds from being joined with
        // these.
        const Transcript first = Transcript::forTarget(Application{.window = ++window});
        if (between == otherField)
            keys->lastMoveTime = Clock::now();
        const Transcript next =
            Transcript::forTarget(Application{.window = between == otherWindow ? ++window : window});
        // Both transcripts exist by now, so this move is newer than either of them. It's the
        // reason why both calls of pasteResult() return false and leave their text on the
        // clipboard.
        keys->lastMoveTime = Clock::now();

        EXPECT_FALSE(await(TextDelivery::shared().pasteResult(first, u"We arrive on Friday."_s)));
        ASSERT_TRUE(shownAlert());
        if (between == ok) {
            press(u"OK"_s);
            turnEventLoop();
        } else if (between == paste) {
            // Recent typing together with a read of the ready text counts as the user's paste. The
            // clipboard then returns to their own copy, and the second text has nothing left to be
            // joined with.
            keys->lastTypedTime = Clock::now() - 1s;
            Q_EMIT pasteboard->readByActiveWindow(u"We arrive on Friday."_s);
            ASSERT_TRUE(waitUntil([] { return await(pasteboard->text()) == u"the user's copy"_s; }));
            EXPECT_FALSE(shownAlert());
        } else if (between == otherCopy) {
            pasteboard->change(Pasteboard::ofText(u"another copy"_s));
        }
        Transcript question = next;
        question.text = u"is the pool open"_s;
        // The short question is taken for part of a letter because of the text that went to the
        // same window. In another window there's no such text, and the same words don't count as
        // correspondence.
        EXPECT_EQ(isCorrespondence(question), between != otherWindow);
        EXPECT_FALSE(await(TextDelivery::shared().pasteResult(next, u"Is the pool open?"_s)));
        EXPECT_EQ(await(pasteboard->text()), ready);

        // Each of the texts can be pasted, even after the alert was closed. Then the user gets their own copy back.
        press(u"OK"_s);
        keys->lastTypedTime = Clock::now();
        Q_EMIT pasteboard->readByActiveWindow(ready);
        // The texts weren't joined, so after the newer one is pasted, the older one has to come
        // back as an alert and on the clipboard, and a second paste is needed.
        if (between >= otherField) {
            ASSERT_TRUE(waitUntil([] { return shownAlert(); }));
            EXPECT_EQ(await(pasteboard->text()), u"We arrive on Friday."_s);
            Q_EMIT pasteboard->readByActiveWindow(u"We arrive on Friday."_s);
        }
        // The copy that returns is the user's latest one. In the otherCopy round that is "another
        // copy", not the one from the start of the round.
        const QString copy = between == otherCopy ? u"another copy"_s : u"the user's copy"_s;
        EXPECT_TRUE(waitUntil([&] { return await(pasteboard->text()) == copy; }));
        EXPECT_FALSE(shownAlert());
    }
    // Later tests would otherwise see a move and a keystroke that belong to this one.
    keys->lastMoveTime = keys->lastTypedTime = {};
}

TEST_F(PasteManagerTest, KeepsALetterInOrder)
{
    const Application writer{.bundleIdentifier = u"libreoffice-writer"_s, .window = 7200};
    pasteboard->pasted.clear();
    // The first transcript is older than the move below and the next one is newer. On its own, the
    // next text could be pasted at once, but then the second sentence of the letter would be in
    // the window before the first one.
    const Transcript first = Transcript::forTarget(writer);
    keys->lastMoveTime = std::chrono::steady_clock::now();
    EXPECT_FALSE(await(TextDelivery::shared().pasteResult(first, u"We arrive on Friday."_s)));
    const Transcript next = Transcript::forTarget(writer);
    EXPECT_FALSE(await(TextDelivery::shared().pasteResult(next, u"Is the pool open?"_s)));
    EXPECT_EQ(await(pasteboard->text()), u"We arrive on Friday. Is the pool open?"_s);

    press(u"OK"_s);
    turnEventLoop();
    // The same transcript can be pasted after "OK": once the first sentence is dismissed, nothing
    // has to go before it.
    EXPECT_TRUE(await(TextDelivery::shared().pasteResult(next, u"See you soon."_s)));
    EXPECT_EQ(pasteboard->pasted.size(), 1) << "the user no longer wants the text";
    keys->lastMoveTime = {};
}

TEST_F(PasteManagerTest, KeepsTextsForOtherDocumentsApart)
{
    // The asterisk just marks unsaved changes, so "*Untitled 1" is the same document. A different
    // name is taken for another one, even though it could be the same document after saving. A
    // first text that should replace "Thursday" isn't joined with a later one either, because that
    // one has no such selection.
    const struct
    {
        QString selected; ///< what the first text should replace
        QString title;    ///< when the user says the second one
        bool isForSameText;
    } cases[] = {
        {{}, u"*Untitled 1 - gedit"_s, true},
        {{}, u"Untitled 2 - gedit"_s, false},
        {{}, u"letter.txt - gedit"_s, false},
        {u"Thursday"_s, u"Untitled 1 - gedit"_s, false},
    };
    Application editor{.bundleIdentifier = u"org.gnome.gedit"_s, .window = 7400};
    for (const auto& [selected, title, isForSameText] : cases) {
        SCOPED_TRACE(selected.toStdString() + title.toStdString());
        // A new window number in each round, so that the title is compared with the one from this
        // round.
        ++editor.window;
        pasteboard->change(Pasteboard::ofText(u"the user's copy"_s)); // ends the wait for earlier texts
        workspace->title = u"Untitled 1 - gedit"_s;
        const Transcript first = Transcript::forTarget(editor, selected);
        // Newer than the first transcript but older than the next one, so the first text has to
        // wait and the second one could be pasted.
        keys->lastMoveTime = std::chrono::steady_clock::now();
        EXPECT_FALSE(await(TextDelivery::shared().pasteResult(first, u"We arrive on Friday."_s)));
        workspace->title = title;
        const Transcript next = Transcript::forTarget(editor);
        // Hence the negation: a text for the same document joins the waiting one and returns
        // false, while a text for another document is pasted and returns true.
        EXPECT_NE(await(TextDelivery::shared().pasteResult(next, u"Buy some milk."_s)), isForSameText);
        EXPECT_EQ(shownText().contains(u"We arrive on Friday. Buy some milk."_s), isForSameText);
        press(u"OK"_s);
        turnEventLoop();
    }
    workspace->title.clear();
    keys->lastMoveTime = {};
}

// An answer exists nowhere else, so it's reported through setAside when its alert is closed. The
// text about the pool is what the user dictated, apart from the capital letter and the question
// mark, and isn't reported.
TEST_F(PasteManagerTest, SavesAnswersWhenTheirAlertIsClosed)
{
    QStringList saved;
    QObject owner;
    QObject::connect(&TextDelivery::shared(), &TextDelivery::setAside, &owner,
                     [&saved](const QString& text) { saved << text; });
    quint32 window = 7300;
    // Each text gets a window of its own, so none are joined, and a move after its transcript was
    // made, so that it waits in the alert.
    const auto keepReady = [&](const QString& words, const QString& text) {
        Transcript transcript = Transcript::forTarget(Application{.window = ++window});
        transcript.text = words;
        keys->lastMoveTime = std::chrono::steady_clock::now();
        EXPECT_FALSE(await(TextDelivery::shared().pasteResult(transcript, text)));
    };
    keepReady(u"write anna that i'm late"_s, u"Hi Anna,\n\nI'm late."_s);
    keepReady(u"is the pool open"_s, u"Is the pool open?"_s);
    keepReady(u"12 * 17"_s, u"204"_s);
    // The answers are still visible in the alert, so nothing may be reported before it's closed.
    EXPECT_EQ(saved, QStringList());
    press(u"OK"_s);
    turnEventLoop();
    const QStringList answers{u"Hi Anna,\n\nI'm late."_s, u"204"_s};
    EXPECT_EQ(saved, answers) << "dictated words are already in the history";

    // The alert lists them again after the user has pasted the newest one.
    keys->lastTypedTime = std::chrono::steady_clock::now();
    Q_EMIT pasteboard->readByActiveWindow(u"204"_s);
    ASSERT_TRUE(waitUntil([] { return shownAlert(); }));
    press(u"OK"_s);
    turnEventLoop();
    // The letter was listed in both alerts but is reported once; otherwise closing the second one
    // would save a duplicate.
    EXPECT_EQ(saved, answers);
    keys->lastMoveTime = keys->lastTypedTime = {};
}

// While the screen is locked, the text is finished and copied, but nobody may read it on the
// screen: the overlay hides the spoken words, no alert opens and no window is activated. The alert
// follows after unlocking.
TEST_F(PasteManagerTest, DoesNotPasteOrShowTextWhileLocked)
{
    model.answer("/api/generate", reply("Finished."));
    workspace->activatedWindows.clear();
    RecordingOverlayController& overlay = RecordingOverlayController::shared();
    // The words are put on the overlay before the lock, so the check below shows that they
    // disappear from it.
    overlay.showUnfinished(u"spoken"_s);
    lock->isScreenLocked = true;
    overlay.showOutcome(RecordingOverlayController::Stage::complete, u"Check the date."_s);
    // The raw string includes the quotation marks, because the overlay would show the spoken words
    // in them.
    EXPECT_FALSE(overlayShows(uR"("spoken")"_s));
    await(PasteManager::shared().processAndPasteText({.text = u"spoken"_s, .target = Application()}, {}));
    EXPECT_EQ(await(pasteboard->text()), u"Finished."_s);
    EXPECT_TRUE(staysSo([] { return !shownAlert(); }, 600ms));
    EXPECT_EQ(pasteboard->pasted, QStringList());
    EXPECT_TRUE(workspace->activatedWindows.isEmpty());

    lock->isScreenLocked = false;
    ASSERT_TRUE(waitUntil([] { return shownAlert() != nullptr; }));
    EXPECT_TRUE(shownText().contains(u"Your Text Is Ready"_s));
    EXPECT_TRUE(shownText().contains(u"Finished."_s));
    // The user may have begun to type after unlocking, so the alert must not take the keyboard.
    EXPECT_TRUE(shownAlert()->testAttribute(Qt::WA_ShowWithoutActivating));
    press(u"OK"_s);
    turnEventLoop();
}

TEST_F(PasteManagerTest, NeverReplacesANewSelection)
{
    // A selection may be replaced if it's the one from the transcript, or if there was no input
    // that could have changed it. If the selection has become another one, or none, after new
    // input, the text stays on the clipboard. If nothing was selected then or now, input does no
    // harm and the text is pasted.
    const struct
    {
        QString before; ///< what was selected
        QString now;
        bool hasNewInput;
        bool isPasted;
        QString left; ///< what is selected afterward
        bool isAlwaysTouched = false;
    } cases[] = {
        {{}, u"all the letter"_s, false, true, u"new"_s}, // the program was too busy to say what's selected
        {{}, u"all the letter"_s, true, false, u"all the letter"_s},
        {{}, {}, true, true, {}},
        {u"a line"_s, u"a line"_s, true, true, u"new"_s},
        {u"a line"_s, u"all the letter"_s, true, false, u"all the letter"_s},
        {u"a line"_s, {}, true, false, {}},
        {u"a line"_s, u"a line"_s, true, false, u"a line"_s, true},
    };
    for (const auto& [before, now, hasNewInput, isPasted, left, isAlwaysTouched] : cases) {
        pasteboard->pasted.clear();
        pasteboard->selected = now.isEmpty() ? Pasteboard::Contents() : ScriptedPasteboard::ofText(now);
        const Transcript transcript{.target = Application(), .selection = before};
        pasteboard->lastTouchedTime =
            hasNewInput ? std::chrono::steady_clock::now() : std::chrono::steady_clock::time_point();
        // An hour ahead, so the selection looks touched later than anything the test does. Even
        // the same words can then be another selection, for example a second "a line", and aren't
        // replaced.
        if (isAlwaysTouched)
            pasteboard->lastTouchedTime += 1h;
        if (before != now && hasNewInput)
            keys->lastMoveTime = pasteboard->lastTouchedTime;
        EXPECT_EQ(await(TextDelivery::shared().pasteResult(transcript, u"new"_s)), isPasted);
        EXPECT_EQ(pasteboard->pasted, isPasted ? QStringList{u"new"_s} : QStringList()) << now.toStdString();
        // The scripted pasteboard selects what was pasted, so "new" here means that the selection
        // was replaced, and the old words that it was left alone.
        EXPECT_EQ(QString::fromUtf8(pasteboard->selected.value(u"text/plain"_s)), left);
        EXPECT_EQ(shownAlert() != nullptr, !isPasted);
        if (shownAlert()) {
            EXPECT_EQ(await(pasteboard->text()), u"new"_s);
            press(u"OK"_s);
            turnEventLoop();
        }
    }

    keys->lastMoveTime = {};

    // The user selects everything while the text is on its way, or while it waits until they have stopped typing
    // elsewhere.
    pasteboard->pasted.clear();
    // The selection changes together with its time. Both loop rounds call this after the
    // transcript was made, but at different points of the delivery.
    const auto selectAll = [] {
        pasteboard->selected = ScriptedPasteboard::ofText(u"all the letter"_s);
        pasteboard->lastTouchedTime = std::chrono::steady_clock::now();
    };
    for (const bool isTyping : {false, true}) {
        pasteboard->selected = ScriptedPasteboard::ofText(u"a line"_s);
        pasteboard->lastTouchedTime = {};
        const Transcript transcript{.target = Application(), .selection = u"a line"_s};
        // Recent typing makes the delivery wait, which leaves time to change the selection. In the
        // other round the change happens while the target window is being activated, after that
        // wait.
        if (isTyping)
            keys->lastTypedTime = std::chrono::steady_clock::now();
        else
            workspace->whileActivating = selectAll;
        // The task runs up to its first wait within this call, so selectAll() below changes the
        // selection in the middle of the delivery.
        Task<bool> pasted = TextDelivery::shared().pasteResult(transcript, u"new"_s);
        if (isTyping)
            selectAll();
        EXPECT_FALSE(await(std::move(pasted)));
        EXPECT_EQ(pasteboard->pasted, QStringList());
        press(u"OK"_s);
        turnEventLoop();
        workspace->whileActivating = {};
    }
    keys->lastTypedTime = {};
    pasteboard->selected.clear();
    pasteboard->lastTouchedTime = {};
}

// Two cells can hold the same text, so "open" in B2 and "open" in B3 differ just by their range.
// The same goes for two empty cells, where there's no text to compare at all.
TEST_F(PasteManagerTest, NeverPastesIntoAnotherCell)
{
    const struct
    {
        QString text; ///< of both cells
        QByteArray now;
        bool isPasted;
    } cases[] = {
        {u"open"_s, "List.B2:B2", true},
        {u"open"_s, "List.B3:B3", false},
        {{}, "List.B2:B2", true},
        {{}, "List.B3:B3", false},
        {{}, {}, false}, // the user is typing in another cell
    };
    for (const auto& [text, now, isPasted] : cases) {
        pasteboard->pasted.clear();
        pasteboard->selected = Pasteboard::ofText(text);
        pasteboard->range = "List.B2:B2";
        // The range is read together with the text, so B2 has to be set before this line and the
        // new range after it.
        const Transcript transcript{.target = Application(), .selection = await(captureSelectedText({}))};
        pasteboard->range = now;
        // Makes the selection look touched since then; otherwise an unchanged range might not need
        // to be checked.
        pasteboard->lastTouchedTime = std::chrono::steady_clock::now();
        EXPECT_EQ(await(TextDelivery::shared().pasteResult(transcript, u"new"_s)), isPasted);
        // The Boolean is compared as 1 or 0, so this also rules out a second paste.
        EXPECT_EQ(pasteboard->pasted.size(), isPasted) << qPrintable(text) << now.toStdString();
        if (shownAlert()) {
            press(u"OK"_s);
            turnEventLoop();
        }
    }
    pasteboard->selected.clear();
    pasteboard->range.clear();
    pasteboard->lastTouchedTime = {};
}

// The user began the second text while "Hi Anna" was still selected, and the first one has
// replaced it since. The second text must then continue behind "Hello." instead of being treated
// as a request about words that are gone.
TEST_F(PasteManagerTest, FollowsATextThatHasReplacedTheSelection)
{
    const Application target{.window = 7200};
    const Transcript next{.text = u"see you on friday"_s, .target = target, .selection = u"Hi Anna"_s};
    EXPECT_TRUE(await(TextDelivery::shared().pasteResult({.target = target, .selection = u"Hi Anna"_s}, u"Hello."_s)));
    model.answer("/api/generate", reply("See you on Friday."));
    await(PasteManager::shared().processAndPasteText(next, {}));
    EXPECT_FALSE(model.requests().back().body.contains("Hi Anna"));
    // The space in front shows that the text was joined to "Hello.", not pasted over a selection.
    EXPECT_EQ(pasteboard->pasted.back(), u" See you on Friday."_s);
}

TEST_F(PasteManagerTest, ReportsTextBeforeReplacingIt)
{
    const QObject scope;
    QStringList replaced;
    QObject::connect(&TextDelivery::shared(), &TextDelivery::replacing, &scope, [&](const Transcript& transcript) {
        // This runs while the signal is emitted. The list is still empty, so listeners hear of the
        // old text before it's overwritten. It's cleared after each round to keep that true for
        // the second one.
        EXPECT_TRUE(pasteboard->pasted.isEmpty());
        replaced << transcript.selection.text;
    });
    for (const auto kind : {ApplicationKind::other, ApplicationKind::terminal}) { // a terminal keeps what's selected
        await(
            TextDelivery::shared().pasteResult({.target = Application{.kind = kind}, .selection = u"old"_s}, u"new"_s));
        pasteboard->pasted.clear();
    }
    // Two pastes but one report, since nothing is replaced in the terminal.
    EXPECT_EQ(replaced, QStringList{u"old"_s});
}

// Something is selected, but its text can't be read. Dictated words are pasted as usual, while
// anything that looks like a request to change the selection needs the user's consent, because the
// model couldn't see what it would replace.
TEST_F(PasteManagerTest, AsksBeforeARequestReplacesWhatItCannotRead)
{
    using enum Transcript::Source;
    pasteboard->hidesSelection = true;
    Transcript transcript{.target = Application()};
    // Captured once while the selection is hidden, and then used for all the cases with another
    // source and text.
    transcript.selection = await(captureSelectedText({}));
    // A request shows in different ways: the model may answer with the marker word, repeat the
    // words, or ask for the text that it should shorten. Each of these leads to a question;
    // "please send me the invoice" is just a sentence for somebody else.
    const struct
    {
        Transcript::Source source;
        QString text;
        const char* reply;
        bool isAsked;
    } cases[] = {
        {spoken, u"please send me the invoice"_s, "Please send me the invoice.", false},
        {spoken, u"mach das höflicher"_s, "QUORIN_CHANGE", true},
        {spoken, u"make this more polite"_s, "Could you please make this more polite?", true},
        {spoken, u"kannst du das kürzen"_s, "Natürlich! Bitte gib mir den Text, den ich kürzen soll.", true},
        {typed, u"make it more polite"_s, "Make it more polite.", true},
    };
    for (const auto& [source, text, answer, isAsked] : cases) {
        SCOPED_TRACE(text.toStdString() + ": " + answer);
        model.answer("/api/generate", reply(answer));
        pasteboard->pasted.clear();
        transcript.source = source;
        transcript.text = text;
        process(transcript, isAsked ? QStringList{u"Cancel"_s} : QStringList());
        EXPECT_EQ(pasteboard->pasted.isEmpty(), isAsked);
    }
    // Repeats the last case, with its text and reply, but accepts the result. The paste may follow
    // after the task has ended, hence the wait.
    process(transcript, {u"Use It"_s});
    EXPECT_TRUE(waitUntil([&] { return !pasteboard->pasted.isEmpty(); }));

    // Before a model has worked, spoken words are normally pasted as they are. That must not
    // happen here, where they would overwrite the hidden selection.
    rememberThatAModelWorked(false);
    model.answer("/api/generate", R"({"error": "model not found"})", 404);
    pasteboard->pasted.clear();
    transcript.source = spoken;
    process(transcript);
    ASSERT_TRUE(waitUntil(shownAlert)) << "this request needs a model";
    press(u"OK"_s);
    EXPECT_EQ(pasteboard->pasted, QStringList());
    pasteboard->hidesSelection = false;
}

TEST_F(PasteManagerTest, FormatsTablesExceptInCode)
{
    // A sentence precedes the table, so the formatting has to find a table within a text and not
    // just a text that is one.
    const QString table = u"Our costs:\n\n| Item | Cost |\n|---|---|\n| Food | 9 |"_s;
    // An empty or single cell gets the table as HTML too. The tab in "Rent\t9" means that two
    // cells are selected, and then no HTML table may be offered.
    for (const QString& text : {u""_s, u"Rent"_s, u"Rent\t9"_s}) {
        const Selection cells = selectionOf(Selection::Kind::cells, text);
        EXPECT_TRUE(await(TextDelivery::shared().pasteResult({.selection = cells}, table)));
        EXPECT_EQ(pasteboard->clipboard.value(u"text/html"_s).contains("<td"), !text.contains(u'\t'));
    }

    // The editor gets the Markdown as it is, and a single line with a pipe isn't a table.
    const std::tuple<QString, ApplicationKind, bool> cases[] = {
        {table, ApplicationKind::mail, true},
        {table, ApplicationKind::editor, false},
        {u"- Food | 9"_s, ApplicationKind::mail, false},
    };
    for (const auto& [text, kind, isFormatted] : cases) {
        EXPECT_TRUE(await(TextDelivery::shared().pasteResult({.target = Application{.kind = kind}}, text)));
        // The plain text is the same in all cases; HTML is just a second format on the clipboard,
        // from which the receiving program can choose.
        EXPECT_EQ(pasteboard->pasted.back(), text);
        EXPECT_EQ(pasteboard->clipboard.value(u"text/html"_s).contains("<td"), isFormatted) << text.toStdString();
    }
    EXPECT_TRUE(await(TextDelivery::shared().pasteResult({}, table, TextDelivery::Way::clipboard)));
    EXPECT_TRUE(pasteboard->clipboard.value(u"text/html"_s).contains("<td")) << "the user pastes it";
    // Empties the clipboard, so that its HTML can't be found by a later test.
    pasteboard->change({});
}

TEST_F(PasteManagerTest, KeepsListsInFirefox)
{
    Selection items(u"Bread\nEggs"_s);
    items.isList = true;
    // Each line becomes an item, and a leading "- " is dropped, since the list brings its own
    // bullets. "&" has to be escaped in HTML. A letter isn't a list, even where one was selected,
    // and gets no HTML.
    const std::pair<QString, QByteArray> cases[] = {
        {u"Rye bread\nTen eggs"_s, "<ul><li>Rye bread</li><li>Ten eggs</li></ul>"},
        {u"- Bread & butter\n- Eggs"_s, "<ul><li>Bread &amp; butter</li><li>Eggs</li></ul>"},
        {u"Hi Tom,\n\nPlease buy bread and eggs."_s, ""},
    };
    for (const auto& [text, list] : cases) {
        EXPECT_TRUE(await(TextDelivery::shared().pasteResult({.selection = items}, text)));
        EXPECT_EQ(pasteboard->pasted.back(), text);
        // value() returns a copy, so removing the character set from it for the comparison doesn't
        // change the clipboard.
        EXPECT_EQ(pasteboard->clipboard.value(u"text/html"_s).replace("<meta charset=\"utf-8\">", ""), list);
    }
    pasteboard->change({});
}

// Depending on the selection, a text is pasted silently, pasted with a hint on how to undo it, or
// not pasted. A hint appears in the overlay; a text that wasn't pasted is explained in an alert.
TEST_F(PasteManagerTest, ProtectsFormulasAndReportsLostFormatting)
{
    using enum Selection::Kind;
    // Formatted text and cells can be replaced, but lose something, so the hint names Ctrl + Z.
    // Cells that can't be written get their own explanation, and cells of a table in a document
    // aren't replaced even if they are writable.
    const struct
    {
        Selection::Kind kind;
        bool isWritable;
        bool isPasted;
        QString told;
    } cases[] = {
        {text, true, true, {}},
        {text, false, false, u"wasn't replaced"_s},
        {formatted, true, true, u"Ctrl + Z"_s},
        {formatted, false, false, u"wasn't replaced"_s},
        {cells, true, true, u"Ctrl + Z"_s},
        {cells, false, false, u"numbers or formulas"_s},
        {tableCells, true, false, u"wasn't replaced"_s},
    };
    workspace->frontmost = Application{.window = 1};
    for (const auto& [kind, isWritable, isPasted, told] : cases) {
        // An application that ignores pastes goes together with a selection that can't be written.
        pasteboard->insertsPastes = isWritable;
        pasteboard->selected = ScriptedPasteboard::ofText(u"old"_s);
        const Transcript transcript{.target = workspace->frontmost,
                                    .selection = selectionOf(kind, u"old"_s, isWritable)};
        EXPECT_EQ(await(TextDelivery::shared().pasteResult(transcript, u"new"_s)), isPasted);
        // The new text is left on the clipboard in all cases, including those where it was pasted.
        EXPECT_EQ(await(pasteboard->text()), u"new"_s);
        // The overlay isn't an alert, so shownText() doesn't cover it and the visible labels are
        // searched. Every string contains the empty one, so an empty expectation has to be
        // excluded here.
        const auto isTold = [&told](const QWidget* widget) {
            const auto* const label = qobject_cast<const QLabel*>(widget);
            return label && label->isVisible() && !told.isEmpty() && label->text().contains(told);
        };
        ASSERT_EQ(shownAlert() != nullptr, !isPasted);
        if (shownAlert()) {
            EXPECT_TRUE(shownText().contains(told)) << shownText().toStdString();
            press(u"OK"_s);
        } else {
            EXPECT_EQ(std::ranges::any_of(QApplication::allWidgets(), isTold), !told.isEmpty());
        }
        turnEventLoop();
        // The hint would otherwise still be visible in the next round and be found there.
        RecordingOverlayController::shared().hideOverlay();
    }
    pasteboard->insertsPastes = true;
    pasteboard->selected.clear();
    workspace->frontmost.reset();
}

// The user has gone from window 1 to window 2 before the answer arrives. It's pasted into the
// first one if that still exists and accepts it, and is otherwise shown and copied.
TEST_F(PasteManagerTest, ShowsAnswersThatCannotBePasted)
{
    const struct
    {
        bool isWritable;
        bool isWindowClosed; ///< the window with the text
        bool isPasted;
    } cases[] = {{true, false, true}, {false, false, false}, {true, true, false}};
    for (const auto& [isWritable, isWindowClosed, isPasted] : cases) {
        workspace->frontmost = Application{.window = 1};
        pasteboard->insertsPastes = isWritable;
        pasteboard->selected = ScriptedPasteboard::ofText(u"old"_s);
        const Transcript transcript{.target = workspace->frontmost, .selection = u"old"_s};
        workspace->frontmost = Application{.window = 2};
        workspace->activatedWindows.clear();
        workspace->isTargetClosed = isWindowClosed;
        EXPECT_EQ(await(TextDelivery::shared().pasteResult(transcript, u"new"_s)), isPasted);
        // With a closed window there may have been nothing to activate, and back() needs a list
        // that isn't empty. Otherwise window 2 has to be in front again at the end, even if the
        // paste failed.
        if (!isWindowClosed)
            EXPECT_EQ(workspace->activatedWindows.back(), 2) << "the user is working there";
        ASSERT_EQ(shownAlert() != nullptr, !isPasted);
        if (shownAlert()) {
            EXPECT_EQ(await(pasteboard->text()), u"new"_s);
            press(u"OK"_s);
            turnEventLoop();
        }
    }
    pasteboard->insertsPastes = true;
    pasteboard->selected.clear();
    workspace->isTargetClosed = false;
    workspace->frontmost.reset();
}

// Typing leaves the caret where the text should go, but a click or a change of conversation may
// not. What counts depends on the application: a letter may get a new title, while in a chat or
// browser a new title can mean another person.
TEST_F(PasteManagerTest, PastesOnlyWhereTheUserHasOnlyTyped)
{
    using enum ApplicationKind;
    enum class Since { typed, moved, movedElsewhere };
    using enum Since;
    const Application letter;
    const Application chat{.kind = message};
    const Application browser{.nativeIdentifier = u"firefox"_s};
    const struct
    {
        Application target;
        Since since;
        bool isPasted;
        QString title = u"Mail"_s; ///< when the text is ready to paste
        // Begins as a copy of title, which works because title is declared, and therefore
        // initialized, before it. A case sets it just to let the title change once more while the
        // text waits.
        QString soon = title;
        QString selection = {};
    } cases[] = {
        {letter, typed, true},
        {letter, moved, false},
        {letter, movedElsewhere, true},
        {letter, typed, true, u"letter2.txt"_s},                 // saved under another name
        {letter, moved, true, u"Mail"_s, u"Mail"_s, u"old"_s},   // which is still selected
        {{.kind = terminal}, moved, true, u"make – Terminal"_s}, // pasting a command doesn't run it
        {chat, typed, true, u"(1) Mail (typing …)"_s},
        {chat, movedElsewhere, false},   // a notification may have opened another conversation
        {chat, typed, false, u"Carl"_s}, // he's new, and the app has opened his conversation
        {browser, typed, false, u"Mum – Chat"_s},
        {browser, typed, true, u"Mum writes to you!"_s, u"Mail"_s},
    };
    for (const auto& [target, since, isPasted, title, soon, selection] : cases) {
        SCOPED_TRACE(title.toStdString() + ' ' + std::to_string(int(since)));
        pasteboard->pasted.clear();
        pasteboard->selected = selection.isEmpty() ? Pasteboard::Contents() : ScriptedPasteboard::ofText(selection);
        workspace->title = u"Mail"_s;
        // Older than the transcript, so this click doesn't count as a move since then.
        keys->lastMoveTime = std::chrono::steady_clock::now(); // a click where the text should go
        const Transcript transcript = Transcript::forTarget(target, selection);
        workspace->title = title;
        // One time for the selection and for the input, whichever of the three is set below.
        const auto now = pasteboard->lastTouchedTime = std::chrono::steady_clock::now();
        (since == moved            ? keys->lastMoveTime
         : since == movedElsewhere ? keys->lastMoveElsewhereTime
                                   : keys->lastInputTime) = now;
        // The task looks at the first title and then has to wait. One turn of the event loop lets
        // it get there, before the title changes again.
        Task<bool> pasted = TextDelivery::shared().pasteResult(transcript, u"See you soon."_s);
        turnEventLoop();
        workspace->title = soon;
        EXPECT_EQ(await(std::move(pasted)), isPasted);
        EXPECT_EQ(pasteboard->pasted.size(), isPasted);
        ASSERT_EQ(shownAlert() != nullptr, !isPasted);
        if (!isPasted) {
            EXPECT_TRUE(shownAlert()->testAttribute(Qt::WA_ShowWithoutActivating));
            EXPECT_EQ(await(pasteboard->text()), u"See you soon."_s);
            press(u"OK"_s);
            turnEventLoop();
        }
        // All three are reset, since the branch that set one of them differs from case to case.
        keys->lastMoveTime = keys->lastMoveElsewhereTime = keys->lastInputTime = {};
    }
    pasteboard->selected.clear();
    pasteboard->lastTouchedTime = {};
    workspace->title.clear();
}

// A window number can be used again after its window is closed. Here number 1 stays the same and
// the process changes from 1 to 2, so the text must not go there.
TEST_F(PasteManagerTest, DoesNotPasteIntoANewWindowWithAnOldID)
{
    workspace->frontmost = Application{.processId = 1, .window = 1};
    // Made without an argument, so the target is taken from the frontmost window that was set just
    // before.
    const Transcript transcript = Transcript::forTarget();
    workspace->frontmost->processId = 2;
    EXPECT_FALSE(await(TextDelivery::shared().pasteResult(transcript, u"Dear Anna"_s)));
    EXPECT_TRUE(pasteboard->pasted.isEmpty());
    workspace->frontmost.reset();
    press(u"OK"_s);
    turnEventLoop();
}

TEST_F(PasteManagerTest, DoesNotPasteIfAnotherConversationOpensAtTheLastMoment)
{
    // The other conversation opens while the window is being activated. A check before that step
    // would miss it, so there has to be one between the activation and the paste.
    workspace->whileActivating = [] { keys->lastMoveElsewhereTime = std::chrono::steady_clock::now(); };
    workspace->frontmost = Application{.kind = ApplicationKind::message, .window = 1};
    const Transcript transcript = Transcript::forTarget();
    // The user is in another window, and therefore the target has to be activated, which is what
    // triggers the change above.
    workspace->frontmost = Application{.window = 2};
    EXPECT_FALSE(await(TextDelivery::shared().pasteResult(transcript, u"Dear Anna"_s)));
    EXPECT_TRUE(pasteboard->pasted.isEmpty());
    EXPECT_EQ(workspace->activatedWindows.back(), 2) << "the user is working there";
    workspace->frontmost.reset();
    press(u"OK"_s);
    turnEventLoop();
    // Both would affect every later paste of the suite.
    workspace->whileActivating = {};
    keys->lastMoveElsewhereTime = {};
}

TEST_F(PasteManagerTest, DoesNotInterruptABusyUser)
{
    const Application terminal{.kind = ApplicationKind::terminal, .window = 100};
    workspace->frontmost = terminal;
    const Transcript transcript{.target = terminal};
    // The user counts as waiting while the target is in front and no longer after the change to
    // window 2. The same transcript gives both answers, so the state is looked up at the time of
    // the call.
    EXPECT_TRUE(transcript.attention.isUserWaiting());
    workspace->frontmost = Application{.window = 2};
    workspace->activatedWindows.clear();
    EXPECT_FALSE(transcript.attention.isUserWaiting());
    // The last keystroke is just now, so the paste has to wait until the user pauses. This is why
    // the list is still empty right after the call.
    keys->lastTypedTime = std::chrono::steady_clock::now();

    Task<bool> pasted = TextDelivery::shared().pasteResult(transcript, u"make"_s);
    EXPECT_EQ(pasteboard->pasted, QStringList()) << "the user is typing";
    EXPECT_TRUE(await(std::move(pasted)));
    EXPECT_EQ(pasteboard->pasted, QStringList{u"make"_s});
    // The terminal comes to the front for the paste, and then window 2 returns, so that the user
    // can go on typing.
    EXPECT_EQ(workspace->activatedWindows, (QList<quint32>{100, 2}));

    // They begin to dictate just when a text arrives, and should see their own window while they speak.
    const auto holdKeys = [](bool isHeld) {
        pasteboard->areKeysHeld = isHeld;
        Q_EMIT keys->changed({.hold = isHeld});
    };
    workspace->whileActivating = [&] { holdKeys(true); };
    pasted = TextDelivery::shared().pasteResult(transcript, u"make test"_s);
    // The second attempt has activated the terminal and given it up again, because the keys went
    // down in between. The text isn't pasted yet.
    ASSERT_TRUE(waitUntil([] { return workspace->activatedWindows == QList<quint32>{100, 2, 100, 2}; }));
    // The clipboard has to be given back as well while the keys are held, since a dictation needs
    // it to read the selection.
    EXPECT_TRUE(waitUntil([] { return !pasteboard->isBorrowed(); })) << "the dictation reads what's selected";
    workspace->whileActivating = {};
    // Once the keys are released, the interrupted paste goes on by itself and the task finishes.
    holdKeys(false);
    EXPECT_TRUE(await(std::move(pasted)));
    EXPECT_EQ(pasteboard->pasted.size(), 2);

    workspace->frontmost.reset();
    workspace->currentDesktop = 1; // an empty one
    EXPECT_TRUE(await(TextDelivery::shared().pasteResult(transcript, u"make"_s)));
    // The paste may switch desktops to reach the terminal, but has to end on the empty one where
    // the user was. exchange() reads the value and resets it for later tests.
    EXPECT_EQ(std::exchange(workspace->currentDesktop, {}), 1);
}

// Reading a selection borrows the clipboard for a copy. Whether that works, fails or happens twice
// at a time, the user's own copy has to be there afterward.
TEST_F(PasteManagerTest, PreservesTheClipboardWhenReadingSelections)
{
    pasteboard->change(ScriptedPasteboard::ofText(u"kept"_s));
    pasteboard->selected = ScriptedPasteboard::ofText(u"selected"_s);
    // The copy never arrives, so the selection is empty, and the clipboard still has to be given
    // back.
    pasteboard->isCopySourceBusy = true;
    EXPECT_EQ(await(captureSelectedText({})).text, QString());
    EXPECT_EQ(await(pasteboard->text()), u"kept"_s);

    pasteboard->isCopySourceBusy = false;
    // The second capture begins before the first one is done. It must not take "selected" for the
    // user's copy and restore that, so "kept" is checked after both.
    Task<Selection> first = captureSelectedText({});
    EXPECT_EQ(await(captureSelectedText({})).text, u"selected"_s);
    EXPECT_EQ(await(std::move(first)).text, u"selected"_s);
    EXPECT_EQ(await(pasteboard->text()), u"kept"_s);
    EXPECT_EQ(await(captureSelectedText({.kind = ApplicationKind::passwords})).text, QString());

    // Some password fields copy what they show.
    for (const QString& masked : {u"●●●●●●"_s, u"******"_s}) {
        pasteboard->selected = ScriptedPasteboard::ofText(masked);
        const Selection password = await(captureSelectedText({}));
        // Marked as unread, so that it differs from having nothing selected: there's something
        // here that a paste would overwrite.
        EXPECT_TRUE(password.isEmpty() && password.isUnread);
    }
    pasteboard->selected.clear();
}

// The callback tells the caller that a panel may take the focus. While the user still holds the
// keys, the application hasn't been asked to copy yet, and a panel would take the copy away from
// it.
TEST_F(PasteManagerTest, KeepsTheApplicationActiveUntilItIsAskedToCopy)
{
    pasteboard->selected = ScriptedPasteboard::ofText(u"selected"_s);
    pasteboard->areKeysHeld = true;
    bool mayOpenPanel = false;
    Task<Selection> selection = captureSelectedText({}, [&] { mayOpenPanel = true; });
    // Has to hold for 300 ms, not just at the first look.
    EXPECT_TRUE(staysSo([&] { return !mayOpenPanel; }, 300ms));
    pasteboard->areKeysHeld = false;
    EXPECT_EQ(await(std::move(selection)).text, u"selected"_s);
    pasteboard->selected.clear();
}

TEST_F(PasteManagerTest, WaitsUntilABusyApplicationResponds)
{
    pasteboard->change(ScriptedPasteboard::ofText(u"kept"_s));
    pasteboard->selected = ScriptedPasteboard::ofText(u"selected"_s);
    pasteboard->isApplicationBusy = true;
    // The stop token ends the wait for a program that doesn't answer; the selection is then
    // returned without text.
    std::stop_source spoken;
    Task<Selection> selection = captureSelectedText({}, {}, spoken.get_token());
    spoken.request_stop();
    EXPECT_EQ(await(std::move(selection)).text, QString());

    // Unlike the capture, the paste isn't given up. It stays open until the program responds and
    // then takes place once.
    Task<bool> pasted = TextDelivery::shared().pasteWithKeys(u"dictated"_s, {});
    EXPECT_EQ(pasteboard->pasted, QStringList());
    pasteboard->isApplicationBusy = false;
    EXPECT_TRUE(await(std::move(pasted)));
    EXPECT_EQ(pasteboard->pasted, QStringList{u"dictated"_s});
    pasteboard->selected.clear();
}

// The program was too busy to report its selection, so nobody knows whether something is selected.
// The text is kept ready instead of being pasted, or it could replace words that the user never
// mentioned.
TEST_F(PasteManagerTest, KeepsATextReadyIfASelectionWasReportedTooLate)
{
    // The stop comes either before the capture begins or while it waits for the program. Both have
    // to lead to the same result.
    for (const bool isAsked : {true, false}) {
        pasteboard->selected = ScriptedPasteboard::ofText(u"selected"_s);
        pasteboard->isApplicationBusy = true;
        Transcript transcript = Transcript::forTarget(Application{.window = 7100});
        std::stop_source spoken;
        if (!isAsked) // the clipboard's owner was slow
            spoken.request_stop();
        Task<Selection> selection = captureSelectedText(*transcript.target, {}, spoken.get_token());
        // In the round where the stop was already requested, this second call has no effect.
        spoken.request_stop();
        transcript.selection = await(std::move(selection));
        EXPECT_EQ(transcript.selection.text, QString());
        // The program answers again before the text is delivered, so its being busy isn't the
        // reason why the text isn't pasted.
        pasteboard->isApplicationBusy = false;
        EXPECT_FALSE(await(TextDelivery::shared().pasteResult(transcript, u"Which text?"_s)));
        EXPECT_EQ(pasteboard->selected, ScriptedPasteboard::ofText(u"selected"_s));
        press(u"OK"_s);
        turnEventLoop();
    }
    pasteboard->pasted.clear();
}

// The cancellation comes when the text is already on its way to the window. Whether the program
// still takes it or not, no alert may follow, and the user's copy has to return to the clipboard.
TEST_F(PasteManagerTest, CancelsQuietlyDuringAPaste)
{
    model.answer("/api/generate", reply("Finished."));
    for (const bool takesPastes : {true, false}) {
        pasteboard->change(ScriptedPasteboard::ofText(u"an address"_s));
        pasteboard->pasted.clear();
        // Cleared in each round, so that the wait below can't be satisfied by the paste of the
        // round before.
        pasteboard->lastPastedInto = {};
        pasteboard->acceptsPastes = takesPastes;
        // Holds the paste between its start and its end, which is the moment to cancel.
        pasteboard->isApplicationBusy = true;
        std::stop_source cancel;
        const Transcript spoken{.text = u"spoken"_s, .target = Application{.window = 7000}};
        Task<> task = PasteManager::shared().processAndPasteText(spoken, cancel.get_token());
        // The window number shows that the paste has begun. A stop before that would test a
        // cancellation without any paste.
        ASSERT_TRUE(waitUntil([&] { return pasteboard->lastPastedInto.window == 7000; }));
        cancel.request_stop();
        turnEventLoop();
        pasteboard->isApplicationBusy = false;
        await(std::move(task));
        EXPECT_EQ(pasteboard->pasted, takesPastes ? QStringList{u"Finished."_s} : QStringList());
        EXPECT_FALSE(shownAlert());
        EXPECT_TRUE(waitUntil([&] { return await(pasteboard->text()) == u"an address"_s; }));
    }
    pasteboard->acceptsPastes = true;
}

// Without the permission to press keys, the text is copied, and the alert names the keys to press.
// The program is also told to ask for the permission, through the signal.
TEST_F(PasteManagerTest, SuggestsManualPastingWithoutPermission)
{
    model.answer("/api/generate", reply("Finished."));
    pasteboard->mayPressKeys = false;
    bool isOffered = false; // to ask them for the permission
    QObject offer;
    QObject::connect(&KeyPermission::shared(), &KeyPermission::permissionNeeded, &offer, [&] { isOffered = true; });
    await(PasteManager::shared().processAndPasteText({.text = u"spoken"_s, .target = Application()}, {}));
    // Restored before the checks, because a failing ASSERT leaves the test at once and the suite
    // would go on without the permission.
    pasteboard->mayPressKeys = true;
    EXPECT_TRUE(isOffered);
    EXPECT_EQ(await(pasteboard->text()), u"Finished."_s);
    ASSERT_TRUE(shownAlert());
    EXPECT_TRUE(shownText().contains(u"Press Ctrl + V"_s)) << shownText().toStdString();
    EXPECT_TRUE(shownAlert()->testAttribute(Qt::WA_ShowWithoutActivating))
        << "a question shouldn't take the keyboard from the other window";
    press(u"OK"_s);
}

// Both routes match "explain this", so the order in the list decides. The second one must not run
// after the first one has taken the request.
TEST_F(PasteManagerTest, ForwardsRequestsToTheFirstMatchingFeature)
{
    QStringList taken;
    const auto route = [&taken](const QString& word) {
        // The word is captured by value, because the matcher and the handler are called after this
        // function has returned.
        return Route{[word](const Transcript& transcript) { return transcript.text.contains(word); },
                     [&taken, word](Transcript, std::stop_token) -> Task<bool> {
                         taken.append(word);
                         co_return false;
                     }};
    };
    PasteManager::shared().setRoutes({route(u"explain"_s), route(u"this"_s)});
    process(u"explain this"_s, ApplicationKind::editor);
    PasteManager::shared().setRoutes({});
    EXPECT_EQ(taken, QStringList{u"explain"_s});
    EXPECT_EQ(pasteboard->pasted, QStringList());
}

TEST_F(PasteManagerTest, ListsEachUnansweredRequestOnce)
{
    QStringList unanswered;
    const Transcript reminder{u"Remind me to call Tom"_s};
    // The handler looks at the list while its own request is being answered. For the reminder it
    // submits the same words once more. That second pass must not find them listed, or they would
    // be recorded twice and the handler would call itself without end.
    PasteManager::shared().setRoutes({{[](const Transcript&) { return true; },
                                       [&](Transcript, std::stop_token) -> Task<bool> {
                                           unanswered << PasteManager::shared().unansweredRequests();
                                           if (PasteManager::shared().unansweredRequests().contains(reminder.text))
                                               await(PasteManager::shared().processAndPasteText(reminder, {}));
                                           co_return false;
                                       }}});
    await(PasteManager::shared().processAndPasteText({u"Greet Anna"_s, Transcript::Source::typed}, {}));
    await(PasteManager::shared().processAndPasteText(reminder, {}));
    // Dictated text doesn't count, because it's in the clipboard history.
    await(PasteManager::shared().processAndPasteText({u"Dear Tom"_s}, {}));
    PasteManager::shared().setRoutes({});
    // One entry for each request and none for "Dear Tom", although four transcripts were
    // submitted, counting the repeated reminder.
    EXPECT_EQ(unanswered, (QStringList{u"Greet Anna"_s, u"Remind me to call Tom"_s}));
    EXPECT_TRUE(PasteManager::shared().unansweredRequests().isEmpty());
}

TEST_F(PasteManagerTest, ProcessesDictationWhileAnAlertIsOpen)
{
    model.answer("/api/generate", reply("rm -rf build"));
    const Task<> dangerous = PasteManager::shared().processAndPasteText(
        {.text = u"delete the build"_s, .target = Application{.kind = ApplicationKind::terminal}}, {});
    ASSERT_TRUE(waitUntil(shownAlert));
    // The first task is waiting for the user, not for a model, so it must not hold up the next
    // dictation.
    EXPECT_FALSE(PasteManager::shared().isAnswering());
    model.answer("/api/generate", reply("Hello, Anna."));
    await(PasteManager::shared().processAndPasteText({u"hello anna"_s}, {}));
    // The second text is pasted while the question about the command is still open, and the
    // command isn't pasted with it.
    EXPECT_EQ(pasteboard->pasted, QStringList{u"Hello Anna,"_s});
    // The older question still works afterward and pastes its own text.
    press(u"Paste Anyway"_s);
    EXPECT_TRUE(waitUntil([&] { return dangerous.isReady(); }));
    EXPECT_EQ(pasteboard->pasted.back(), u"rm -rf build"_s);
}

TEST_F(PasteManagerTest, ProcessesDictationWhileAQuestionIsAnswered)
{
    std::stop_source answered;
    PasteManager::shared().setRoutes({{[](const Transcript& transcript) { return transcript.text.endsWith(u'?'); },
                                       [&](Transcript, std::stop_token) -> Task<bool> {
                                           // A handler can emit this to let the next transcript
                                           // begin before its own work is done. From then on
                                           // isAnswering() is false, although the task hasn't
                                           // finished.
                                           Q_EMIT PasteManager::shared().nextMayBegin();
                                           // Waits until the test requests a stop, so the question
                                           // stays unanswered for exactly as long as the test
                                           // needs it.
                                           co_await sleepFor(forever, answered.get_token());
                                           co_return false;
                                       }}});
    // The handler runs up to its sleep within this call, which is why isAnswering() can be checked
    // right after it.
    const Task<> question = PasteManager::shared().processAndPasteText({u"What is a quorum?"_s}, {});
    EXPECT_FALSE(PasteManager::shared().isAnswering());
    model.answer("/api/generate", reply("Hello, Anna."));
    await(PasteManager::shared().processAndPasteText({u"hello anna"_s}, {}));
    EXPECT_EQ(pasteboard->pasted, QStringList{u"Hello Anna,"_s});

    // The user is speaking again when the old answer ends. Its button must not appear in the
    // overlay that now belongs to the new recording.
    RecordingOverlayController::shared().showOverlay();
    answered.request_stop();
    EXPECT_TRUE(waitUntil([&] { return question.isReady(); }));
    EXPECT_FALSE(overlayButton(u"Write It as Text"_s)) << "the user is speaking again";
    RecordingOverlayController::shared().hideOverlay();
    PasteManager::shared().setRoutes({});
}

TEST_F(PasteManagerTest, OffersToPasteAnsweredRequestsAsText)
{
    std::optional<Transcript> wanted;
    const QObject scope;
    QObject::connect(&PasteManager::shared(), &PasteManager::retryRequested, &scope,
                     [&](const Transcript& transcript) { wanted = transcript; });
    // This handler pastes by itself: "Hola" replaces the selected "Hello", and its result becomes
    // the result of the route.
    PasteManager::shared().setRoutes({{[](const Transcript&) { return true; },
                                       [](Transcript transcript, std::stop_token) -> Task<bool> {
                                           co_return co_await TextDelivery::shared().pasteResult(transcript, u"Hola"_s);
                                       }}});
    pasteboard->selected = ScriptedPasteboard::ofText(u"Hello"_s);
    process({.text = u"Translate to Spanish"_s, .target = Application{.name = u"Target"_s}, .selection = u"Hello"_s});
    // Removed before the retry; this route matches everything.
    PasteManager::shared().setRoutes({});
    // The selection is gone and looks touched, which would normally keep a text with a selection
    // from being pasted. The change was made by the answer itself, so the retry has to be pasted
    // anyway.
    pasteboard->lastTouchedTime = std::chrono::steady_clock::now(); // by the answer
    pasteboard->selected.clear();
    ASSERT_TRUE(overlayButton(u"Write It as Text"_s));
    overlayButton(u"Write It as Text"_s)->click();
    model.answer("/api/generate", reply("Translate to Spanish."));
    // value() throws if the click didn't emit anything, which fails the test instead of processing
    // an empty transcript.
    process(wanted.value());
    EXPECT_EQ(pasteboard->pasted.size(), 2);
    EXPECT_EQ(pasteboard->pasted.back(), u"Translate to Spanish."_s);
    pasteboard->lastTouchedTime = {};
}

TEST_F(PasteManagerTest, OffersToSwitchBetweenDictationAndRequest)
{
    model.answer("/api/generate", reply("Finished."));
    std::optional<Transcript> wanted;
    const QObject scope;
    QObject::connect(&PasteManager::shared(), &PasteManager::retryRequested, &scope,
                     [&](const Transcript& transcript) { wanted = transcript; });
    QStringList answered;
    // A copy of the handler's token, kept after the handler has returned, so that the test can see
    // whether the button stops that request.
    std::stop_token unwanted;
    PasteManager::shared().setRoutes({{[](const Transcript& transcript) { return asksFor(transcript, u"summarize"_s); },
                                       [&](Transcript transcript, std::stop_token stop) -> Task<bool> {
                                           answered << transcript.text;
                                           unwanted = stop;
                                           co_return false;
                                       }}});
    const QString request = u"Summarize the meeting."_s;
    process(request, ApplicationKind::notes);
    EXPECT_EQ(answered, QStringList{request});
    ASSERT_TRUE(overlayButton(u"Write It as Text"_s));
    EXPECT_FALSE(unwanted.stop_requested());
    overlayButton(u"Write It as Text"_s)->click();
    EXPECT_TRUE(unwanted.stop_requested()) << "the text waits for an unwanted answer";
    // The words still ask for a summary, but the transcript from the button carries the user's
    // decision. It passes the route by, and the model's text is pasted.
    await(PasteManager::shared().processAndPasteText(wanted.value(), {}));
    EXPECT_EQ(pasteboard->pasted, QStringList{u"Finished."_s});
    EXPECT_FALSE(overlayButton(u"Treat It as a Request"_s)) << "the user has already decided";

    // The sentence contains "summarize" without asking for it, so it's written as text at first.
    // Because it could have been meant otherwise, the overlay offers the opposite choice, and the
    // button takes it to the route.
    const QString sentence = u"I will summarize the meeting."_s;
    process(sentence, ApplicationKind::notes);
    ASSERT_TRUE(overlayButton(u"Treat It as a Request"_s));
    overlayButton(u"Treat It as a Request"_s)->click();
    await(PasteManager::shared().processAndPasteText(wanted.value(), {}));
    EXPECT_EQ(answered, QStringList({request, sentence}));

    // Nothing in these words points to a route, so there's no offer.
    process(u"Good morning."_s, ApplicationKind::notes);
    EXPECT_FALSE(overlayButton(u"Treat It as a Request"_s));

    // This route takes nothing but transcripts that are marked as requests, so the typed words
    // below are first handled as a change to the selection. "Make this more polite" clearly is
    // one; "Forward this to Anna" could also be an order, and gets the button.
    PasteManager::shared().setRoutes(
        {{[](const Transcript& transcript) { return transcript.purpose == Transcript::Purpose::request; },
          [](Transcript, std::stop_token) -> Task<bool> { co_return false; }}});
    for (const auto& [typed, isOffered] :
         {std::pair(u"Make this more polite"_s, false), std::pair(u"Forward this to Anna"_s, true)}) {
        process({.text = typed,
                 .source = Transcript::Source::typed,
                 .target = Application{.kind = ApplicationKind::mail},
                 .selection = u"Finish it."_s});
        EXPECT_EQ(bool(overlayButton(u"Treat It as a Request"_s)), isOffered) << typed.toStdString();
    }
    PasteManager::shared().setRoutes({});
}

// The model can answer with a marker word instead of a text. The words then go to a route together
// with the selection, and nothing is pasted over it. A reply without such a marker is the new
// text.
TEST_F(PasteManagerTest, TypedQuestionsNeverReplaceTheSelection)
{
    using enum ApplicationKind;
    Settings::shared().automationEnabled.set(true);
    QStringList answered;
    // Records the route's name and the selection it was given, so that "explanation: Clause 7"
    // proves both. The matchers have no captures and fit into function pointers.
    const auto route = [&](const QString& name, bool (*matches)(const Transcript&)) {
        return Route{matches, [&answered, name](Transcript transcript, std::stop_token) -> Task<bool> {
                         answered << name + u": "_s + transcript.selection.text;
                         co_return false;
                     }};
    };
    // The explanation comes first, since the first route that matches gets the request.
    PasteManager::shared().setRoutes({route(u"explanation"_s, RequestClassifiers::isExplanationRequest),
                                      route(u"chat"_s, RequestClassifiers::isGeneralQuestion)});
    const QString clause = u"Clause 7"_s;
    // The marker is recognized with a period or asterisks around it. A question that the
    // classifiers know, such as "Was kostet das?", needs no model at all. "QUORIN_TEXT" is cut off
    // and the rest pasted, without its period, as the clause has none either.
    const struct
    {
        QString typed;
        const char* reply; ///< null if no model is asked
        ApplicationKind kind;
        QStringList answered;
        QStringList pasted;
    } cases[] = {
        {u"Bunu bana açıkla"_s, "QUORIN_QUESTION.", other, {u"explanation: Clause 7"_s}, {}},
        {u"これはどういう意味"_s, "**QUORIN_QUESTION**", editor, {u"explanation: Clause 7"_s}, {}},
        {u"What does this error mean?"_s, "QUORIN_QUESTION", terminal, {u"explanation: Clause 7"_s}, {}},
        {u"Was kostet das?"_s, nullptr, other, {u"chat: Clause 7"_s}, {}},
        {u"lösch die letzte Mail"_s, "QUORIN_ORDER", mail, {u"chat: Clause 7"_s}, {}},
        {u"shorter please"_s, "C. 7", other, {}, {u"C. 7"_s}},
        {u"you can leave within a month"_s,
         "QUORIN_TEXT You can leave within a month.",
         other,
         {},
         {u"You can leave within a month"_s}}, // like the clause, without a period
        {u"list all files"_s, "ls", terminal, {}, {u"ls"_s}},
    };
    for (const auto& [typed, answer, kind, expected, pasted] : cases) {
        answered.clear();
        pasteboard->pasted.clear();
        // Without a reply for this case, there's nothing new for the model to say; the route has
        // to be chosen from the words alone.
        if (answer)
            model.answer("/api/generate", reply(answer));
        process({.text = typed,
                 .source = Transcript::Source::typed,
                 .target = Application{.kind = kind},
                 .selection = clause});
        EXPECT_EQ(answered, expected) << typed.toStdString();
        EXPECT_EQ(pasteboard->pasted, pasted) << typed.toStdString();
    }
    answered.clear();
    // Nothing is selected here, so the entry ends after the colon and the space.
    model.answer("/api/generate", reply("QUORIN_REQUEST"));
    process({.text = u"spiel etwas Jazz"_s, .source = Transcript::Source::typed});
    EXPECT_EQ(answered, QStringList{u"chat: "_s});

    Transcript wanted;
    const QObject scope;
    QObject::connect(&PasteManager::shared(), &PasteManager::retryRequested, &scope,
                     [&](const Transcript& transcript) { wanted = transcript; });
    pasteboard->pasted.clear();
    for (const auto& [button, purpose] : {std::pair(u"Treat It as a Request"_s, Transcript::Purpose::request),
                                          std::pair(u"Write It as Text"_s, Transcript::Purpose::finishedText)}) {
        // The reply is the request itself with a capital letter and a period. It isn't a new
        // version of the clause, so the user decides what the words are.
        model.answer("/api/generate", reply("Bunu bana açıkla."));
        process({.text = u"bunu bana açıkla"_s, .source = Transcript::Source::typed, .selection = clause});
        ASSERT_TRUE(waitUntil(shownAlert)) << "the model only repeated the request";
        press(button);
        // Both rounds write to the same variable, so the wait is for the purpose that belongs to
        // this button.
        EXPECT_TRUE(waitUntil([&] { return wanted.purpose == purpose; }));
    }
    // The buttons just ask for another run through retryRequested, which nobody starts here, so
    // the clause is untouched.
    EXPECT_EQ(pasteboard->pasted, QStringList());
    EXPECT_EQ(wanted.text, u"Bunu bana açıkla."_s) << "the model has already formatted it";
    PasteManager::shared().setRoutes({});
    Settings::shared().automationEnabled.set(false);
}

// A model may claim that it has done something, such as sending a message, although it just writes
// texts. Such a reply leads to a second prompt about what the user meant. An order goes to a
// route, and a text is pasted.
TEST_F(PasteManagerTest, VerifiesClaimsOfCompletedActionsBeforePasting)
{
    using enum ApplicationKind;
    Settings::shared().automationEnabled.set(true);
    // Counts from the end: 1 is the latest request and 2 the one before it.
    const auto prompt = [this](size_t fromEnd) {
        const QByteArray& body = model.requests().at(model.requests().size() - fromEnd).body;
        return QJsonDocument::fromJson(body)[u"prompt"].toString();
    };
    std::optional<Transcript> answered;
    PasteManager::shared().setRoutes(
        {{RequestClassifiers::isGeneralQuestion, [&](Transcript transcript, std::stop_token) -> Task<bool> {
              answered = transcript;
              co_return false;
          }}});
    const QString late = u"Let Marcus know I'm late"_s;
    const char* const claim = "I've let Marcus know that you're late.";
    // After a claim, the marker for an order or "Yes." sends the words to the route, while the
    // marker for a text, or a reply that settles nothing, lets the claim be pasted. A real message
    // to Marcus isn't a claim. In notes, in an editor and with a selection there's no second
    // prompt.
    const struct
    {
        QString typed;
        const char* reply;
        const char* meant; ///< the model's second reply, or null if it isn't asked again
        bool isPasted;
        ApplicationKind kind = other;
        QString selection = {};
    } cases[] = {
        {late, claim, "QUORIN_ORDER", false},
        {late, claim, "QUORIN_ORDER", false, mail},
        {late, claim, "QUORIN_TEXT", true},
        {late, claim, "I'm sorry, what do you mean?", true},
        {u"Call the dentist tomorrow at ten"_s, "The dentist is in your calendar.", "Yes.", false},
        {u"Tell me who won the cup in 2014"_s, "Germany won the cup.", "QUORIN_TEXT", true},
        {late, "Hi Marcus, I'm running late.", nullptr, true},
        {late, claim, nullptr, true, notes},
        {late, claim, nullptr, true, editor},
        {late, claim, nullptr, true, other, u"I will come later than planned."_s},
    };
    for (const auto& [typed, written, meant, isPasted, kind, selection] : cases) {
        answered.reset();
        pasteboard->pasted.clear();
        // Both replies are registered before the run and have to be given out in this order: the
        // text first, then the meaning.
        model.answer("/api/generate", reply(written));
        if (meant)
            model.answer("/api/generate", reply(meant));
        // The server keeps the requests of all the cases, so the count below skips the earlier
        // ones. The path leaves out requests for anything but a generated text.
        const size_t asked = model.requests().size();
        process({.text = typed,
                 .source = Transcript::Source::typed,
                 .target = Application{.kind = kind},
                 .selection = selection});
        EXPECT_EQ(pasteboard->pasted, isPasted ? QStringList{QString::fromUtf8(written)} : QStringList()) << written;
        // A request is either pasted or routed, never both and never neither.
        EXPECT_EQ(answered.has_value(), !isPasted) << written;
        const auto generated =
            std::ranges::count(model.requests() | std::views::drop(asked), "/api/generate", &HttpServer::Request::path);
        EXPECT_EQ(generated, meant ? 2 : 1) << written << int(kind);
        // The second prompt has to repeat the first one unchanged and add to its end. A model can
        // then go on from what it has already read.
        if (meant)
            EXPECT_TRUE(prompt(1).startsWith(prompt(2))) << "a local model has to read everything again";
    }
    PasteManager::shared().setRoutes({});
    Settings::shared().automationEnabled.set(false);
}

TEST_F(PasteManagerTest, ReportsRequestErrors)
{
    // The exceptions are made in advance and thrown again by the route, so that errors of
    // unrelated types fit into one table.
    const struct
    {
        std::exception_ptr error;
        bool isTold;
    } cases[] = {
        {std::make_exception_ptr(Error(u"No such command."_s)), true},
        {std::make_exception_ptr(std::out_of_range("map::at")), true},
        {std::make_exception_ptr(SecretScanningError()), false}, // the user has already declined
    };
    for (const auto& [error, isTold] : cases) {
        // The handler refers to the error in the table, which lives until the loop is over.
        PasteManager::shared().setRoutes(
            {{[](const Transcript&) { return true; },
              [&error](Transcript, std::stop_token) -> Task<bool> { std::rethrow_exception(error); }}});
        // The caller gets the exception in all three cases; the alert is what differs.
        EXPECT_ANY_THROW(await(PasteManager::shared().processAndPasteText({.text = u"spoken"_s}, {})));
        EXPECT_EQ(shownAlert() != nullptr, isTold);
        if (shownAlert())
            press(u"OK"_s);
        turnEventLoop();
    }
    PasteManager::shared().setRoutes({});
}

TEST_F(PasteManagerTest, ReportsLateErrorsWithoutStealingFocus)
{
    PasteManager::shared().setRoutes({{[](const Transcript&) { return true; },
                                       [](Transcript, std::stop_token) -> Task<bool> { throw Error(u"Busy."_s); }}});
    workspace->frontmost = Application{.window = 1};
    // Made after window 1 came to the front, so the transcript remembers where the user was when
    // they spoke.
    const Transcript transcript{.text = u"spoken"_s};
    // In the first round the user is still in that window, and the alert may take the focus. In
    // the second one they work in window 2, so it has to open without being activated.
    for (const quint32 window : {1, 2}) {
        workspace->frontmost = Application{.window = window};
        EXPECT_ANY_THROW(await(PasteManager::shared().processAndPasteText(transcript, {})));
        ASSERT_TRUE(shownAlert());
        EXPECT_EQ(shownAlert()->testAttribute(Qt::WA_ShowWithoutActivating), window == 2);
        press(u"OK"_s);
        turnEventLoop();
    }
    workspace->frontmost.reset();
    PasteManager::shared().setRoutes({});
}
