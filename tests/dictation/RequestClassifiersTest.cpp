/*
 * Checks which transcripts are taken as orders or questions and which are merely text to type.
 * Each sample passes through all five classifiers, and its kind names the only one that may accept
 * it, so a classifier that becomes too greedy fails on the samples of the others.
 */
#include "dictation/RequestClassifiers.h"
#include "config/Settings.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;
using namespace RequestClassifiers;

TEST(RequestClassifiersTest, AnOrderIsTakenAsOneAndADictationIsNot)
{
    // No classifier is compared with dictation, so those rows must be rejected by all five. Single
    // words don't decide: "fixed" and "explain" occur in a dictated sentence, and "Is there a way
    // to add a column?" is no general question despite its question mark.
    enum Kind { dictation, readme, script, explanation, improvement, question };
    const struct
    {
        QString transcript;
        Kind kind;
    } cases[] = {
        {u"Create a readme"_s, readme},
        {u"Write a read me for this project"_s, readme},
        {u"generate a script to rename all pictures"_s, script},
        {u"Create a script that counts words"_s, script},
        {u"write a function that sorts the users by name"_s, dictation},
        {u"Explain this code"_s, explanation},
        {u"explain this"_s, explanation},
        {u"fix this code"_s, improvement},
        {u"Fix the code please"_s, improvement},
        {u"We fixed the door and nobody could explain it"_s, dictation},
        {u"what time is it"_s, question},
        {u"The meeting is at ten?"_s, question},
        {u"Is there a way to add a column?"_s, dictation},
        {u"See you tomorrow at the station"_s, dictation},
        {{}, dictation},
    };
    for (const auto& [transcript, kind] : cases) {
        const std::string text = transcript.toStdString();
        EXPECT_EQ(isReadmeGenerationRequest(transcript), kind == readme) << text;
        EXPECT_EQ(isCodeGenerationRequest(transcript), kind == script) << text;
        EXPECT_EQ(isExplanationRequest(transcript), kind == explanation) << text;
        EXPECT_EQ(isImprovementRequest(transcript), kind == improvement) << text;
        EXPECT_EQ(isGeneralQuestion(transcript), kind == question) << text;
    }
}

TEST(RequestClassifiersTest, MailsAndAppointmentsAreForTheChatWhileAutomationIsOn)
{
    EXPECT_FALSE(isGeneralQuestion(u"Check my inbox"_s));
    // The same words are tried on both sides of this change, so the first expectation needs
    // automation to be off when the test starts.
    Settings::shared().automationEnabled.set(true);
    EXPECT_TRUE(isGeneralQuestion(u"Check my inbox"_s));
}
