/*
 * Feeds sentences to the request classifiers and checks which of them accept each one, or that
 * none does and the words remain dictation. Most tests keep a table of sentences with expected
 * verdicts, and a loop turns each row into a Transcript. Beyond the words, they vary the source,
 * the target application, the selection and the purpose, because the same sentence can change its
 * meaning with these. The automation settings are shared by the whole process, so the tests that
 * turn automation on also turn it off again before they end.
 */
#include "dictation/requests/RequestClassifiers.h"
#include "config/Settings.h"

#include <gtest/gtest.h>
#include <QCoreApplication>
#include <QTranslator>

using namespace Qt::StringLiterals;
using namespace RequestClassifiers;

// Runs each sentence through five classifiers, so a row proves both that the right one accepts it
// and that the other four refuse it. Rows of the kind `dictation` must be refused by all five.
TEST(RequestClassifiersTest, DistinguishesRequestsFromDictation)
{
    enum Kind { dictation, readme, script, explanation, improvement, question };
    const struct
    {
        QString said;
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
        {u"Clean-up, this code."_s, improvement},
        {u"Write a read-me."_s, readme},
        {u"It is hard to explain. This week was long."_s, dictation},
        {u"We fixed the door and nobody could explain it"_s, dictation},
        {u"I will explain this to Anna tomorrow."_s, dictation},
        {u"We should write a script to import the customers. Ask Tom about it."_s, dictation},
        {u"I want you to write a script to import the customers."_s, script},
        {u"what time is it"_s, question},
        {u"The meeting is at ten?"_s, question},
        {u"Is there a way to add a column?"_s, dictation},
        {u"How about adding a column?"_s, dictation},
        {u"Can you rewrite it politely?"_s, dictation},
        {u"What should I put in a first-aid kit?"_s, question},
        {u"Hey Quorin. How do I make pancakes?"_s, question},
        {u"What I like is the balcony. Could we put a table there?"_s, dictation},
        {u"What is the address of the Louvre?"_s, question},
        {u"How does a computer store Unicode?"_s, question},
        {u"See you tomorrow at the station"_s, dictation},
        {u"Hey, Quarren, play some jazz."_s, question},
        {u"Hey quarrying, play some jazz."_s, question},
        {u"Corrin, play some jazz."_s, question},
        {u"Coring, play some jazz."_s, question},
        {u"Corinne, play some jazz."_s, dictation},
        {u"Hey Quorin, write to Anna that I'm late."_s, dictation},
        {u"Quorin is an app."_s, dictation},
        {{}, dictation},
    };
    for (const auto& [said, kind] : cases) {
        // Only the text is set, so source, target, selection and purpose keep their defaults. The
        // last row has no text at all, and the classifiers must refuse that too.
        const Transcript transcript{said};
        const std::string text = said.toStdString();
        // For "Create a script that counts words" the kind is `script`, so this check expects
        // false, the next one true and the remaining three false.
        EXPECT_EQ(isReadmeGenerationRequest(transcript), kind == readme) << text;
        EXPECT_EQ(isCodeGenerationRequest(transcript), kind == script) << text;
        EXPECT_EQ(isExplanationRequest(transcript), kind == explanation) << text;
        EXPECT_EQ(isImprovementRequest(transcript), kind == improvement) << text;
        EXPECT_EQ(isGeneralQuestion(transcript), kind == question) << text;
    }
}

// Judges the same text once as speech and once as typing, since punctuation carries different
// weight in each. "What is the capital of France." with a full stop is no question when spoken,
// but is one when typed.
TEST(RequestClassifiersTest, UsesTheRecognizersPunctuation)
{
    const struct
    {
        QString text;
        // Expected verdict for speech. A question mark isn't enough here: "You, she?" is refused,
        // and so is a question that follows a statement, as in "Have a nice weekend. Are you back
        // on Monday?".
        bool whenSpoken;
        // Expected verdict for typing without a target or selection. It's true even for plain
        // statements such as "Will do, thank you.", so a true value here doesn't mean that the
        // text is grammatically a question.
        bool whenTyped;
    } cases[] = {
        {u"Have a nice weekend."_s, false, true},
        {u"Will do, thank you."_s, false, true},
        {u"Don't forget the milk!"_s, false, true},
        {u"When you get home call me."_s, false, true},
        {u"Which is why we left."_s, false, true},
        {u"Have a nice weekend. Are you back on Monday?"_s, false, true},
        {u"Hi Anna. The report is ready. Can you read it today?"_s, false, true},
        {u"do penguins fly"_s, true, true},
        {u"Do penguins fly? I forgot."_s, true, true},
        {u"Did Dr. King meet John F. Kennedy in the U.S. Senate?"_s, true, true},
        {u"When did... Python 3.5 come out?"_s, true, true},
        {u"What is the capital of France."_s, false, true},
        {u"What I like about the flat is the balcony."_s, false, true},
        {u"Where the mill stood is a school now!"_s, false, true},
        {u"Would be nice. What is the capital of France?"_s, false, true},
        {u"What’s the time"_s, true, false},
        {u"You, she?"_s, false, true},
        {u"これはどういう意味ですか？"_s, true, true},
        {u"ماذا يعني هذا النص؟"_s, true, true},
        {u"Τι σημαίνει αυτό εδώ;"_s, true, true},
        {u"int x = 1;"_s, false, false},
        {u"Tell me, why the sky is blue."_s, true, false},
    };
    for (const auto& [text, whenSpoken, whenTyped] : cases) {
        // Both calls build a Transcript from the same text, so a difference between the two
        // verdicts can come only from the source. The semicolon rows show that the mark alone
        // doesn't decide: Greek uses it as a question mark and is accepted, whereas "int x = 1;"
        // is refused from both sources.
        EXPECT_EQ(isGeneralQuestion({text, Transcript::Source::spoken}), whenSpoken) << text.toStdString();
        EXPECT_EQ(isGeneralQuestion({text, Transcript::Source::typed}), whenTyped) << text.toStdString();
    }
}

// Separates typed questions from typed requests to write or change something. "Is there a way to
// add a column?" counts as a question here, although the first table expects dictation for it when
// no source is given.
TEST(RequestClassifiersTest, TrustsTypedQuestionMarks)
{
    // The flag is the expected verdict of isGeneralQuestion before a target is set. A question
    // mark doesn't outweigh a request: "What is a limerick? Can you write one?" must be refused.
    const std::pair<QString, bool> cases[] = {
        {u"How do I make lentil soup?"_s, true},
        {u"Where did I put my passport?"_s, true},
        {u"Please, what is the door code?"_s, true},
        {u"How do I write a script that counts words?"_s, true},
        {u"How do I write a readme?"_s, true},
        {u"Is there a way to add a column?"_s, true},
        {u"Wie lautet der Code für die Haustür?"_s, true},
        {u"¿Cómo inserto una tabla?"_s, true},
        {u"How do I make lentil soup"_s, true},
        {u"What about a poem? Write one."_s, false},
        {u"What is a limerick? Can you write one?"_s, false},
        {u"How about adding a column?"_s, false},
        {u"Can you make a list of these?"_s, false},
        {u"Could you please add a greeting?"_s, false},
        {u"A short poem, can you write it?"_s, false},
    };
    for (const auto& [text, isQuestion] : cases) {
        Transcript transcript{text, Transcript::Source::typed};
        EXPECT_EQ(isGeneralQuestion(transcript), isQuestion) << text.toStdString();
        EXPECT_FALSE(isReadmeGenerationRequest(transcript) || isCodeGenerationRequest(transcript));
        // The target is added only now because the checks above need the transcript without one.
        // In a terminal every row must be refused, even those just accepted as questions.
        transcript.target = Application{.kind = ApplicationKind::terminal};
        EXPECT_FALSE(isGeneralQuestion(transcript)) << text.toStdString();
    }
}

// Shows how a selection changes the meaning of a polite question. Without one, all six sentences
// are questions; with one, "Can you shorten this?" becomes a request to edit the text, while "Is
// this sentence right?" still asks about it.
TEST(RequestClassifiersTest, DistinguishesPoliteRequestsFromQuestions)
{
    const std::pair<QString, bool> cases[] = {
        {u"Can you shorten this?"_s, false},         {u"Kannst du das kürzer machen?"_s, false},
        {u"Tu peux rendre ça plus poli ?"_s, false}, {u"Puoi renderlo più gentile?"_s, false},
        {u"Is this sentence right?"_s, true},        {u"Can you tell me what this means?"_s, true},
    };
    for (const auto& [text, isQuestion] : cases) {
        Transcript transcript{text, Transcript::Source::typed};
        EXPECT_TRUE(isGeneralQuestion(transcript)) << text.toStdString();
        // The selection is the same for each row, so the wording alone decides the second verdict.
        transcript.selection = u"We has blue tiles."_s;
        EXPECT_EQ(isGeneralQuestion(transcript), isQuestion) << text.toStdString();
    }
}

// Checks that questions meant for another person, or typed at a shell, stay out of the chat unless
// the assistant is addressed by name or the purpose is already known to be a request.
TEST(RequestClassifiersTest, IgnoresQuestionsForPeopleAndShells)
{
    using enum ApplicationKind;
    const struct
    {
        QString said;
        ApplicationKind kind;
        bool isForChat;
    } cases[] = {
        {u"Are we still on for tomorrow?"_s, mail, false},
        {u"Are we still on for tomorrow?"_s, other, true},
        {u"Hi Tom, are we still on for tomorrow?"_s, other, false},
        {u"Can you pick up some milk on the way home?"_s, slack, false},
        {u"What a lovely surprise!"_s, message, false},
        {u"Is the invoice ready? The customer waits."_s, mail, false},
        {u"And the invoice?"_s, mail, false},
        {u"Is the pool open on Sunday?"_s, message, false},
        {u"Did the parcel arrive?"_s, mail, false},
        {u"How about Tuesday?"_s, message, false},
        {u"Who is bringing the cake?"_s, message, false},
        {u"Hey Quorin, what is the capital of France?"_s, mail, true},
        {u"How do I make pancakes?"_s, mail, false},
        {u"How do I make pancakes?"_s, editor, true},
        {u"How much space is left on the disk?"_s, terminal, false},
        {u"Hey Quorin, what does exit code 137 mean?"_s, terminal, true},
    };
    for (const auto& [said, kind, isForChat] : cases) {
        Transcript transcript{.text = said, .target = Application{.kind = kind}};
        EXPECT_EQ(isGeneralQuestion(transcript), isForChat) << said.toStdString();
        // A known purpose outweighs the target. "How much space is left on the disk?" in a
        // terminal goes from false to true, and so does the invoice row, though it ends with a
        // full stop.
        transcript.purpose = Transcript::Purpose::request;
        // The exclamation mark singles out "What a lovely surprise!", which stays refused even as
        // a request.
        EXPECT_EQ(isGeneralQuestion(transcript), !said.endsWith(u'!')) << said.toStdString();
    }
}

// In a mail, "this" may refer to something the recipient wrote, so both phrasings count as
// explanation requests only once text is selected.
TEST(RequestClassifiersTest, ExplainsOnlySelectedTextInEmails)
{
    for (const QString& text : {u"Can you explain this?"_s, u"What does this mean?"_s}) {
        Transcript transcript{.text = text, .target = Application{.kind = ApplicationKind::mail}};
        EXPECT_FALSE(isExplanationRequest(transcript)) << text.toStdString();
        transcript.selection = u"VAT"_s;
        EXPECT_TRUE(isExplanationRequest(transcript)) << text.toStdString();
    }
}

// A selection in a mail doesn't turn every question into one for the chat: the wording must
// concern the selected text.
TEST(RequestClassifiersTest, AnswersQuestionsAboutAWordInAnEmail)
{
    Transcript question{.text = u"What's another word for this?"_s,
                        .target = Application{.kind = ApplicationKind::mail},
                        .selection = u"party"_s};
    EXPECT_TRUE(isGeneralQuestion(question));
    // Assigning a whole new Transcript resets the fields left out, so the target is carried over
    // by hand. The right side is built completely before the assignment, which makes reading
    // `question.target` here well defined.
    question = {.text = u"Are you coming on Sunday?"_s, .target = question.target, .selection = u"Come on Sunday."_s};
    EXPECT_FALSE(isGeneralQuestion(question)) << "it replaces the sentence";
}

// Checks that isGeneralQuestion accepts mailbox and calendar commands in a mail only while
// automation is on. Merely mentioning a calendar or an email address must not be enough.
TEST(RequestClassifiersTest, AutomationHandlesEmailAndCalendarRequests)
{
    using enum Transcript::Source;
    // The flag is the verdict with automation on; with it off, each row must be refused. "Check my
    // inbox" therefore expects false in the first round and true in the second, and "Add a
    // greeting" expects false in both.
    const std::tuple<QString, Transcript::Source, bool> overAnOpenMail[] = {
        {u"Check my inbox"_s, spoken, true},
        {u"Delete the last sentence."_s, spoken, false},
        {u"Lena's birthday, put it into my calendar"_s, typed, true},
        {u"Write Anna that my calendar is full"_s, typed, false},
        {u"My email address is anna@example.com"_s, typed, false},
        {u"Add a greeting"_s, typed, false},
    };
    for (const bool isOn : {false, true}) {
        Settings::shared().automationEnabled.set(isOn);
        for (const auto& [text, source, isForChat] : overAnOpenMail)
            EXPECT_EQ(isGeneralQuestion(
                          {.text = text, .source = source, .target = Application{.kind = ApplicationKind::mail}}),
                      isForChat && isOn)
                << text.toStdString();
    }
    // The checks above are EXPECTs, which don't leave the test on failure, so this reset is
    // reached even when a row fails.
    Settings::shared().automationEnabled.set(false);
}

// A triage request needs automation, its email setting and words about the mailbox. Each refusal
// below takes away just one of these.
TEST(RequestClassifiersTest, TriageRequiresEmailActions)
{
    Settings::shared().automationEnabled.set(true);
    Settings::shared().automationEmailEnabled.set(false);
    EXPECT_FALSE(isTriageRequest({u"Triage my inbox"_s}));
    Settings::shared().automationEmailEnabled.set(true);
    EXPECT_TRUE(isTriageRequest({u"Please triage my e-mails."_s}));
    EXPECT_FALSE(isTriageRequest({u"Triage the open bugs"_s}));
    // The email setting is still on, so the refusal that follows comes from the general switch
    // alone.
    Settings::shared().automationEnabled.set(false);
    EXPECT_FALSE(isTriageRequest({u"Triage my inbox"_s}));
}

// Command phrases must be recognized in the language of the interface and in English at the same
// time.
TEST(RequestClassifiersTest, UnderstandsEnglishAlongsideOtherLanguages)
{
    // Stands in for a loaded German translation by giving the same phrase for every string that Qt
    // looks up.
    struct German : QTranslator
    {
        // A QTranslator with nothing loaded reports that it is empty, and Qt then sends no
        // language change event when it is installed.
        bool isEmpty() const override { return false; }
        QString translate(const char*, const char*, const char*, int) const override { return u"erkläre das"_s; }
    } german;
    // Nothing has to uninstall it, because the destructor of QTranslator removes it from the
    // application at the end of the test.
    QCoreApplication::installTranslator(&german);
    // The translated phrase begins with a small letter and the transcript with a capital, so the
    // comparison must not depend on case.
    EXPECT_TRUE(isExplanationRequest({u"Erkläre das"_s}));
    EXPECT_TRUE(isExplanationRequest({u"Explain this"_s}));
}
