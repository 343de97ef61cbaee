/*
 * Exercises translation by voice, through the route that SetUp installs in PasteManager, and by
 * click, through QuickActions. The text comes from the spoken sentence or the selection, the
 * language from the sentence or a dialog, and the result is pasted into the target. Requests that
 * are incomplete, fail or are canceled must paste nothing.
 */
#include "quickactions/Translation.h"

#include "dictation/requests/RequestError.h"
#include "quickactions/QuickActionFixture.h"
#include "quickactions/QuickActions.h"

using testing::HasSubstr;

class TranslationTest : public QuickActionFixture
{
protected:
    void SetUp() override
    {
        QuickActionFixture::SetUp();
        PasteManager::shared().setRoutes({{Translation::isTranslationRequest, Translation::processTranslation}});
    }

    Task<> say(const QString& text, const QString& selection = {})
    {
        return PasteManager::shared().processAndPasteText({.text = text, .target = notes, .selection = selection}, {});
    }

    static void nameLanguage(const QString& language)
    {
        // The dialog appears some time after the action starts, and its line edit can't be used
        // before then.
        ASSERT_TRUE(waitUntil(shownAlert));
        shownAlert()->findChild<QLineEdit*>()->setText(language);
        press(u"OK"_s);
    }
};

TEST_F(TranslationTest, TranslatesSpokenOrSelectedText)
{
    model.answer("/api/generate", reply("<think>hm</think>Guten Morgen"));
    // The sentence brings its own text, so the selected "old words" must not be sent.
    await(say(u"translate good morning to German"_s, u"old words"_s));
    EXPECT_THAT(lastPrompt(), AllOf(HasSubstr("German"), HasSubstr("good morning"), Not(HasSubstr("old words"))));
    // The line break at the end of the selection is kept: the answer "Guten Morgen" is pasted with
    // \r\n appended.
    await(say(u"translate this to French"_s, u"old words\r\n"_s));
    EXPECT_THAT(lastPrompt(), AllOf(HasSubstr("French"), HasSubstr("old words")));
    EXPECT_EQ(pasteboard->pasted, QStringList({u"Guten Morgen"_s, u"Guten Morgen\r\n"_s}));
}

TEST_F(TranslationTest, OffersToPasteIncompleteRequests)
{
    // Nothing is selected in either round. The first sentence lacks the language, the second only
    // the text.
    for (const auto& [said, title] : {std::pair{u"translate this"_s, u"Translate to Which Language?"_s},
                                      {u"translate this to French"_s, u"No Text Is Selected"_s}}) {
        // The task stays pending while its alert is open, so it is awaited only after the alert is
        // closed.
        Task<> handling = say(said);
        ASSERT_TRUE(waitUntil(shownAlert));
        EXPECT_TRUE(shownButton(u"Write It as Text"_s));
        EXPECT_TRUE(takeAlertText().startsWith(title));
        await(std::move(handling));
    }
}

TEST_F(TranslationTest, LeavesSelectedTextUnchangedAfterAFailure)
{
    // One answer is empty without its thinking part, the other is cut off. Pasting "vieux" would
    // replace the selection with half a translation.
    for (const QByteArray& answer : {reply("<think>only this</think>"),
                                     QByteArray(R"({"response": "vieux", "done": true, "done_reason": "length"})")}) {
        // A server of its own for each round, so that no answer of the previous round is left.
        HttpServer bad;
        bad.answer("/api/generate", answer);
        useModel(bad);
        ASSERT_THROW(await(say(u"translate this to French"_s, u"old words"_s)), RequestError);
        EXPECT_TRUE(takeAlertText().startsWith(u"Translation Failed"));
    }
    EXPECT_EQ(pasteboard->pasted, QStringList());
}

TEST_F(TranslationTest, AsksForAndRemembersTheLanguage)
{
    Task<> blank = Translation::processTranslationWithProgress(u"old words"_s, notes);
    // A blank name counts as no language: the task ends without an error, and the list of pastes
    // below has no entry for it.
    nameLanguage(u"  "_s);
    await(std::move(blank));

    model.answer("/api/generate", reply("mu'mey ngo'"));
    QuickActions::translate(notes);
    // The spaces are trimmed before the name is remembered, as the dialog shows when it opens
    // again below.
    nameLanguage(u" Klingon "_s);
    ASSERT_TRUE(waitUntil([] { return !pasteboard->pasted.isEmpty(); }));
    EXPECT_THAT(lastPrompt(), AllOf(HasSubstr("Klingon"), HasSubstr("old words")));
    EXPECT_EQ(pasteboard->pasted, QStringList{u"mu'mey ngo'"_s});

    Task<> again = Translation::processTranslationWithProgress(u"new words"_s, notes);
    ASSERT_TRUE(waitUntil(shownAlert));
    EXPECT_EQ(shownAlert()->findChild<QLineEdit*>()->text(), u"Klingon"_s);
    press(u"Cancel"_s);
    await(std::move(again));
}

TEST_F(TranslationTest, CancelingAnotherActionDoesNotStopTheTranslation)
{
    // Two requests are held open: the first belongs to the translation, the second to the fix.
    HttpServer::Answer& translation = model.on("/api/generate");
    model.on("/api/generate");
    QuickActions::translate(notes);
    nameLanguage(u"French"_s);
    ASSERT_TRUE(receivesRequest(model));
    QuickActions::fixCode(editor);
    // Canceling earlier could hit the translation, whose progress was shown first.
    ASSERT_TRUE(waitUntil([] { return progressMessage() == u"Fixing code…"; }));
    cancelProgress();

    translation.send(reply("vieux mots")).finish();
    ASSERT_TRUE(waitUntil([] { return !pasteboard->pasted.isEmpty(); }));
    // The later action had the editor as its target, but the translation must still go to the
    // application it was started for.
    EXPECT_EQ(pasteboard->lastPastedInto, notes);
    EXPECT_FALSE(shownExplanation());
}
