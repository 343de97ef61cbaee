/*
 * Checks how parseTranslationRequest splits a command into a target language and the text to
 * translate, or returns nothing when the words are no such command. The first test covers the
 * wording alone. The other two add a selection and a mail as the target, which decide whether
 * "this" means the selected text, literal words or something that the recipient should translate.
 */
#include "dictation/requests/TranslationRequest.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

// Covers word order, punctuation and names of languages, along with sentences that mention a
// translation but ask for something else or for more than that.
TEST(TranslationRequestTest, ExtractsTheLanguageAndText)
{
    using Request = std::optional<TranslationRequest>;
    const struct
    {
        QString transcript;
        // There are three levels of emptiness. `{}` means no translation request, `Request{{}}` a
        // request with neither language nor text, and a language followed by `{}` a request
        // without text of its own. "Translate good morning to Klingon." belongs to the second: it
        // is a request, but the unsupported language leaves both fields empty.
        Request request;
    } cases[] = {
        {u"See you in Paris"_s, {}},
        {u"Translate this"_s, Request{{}}},
        {u"Translate this to French"_s, {{u"French"_s, {}}}},
        {u"translate it into spanish, please"_s, {{u"Spanish"_s, {}}}},
        {u"translate this to français"_s, {{u"French"_s, {}}}},
        {u"Translate this from German to French."_s, {{u"French"_s, {}}}},
        {u"Translate to French Good morning everyone"_s, {{u"French"_s, u"Good morning everyone"_s}}},
        {u"Translate to French: How are you?"_s, {{u"French"_s, u"How are you?"_s}}},
        {u"Translate Good Morning to German"_s, {{u"German"_s, u"Good Morning"_s}}},
        {u"Translate I love Thailand into Mandarin"_s, {{u"Chinese (Mandarin)"_s, u"I love Thailand"_s}}},
        {u"Translate good morning to German."_s, {{u"German"_s, u"good morning"_s}}},
        {u"Translate, good morning, to... German!"_s, {{u"German"_s, u"good morning"_s}}},
        {u"Translate \"Good morning,\" to German."_s, {{u"German"_s, u"Good morning"_s}}},
        {u"Translate to French? Please come in"_s, {{u"French"_s, u"Please come in"_s}}},
        {u"Say this, in French."_s, {{u"French"_s, {}}}},
        {u"say this in Scottish Gaelic"_s, {{u"Scottish Gaelic"_s, {}}}},
        {u"Can you translate the selected text into Italian?"_s, {{u"Italian"_s, {}}}},
        {u"translate hello my friend from English to Spanish"_s, {{u"Spanish"_s, u"hello my friend"_s}}},
        {u"Translate I got it from Tom to French."_s, {{u"French"_s, u"I got it from Tom"_s}}},
        {u"Translate good morning to Klingon."_s, Request{{}}},
        {u"We will have it translated into French by Monday. Please send the invoice."_s, {}},
        {u"The contract has been translated to German."_s, {}},
        {u"Translate this into French by Monday."_s, {}},
        {u"Please translate the brochure to German and send it to Anna."_s, {}},
    };
    for (const auto& [transcript, request] : cases) {
        const Request parsed = parseTranslationRequest({transcript});
        EXPECT_EQ(parsed, request) << transcript.toStdString() << " -> "
                                   << (parsed ? parsed->language + u"|"_s + parsed->text : u"none"_s).toStdString();
    }
}

// The same command yields different text depending on the selection, and this must hold for speech
// and typing alike.
TEST(TranslationRequestTest, InterpretsThisAsTheSelection)
{
    const Transcript::Source sources[] = {Transcript::Source::spoken, Transcript::Source::typed};
    for (const Transcript::Source source : sources) {
        Transcript transcript{.text = u"translate this shopping list into German"_s, .source = source};
        // With nothing selected, "this shopping list" can only be the words to translate, so they
        // are returned as they are.
        EXPECT_EQ(parseTranslationRequest(transcript)->text, u"this shopping list"_s);
        transcript.selection = u"eggs\nflour"_s;
        // Now the phrase points at the selection, and the empty text tells the caller that the
        // command contains no words of its own to translate.
        EXPECT_EQ(parseTranslationRequest(transcript)->text, QString());
        transcript.text = u"translate good morning into German"_s;
        // Words that don't point at anything are still translated literally, even though a
        // selection exists.
        EXPECT_EQ(parseTranslationRequest(transcript)->text, u"good morning"_s);
        transcript.text = u"Can you translate this to German, please?"_s;
        EXPECT_EQ(parseTranslationRequest(transcript)->text, QString());
        // Both commands ask for more than a translation. Accepting them would drop the other half,
        // so the parser must refuse the whole command.
        for (const QString& more : {u"translate this into German and ask whether she needs milk"_s,
                                    u"shorten this and translate it into German"_s}) {
            transcript.text = more;
            EXPECT_FALSE(parseTranslationRequest(transcript)) << more.toStdString();
        }
    }
}

// In a mail, "Can you translate this" without a selection may be a sentence for the recipient, so
// it must remain dictation.
TEST(TranslationRequestTest, IgnoresRequestsToAnEmailsRecipient)
{
    Transcript transcript{.text = u"Can you translate this into French?"_s,
                          .target = Application{.kind = ApplicationKind::mail}};
    EXPECT_FALSE(parseTranslationRequest(transcript));
    transcript.selection = u"Guten Morgen"_s;
    EXPECT_TRUE(parseTranslationRequest(transcript));
    // The new Transcript has no selection, but the command brings its own words to translate, and
    // that is enough in a mail.
    transcript = {.text = u"Translate I love you to French."_s, .target = transcript.target};
    EXPECT_TRUE(parseTranslationRequest(transcript));
}
