/*
 * Checks how new text is fitted to its surroundings: which space or blank line goes before it,
 * whether its first letter stays a capital and whether its final period stays. The surroundings
 * come from the scripted key watcher's textBeforeCursor, from pastes recorded with notePaste() or
 * from the selection to be replaced. The last test uses the same records to tell whether a
 * question is part of a letter. DictationSpacing::shared() outlives the single test, so the tests
 * that record pastes use window numbers of their own.
 */
#include "dictation/DictationSpacing.h"

#include "config/Settings.h"
#include "dictation/requests/RequestedAction.h"
#include "dictation/requests/SpokenRequest.h"
#include "support/Installed.h"
#include "support/ScriptedKeyWatcher.h"
#include "support/ScriptedWorkspace.h"

#include <gtest/gtest.h>
#include <QWidget>

using namespace Qt::StringLiterals;

// The scripted watcher and workspace are installed once for the whole suite, so textBeforeCursor
// and the input times keep their values from one test to the next. A test that relies on them has
// to set them or find them cleared.
class DictationSpacingTest : public testing::Test
{
protected:
    static void SetUpTestSuite()
    {
        keys = install<KeyWatcher, ScriptedKeyWatcher>();
        install<Workspace, ScriptedWorkspace>();
        Settings::shared().useEnglishSpeechRecognition.set(true);
    }

    // Static because SetUpTestSuite() is static and runs before any fixture object exists.
    static inline ScriptedKeyWatcher* keys;
};

TEST_F(DictationSpacingTest, FinishesATypedSentence)
{
    const struct
    {
        QString typed;
        QString dictated;
        QString result;
    } cases[] = {
        {u"I'm late because"_s, u"The bus didn't come."_s, u" the bus didn't come."_s},
        {u"I'm late because "_s, u"A bus didn't come."_s, u"a bus didn't come."_s},
        {u"In 2026, "_s, u"We moved. Then we slept."_s, u"we moved. Then we slept."_s},
        {u"late because "_s, u"I'm tired."_s, u"I'm tired."_s},
        {u"send me the "_s, u"PDF today."_s, u"PDF today."_s},
        {u"see you on "_s, u"Monday's train."_s, u"Monday's train."_s},
        {u"it was in "_s, u"May."_s, u"May."_s},
        {u"it "_s, u"May rain."_s, u"may rain."_s},
        {u"she speaks "_s, u"Spanish, too."_s, u"Spanish, too."_s},
        {u"She came. "_s, u"We left."_s, u"We left."_s},
        {u"Today\n"_s, u"We left."_s, u"We left."_s},
        {u"Please copy: "_s, u"We left."_s, u"We left."_s},
        {u"hi "_s, u"Dear Anna,\n\nWe left."_s, u"Dear Anna,\n\nWe left."_s},
    };
    for (const auto& [typed, dictated, result] : cases) {
        keys->textBeforeCursor = {};
        // Going through UTF-32 passes whole characters to type(), never half of a surrogate pair.
        for (const char32_t character : typed.toUcs4())
            keys->textBeforeCursor.type(character);
        EXPECT_EQ(DictationSpacing::shared().following(dictated, {dictated}, {}), result);
    }
    // The last case left "hi " before the cursor, so this makes it "hi a", and what follows needs
    // to be set off.
    keys->textBeforeCursor.type(U'a');
    // The text differs from the typed words here, so it's the answer to a request and not a
    // dictation.
    const auto requested = [](const QString& text) {
        return DictationSpacing::shared().following(text,
                                                    {.text = u"price list"_s, .source = Transcript::Source::typed}, {});
    };
    // The capital stays although "hi a" is an unfinished sentence.
    EXPECT_EQ(requested(u"Free"_s), u" Free"_s);
    // A requested text with several paragraphs begins a paragraph of its own, where a short one
    // gets just a space.
    EXPECT_EQ(requested(u"Prices\n\n- Tea: 2 euros"_s), u"\n\nPrices\n\n- Tea: 2 euros"_s);
}

TEST_F(DictationSpacingTest, ReplacesPartOfASentence)
{
    // The selection sets the pattern: "the old one" has neither a capital nor a period, so "The
    // red one." loses both, while "at ten." lets the period stay. The period of "p.m." belongs to
    // the word and is kept. Names keep their capitals, and whole sentences or the results of a
    // request stay as they are.
    const struct
    {
        QString selected;
        QString said;
        QString text;
        QString result;
    } cases[] = {
        {u"the old one"_s, u"the red one"_s, u"The red one."_s, u"the red one"_s},
        {u"at ten "_s, u"at three p.m."_s, u"At 3 p.m."_s, u"at 3 p.m."_s},
        {u"at ten."_s, u"at noon"_s, u"At noon."_s, u"at noon."_s},
        {u"Anna Miller"_s, u"Peter Brown"_s, u"Peter Brown."_s, u"Peter Brown"_s},
        {u"Is it late?"_s, u"it is late"_s, u"It is late."_s, u"It is late."_s},
        {u"Thanks"_s, u"Thank you. See you on Friday."_s, u"Thank you. See you on Friday."_s,
         u"Thank you. See you on Friday."_s},
        {u"can you come"_s, u"make this more polite"_s, u"Could you come?"_s, u"Could you come?"_s},
    };
    // replacing() is static and gets the selection with the transcript, so nothing has to be typed
    // before.
    for (const auto& [selected, said, text, result] : cases)
        EXPECT_EQ(DictationSpacing::replacing(text, {.text = said, .selection = selected}), result);
    const Transcript typed{.text = u"Marcus"_s, .source = Transcript::Source::typed, .selection = u"my colleague"_s};
    EXPECT_EQ(DictationSpacing::replacing(u"Marcus."_s, typed), u"Marcus"_s);
}

TEST_F(DictationSpacingTest, SetsOffTheClosingOfALetter)
{
    // A closing is set off by a blank line, but a comma at the end doesn't make one: "However,"
    // gets just a space. Neither does a letter alone, as "and pay" goes on with its open sentence.
    const struct
    {
        QString typed;
        QString first;
        QString next;
        QString result;
    } cases[] = {
        {{}, u"Dear Anna,\n\nWe'll take it."_s, u"Kind regards,"_s, u"\n\nKind regards,"_s},
        {u"Dear Anna,\n\n"_s, u"We'll take it."_s, u"Kind regards\nTom"_s, u"\n\nKind regards\nTom"_s},
        {{}, u"Dear Anna,\n\nWe'll take it"_s, u"and pay"_s, u" and pay"_s},
        {u"In May, "_s, u"we left."_s, u"However,"_s, u" However,"_s},
        {{}, u"The meeting starts at ten."_s, u"Thanks,\nJulia"_s, u"\n\nThanks,\nJulia"_s},
        {{}, u"Thanks,\nJulia"_s, u"P.S. Bring cake."_s, u"\n\nP.S. Bring cake."_s},
    };
    Application letter{.processId = 1, .window = 100};
    for (const auto& [typed, first, next, result] : cases) {
        // A new window for each case keeps the pastes of the previous letter out of this one.
        ++letter.window;
        keys->textBeforeCursor = {};
        for (const char32_t character : typed.toUcs4())
            keys->textBeforeCursor.type(character);
        // The paste has to reach both the watcher, which holds the typed beginning, and the record
        // for the window. In the second case the greeting was typed, so it's in textBeforeCursor
        // alone.
        keys->textBeforeCursor.paste(first);
        DictationSpacing::shared().notePaste(first, letter, std::chrono::steady_clock::now());
        EXPECT_EQ(DictationSpacing::shared().following(next, {.text = next, .target = letter}, {}), result);
    }
    // The next test doesn't set textBeforeCursor, so it has to find it empty.
    keys->textBeforeCursor = {};
}

TEST_F(DictationSpacingTest, BeginsALetterInAWindowThatHadOtherText)
{
    const Application window{.processId = 1, .window = 200};
    // Records the text together with the space or line breaks put before it, as they would arrive
    // in the window. The watcher isn't told, so the spacing in this test comes from the recorded
    // pastes.
    const auto paste = [&](const QString& text) {
        const QString following = DictationSpacing::shared().following(text, {.text = text, .target = window}, {});
        DictationSpacing::shared().notePaste(following, window, std::chrono::steady_clock::now());
        return following;
    };
    paste(u"We need a new coffee machine."_s);
    EXPECT_EQ(paste(u"However,"_s), u" However,"_s);
    EXPECT_EQ(paste(u"We can't pay for it."_s), u" We can't pay for it."_s) << "that wasn't a greeting";
    // Input after the latest paste means that the recorded text may no longer be there, so the
    // greeting gets no space before it. That greeting is then recorded with a later time and
    // counts again for the next paste.
    keys->lastInputTime = std::chrono::steady_clock::now(); // the user deletes it all
    EXPECT_EQ(paste(u"Dear Anna,"_s), u"Dear Anna,"_s);
    // "Dear Anna," is followed by a blank line, unlike "However," above, though both end with a
    // comma.
    EXPECT_EQ(paste(u"Thank you for the weekend."_s), u"\n\nThank you for the weekend."_s);
    EXPECT_EQ(paste(u"Best wishes,\nMaria"_s), u"\n\nBest wishes,\nMaria"_s);
}

TEST_F(DictationSpacingTest, FitsWaitingTextToWhereItWasAskedFor)
{
    const Application window{.processId = 1, .window = 300};
    const auto typed = [](const QString& text) {
        TextEnd end;
        for (const char32_t character : text.toUcs4())
            end.type(character);
        return end;
    };
    // Passes the text that stood before the cursor at the time of the request along with the
    // transcript.
    const auto waiting = [&](const QString& before) {
        const QString text = u"The lock is new."_s;
        return DictationSpacing::shared().followingAtRequest(
            text, {.text = text, .target = window, .textBefore = typed(before)});
    };
    // If this text were used, the sentence would go on from "bristol" with a space and a small
    // letter. The three checks expect it to follow textBefore instead.
    keys->textBeforeCursor = typed(u"weather in bristol"_s); // in another tab, after the request
    EXPECT_EQ(waiting({}), u"The lock is new."_s);
    EXPECT_EQ(waiting(u"We're home."_s), u" The lock is new."_s);
    EXPECT_EQ(waiting(u"I'm late because"_s), u" the lock is new."_s);
    keys->textBeforeCursor = {};

    const Transcript next{.text = u"Thank you."_s, .target = window};
    // The transcript carries no textBefore, but the greeting pasted into its window still counts,
    // hence the blank line.
    DictationSpacing::shared().notePaste(u"Dear Anna,"_s, window, std::chrono::steady_clock::now());
    EXPECT_EQ(DictationSpacing::shared().followingAtRequest(next.text, next), u"\n\nThank you."_s);
}

TEST_F(DictationSpacingTest, GoesOnWithAQuestion)
{
    const Application letter{.processId = 1, .window = 1};
    const Transcript question{.text = u"Is the pool open?"_s, .target = letter};
    // Nothing has been pasted into this window yet, so the question isn't part of a letter. The
    // paste on the next line is all that changes the answer.
    EXPECT_FALSE(isCorrespondence(question));
    DictationSpacing::shared().notePaste(u"We arrive on Friday."_s, letter, std::chrono::steady_clock::now());
    EXPECT_TRUE(isCorrespondence(question));
    // Addressing the assistant by name or asking about a selection takes the question out of the
    // letter, even right after a paste.
    EXPECT_FALSE(isCorrespondence({.text = u"Quorin, is the pool open?"_s, .target = letter}));
    EXPECT_FALSE(isCorrespondence({.text = u"Is this correct?"_s, .target = letter, .selection = u"We arrive"_s}));
    EXPECT_TRUE(asksForAction({.text = u"When is my next meeting?"_s, .target = letter})) << "only Quorin knows";
    // "with you" turns the question to the reader of the letter, so it's no longer a request.
    EXPECT_FALSE(asksForAction({.text = u"When is my next meeting with you?"_s, .target = letter}));
    // The process and window stay the same, so the kind of application alone changes the result.
    Application editor = letter;
    editor.kind = ApplicationKind::editor;
    EXPECT_FALSE(isCorrespondence({.text = question.text, .target = editor}));
    // Later input stops a paste from deciding the spacing, but the window still counts as one
    // where a letter is being written.
    keys->lastInputTime = keys->lastMoveTime = std::chrono::steady_clock::now();
    EXPECT_TRUE(isCorrespondence(question)) << "the user has corrected something else in the letter";
    EXPECT_FALSE(isCorrespondence({.text = question.text, .target = Application{.processId = 2, .window = 1}}))
        << "the letter was closed, and another program's window has its ID";

    // Calling winId() makes Qt create a native window, although the widget is never shown. A paste
    // into the program's own window doesn't make a letter of it.
    const QWidget ownWindow;
    const Application quorin{.processId = 1, .window = quint32(ownWindow.winId())};
    DictationSpacing::shared().notePaste(u"We arrive on Friday."_s, quorin, std::chrono::steady_clock::now());
    EXPECT_FALSE(isCorrespondence({.text = question.text, .target = quorin}));

    // Nothing was pasted into this window, so the typed text has to decide: a greeting makes the
    // question part of a letter, while another finished line doesn't.
    const Application other{.processId = 1, .window = 2};
    for (const QString& typed : {u"Dear Anna,\n\n"_s, u"The end.\n"_s}) {
        keys->textBeforeCursor = {};
        for (const char32_t character : typed.toUcs4())
            keys->textBeforeCursor.type(character);
        EXPECT_EQ(isCorrespondence({.text = question.text, .target = other}), typed.startsWith(u"Dear"));
    }
}
