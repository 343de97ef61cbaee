/*
 * Feeds the extractors with dictated text, clipboard text, rewrite actions, screen text and chats,
 * and compares the facts that end up in the shared store. takeLearned() returns these facts and
 * deletes them, so one case does not see what an earlier one stored. Counters for repeated habits
 * live in the settings and survive that deletion.
 */
#include "memory/extractors/ChatMemoryExtractor.h"
#include "memory/extractors/ClipboardMemoryExtractor.h"
#include "memory/extractors/InputMemoryExtractor.h"
#include "memory/extractors/RewriteMemoryExtractor.h"
#include "memory/extractors/ScreenContextMemoryExtractor.h"
#include "memory/MemoryFixture.h"
#include "memory/UserMemoryMaintenance.h"
#include "platform/KnownApplications.h"
#include "support/ScriptedModel.h"

using MemoryExtractorsTest = MemoryFixture;

TEST_F(MemoryExtractorsTest, LearnsGreetingsSignaturesAndTerms)
{
    // Greetings and closings count if the input already has their words: "hi ann soon best bob"
    // yields both, but "ann it comes soon" yields neither, since "Hi" and "Best" were added to the
    // output. Placeholders such as [Your Name] are no signature. A changed spelling is learned for
    // "GitHub", but not for capitals at the start of a sentence, for code, or for a mixed string
    // of letters and digits that may be a password.
    const struct
    {
        TextFormat::Kind format;
        QString input, output;
        // Facts are listed in the order in which they are saved, signature before greeting.
        QStringList learned;
    } cases[] = {
        {TextFormat::email,
         u"hi ann soon best bob"_s,
         u"Hi Ann,\nsoon.\nBest,\n\n Bob\n"_s,
         {u"Email signature: Best,\nBob"_s, u"Preferred greeting: Hi Ann,"_s}},
        {TextFormat::email,
         u"soon best wishes bob"_s,
         u"Soon.\nBest wishes,\nBob"_s,
         {u"Email signature: Best wishes,\nBob"_s}},
        {TextFormat::email, u"ann it comes soon"_s, u"Hi Ann,\nit comes soon.\nBest,\nBob"_s, {}},
        {TextFormat::slack, u"hey soon"_s, u"Hey,\nsoon.\nBest,\nBob"_s, {u"Preferred greeting: Hey,"_s}},
        {TextFormat::message, u"hey maria my door code is 4711"_s, u"Hey Maria, my door code is 4711."_s, {}},
        {TextFormat::email, {}, u"Soon.\nBest,\n[Your Name]"_s, {}},
        {TextFormat::email, {}, u"Soon.\nBEST,\nBob"_s, {}},
        {TextFormat::email, {}, u"Soon.\nBest,"_s, {}},
        {TextFormat::email, {}, u"Thanks,\na\nb\nc\nd\ne"_s, {}},
        {TextFormat::notes,
         u"this works that fails then ask martha about the api"_s,
         u"This works. That fails\n- Then ask Martha about the API"_s,
         {}},
        {TextFormat::code, u"select name where age is ten"_s, u"SELECT name WHERE age = 10"_s, {}},
        {TextFormat::notes, u"github is down"_s, u"GitHub is down"_s, {u"Prefers 'GitHub' over 'github'"_s}},
        {TextFormat::notes, u"my login is tr0ub4dor9x"_s, u"My login is tr0uB4dor9x."_s, {}},
        {TextFormat::notes, u"the key is tr0ub4dor9x, ok"_s, u"The key is tr0uB4dor9x, ok"_s, {}},
    };
    for (const auto& [format, input, output, learned] : cases) {
        InputMemoryExtractor::extract(input, output, {.appType = format});
        EXPECT_EQ(takeLearned(), learned) << output.toStdString();
    }
}

TEST_F(MemoryExtractorsTest, IgnoresTextCopiedOutsideWritingApps)
{
    const QString mail = u"Dear Ann,\nthe parcel has arrived in one piece.\nCHEERS\nBob"_s;
    const QString greeting = u"Preferred greeting: Dear Ann,"_s;
    const auto learnedFrom = [&](const QString& text, const QString& windowClass) {
        ClipboardMemoryExtractor::extract(text, applicationOfClass(windowClass).bundleIdentifier);
        return takeLearned();
    };
    EXPECT_EQ(learnedFrom(mail, u"thunderbird"_s), QStringList());
    settings.clipboardStyleLearningEnabled.set(true);
    EXPECT_EQ(learnedFrom(mail, u"thunderbird"_s), QStringList())
        << "without a name in the settings, the author is unknown";
    settings.casualName.set(u"Bob"_s);
    EXPECT_EQ(learnedFrom(mail, u"thunderbird"_s), QStringList({u"Email signature: CHEERS\nBob"_s, greeting}));
    // The first 50 characters end within the closing, after "CHE". Without a signature the author
    // is unknown again, so the greeting is not learned either.
    EXPECT_EQ(learnedFrom(mail.left(50), u"thunderbird"_s), QStringList());
    // Text from the browser yields the greeting but no signature, and text from the terminal
    // yields neither.
    EXPECT_EQ(learnedFrom(mail, u"Google-chrome"_s), QStringList{greeting});
    EXPECT_EQ(learnedFrom(mail, u"XTerm"_s), QStringList());
}

TEST_F(MemoryExtractorsTest, IgnoresOtherPeoplesLetters)
{
    settings.clipboardStyleLearningEnabled.set(true);
    // Without a casual name, the signature has to be recognized by the formal name alone.
    settings.casualName.set({});
    settings.formalName.set(u"Dr. Lena Fischer"_s);
    // A letter counts as the user's own if it is signed with the user's name and not addressed to
    // the user. "Lena Berg" shares just the first name and "Dr. Bob Miller" just the title, so
    // both are strangers. "Dear Helena," contains "lena" only within a longer word and is
    // therefore not a letter to the user.
    const struct
    {
        QString greeting, name;
        bool learnsGreeting, learnsSignature;
    } cases[] = {
        {u"Dear Lena,"_s, u"Bob Miller"_s, false, false}, // the letter is to the user
        {u"Dear Ms Fischer,"_s, {}, false, false},
        {u"Hi all,"_s, u"Dr. Bob Miller"_s, false, false},
        {u"Hi all,"_s, u"Lena Berg"_s, false, false},
        {u"Hi all,"_s, u"--\nBob Miller"_s, false, false},
        {u"Dear all,"_s, {}, false, false}, // from a newsletter, or from somebody who signs without a closing
        {u"Dear Helena,"_s, u"Lena"_s, true, true},
        {u"Dear Bob,"_s, u"Dr. Lena Fischer, Sales"_s, true, true},
    };
    for (const auto& [greeting, name, learnsGreeting, learnsSignature] : cases) {
        ClipboardMemoryExtractor::extract(
            greeting + u"\nthe parcel has arrived here in one piece, and on time.\nKind regards,\n"_s + name,
            applicationOfClass(u"thunderbird"_s).bundleIdentifier);
        QStringList learned;
        if (learnsSignature)
            learned << u"Email signature: Kind regards,\n"_s + name;
        if (learnsGreeting)
            learned << u"Preferred greeting: "_s + greeting;
        EXPECT_EQ(takeLearned(), learned) << greeting.toStdString() << name.toStdString();
    }
}

TEST_F(MemoryExtractorsTest, LearnsRepeatedHabitsOnce)
{
    // A value of the wrong type must not stop the counting, which then starts afresh.
    settings.file().setValue(u"userMemory.rewriteCounters"_s, u"no table"_s);
    QList<QStringList> learned;
    for (int use = 1; use <= 6; ++use) {
        // The number of trailing spaces differs from use to use, yet all six have to count as the
        // same instruction.
        RewriteMemoryExtractor::recordAction({RewriteAction::custom, u"rhyme"_s + QString(use, u' ')});
        ScreenContextMemoryExtractor::recordObservation(applicationOfClass(u"kate"_s),
                                                        use == 4 ? QString() : u"def f(): print(self.x)"_s);
        learned << takeLearned();
    }
    const QString python = u"Works with Python in Kate"_s;
    // The third use yields the instruction and the development habit, the fifth yields the rewrite
    // style. They do not return later although takeLearned() has deleted them, because the
    // counters go on. The language has no such threshold and is learned anew from each text; the
    // fourth use has no text and yields nothing.
    EXPECT_EQ(learned,
              QList<QStringList>({{python},
                                  {python},
                                  {u"Custom rewrite instruction: 'rhyme'"_s, u"Uses Kate for development"_s, python},
                                  {},
                                  {u"Frequently uses 'Custom' rewrite style"_s, python},
                                  {python}}));
    const auto counters = settings.file().value<QJsonObject>(u"userMemory.rewriteCustomInstructions"_s);
    // The instruction is the user's own wording, so the unencrypted settings must not contain it
    // as a key.
    EXPECT_FALSE(counters.keys().join(u' ').contains(u"rhyme"));
}

TEST_F(MemoryExtractorsTest, RecognizesDevelopmentAppsByContent)
{
    // The letter has a semicolon and the word "class" but is still prose, so KWrite does not count
    // as a development app.
    const std::tuple<QString, QString, QString> cases[] = {
        {u"kwrite"_s, u"Dear Ann,\nwe meet at ten; bring the class photos.\nBob"_s, u"Frequently uses KWrite"_s},
        {u"geany"_s, u"int main()\n{\n    run();\n    return 0;\n}\n"_s, u"Uses Geany for development"_s},
    };
    for (const auto& [windowClass, text, habit] : cases) {
        for (int use = 1; use <= 3; ++use)
            ScreenContextMemoryExtractor::recordObservation(applicationOfClass(windowClass), text);
        EXPECT_EQ(takeLearned(), QStringList{habit});
    }
}

TEST_F(MemoryExtractorsTest, LearnsFromChatsWithoutLeakingThem)
{
    const QList<ChatMemoryExtractor::Turn> turns{
        {true, u"I use Rust"_s}, {false, u"Good"_s}, {true, u"Why?"_s}, {false, u"So"_s}};
    // The reply is awkward on purpose: brackets within the thinking part, text around the array,
    // an unknown category and spaces around the content.
    QString reply = uR"(<think>[hm]</think>Here: [{"category": "mood", "content": "Happy"},
        {"category": "techStack", "content": " Uses Rust "}] Done.)"_s;
    // Both models refer to the variable itself, so assigning to reply below changes their next
    // answer.
    const auto local = std::make_shared<ScriptedModel>([&] { return AIReply{reply}; });
    const auto cloud = std::make_shared<ScriptedModel>([&] { return AIReply{reply}; }, AIProvider::openAI);
    await(ChatMemoryExtractor::extract(turns, cloud));
    await(ChatMemoryExtractor::extract(turns.first(2), local));
    // The cloud model is held back by the privacy mode, which the fixture turns on, and the local
    // one because two turns contain a single message of the user.
    EXPECT_EQ(cloud->prompts + local->prompts, QStringList());

    settings.userMemoryPrivacyMode.set(false);
    QList<ChatMemoryExtractor::Turn> withPassword = turns;
    withPassword.last() = {true, u"My password is tr0ub4dor."_s};
    await(ChatMemoryExtractor::extract(withPassword, cloud));
    EXPECT_EQ(cloud->prompts, QStringList()) << "the user would be asked about an old chat";
    await(ChatMemoryExtractor::extract(turns, cloud));
    EXPECT_EQ(cloud->prompts.size(), 1);
    // Drops what the cloud run has learned, so the next check sees the facts of the local run
    // alone.
    takeLearned();

    await(ChatMemoryExtractor::extract(turns, local));
    EXPECT_TRUE(local->prompts.value(0).endsWith(u"Conversation:\nuser: I use Rust\nuser: Why?"));
    EXPECT_EQ(takeLearned(), QStringList{u"Uses Rust"_s});
    // The closing bracket comes before the opening one, so there is no array to cut out between
    // them.
    reply = u"] nothing ["_s;
    await(ChatMemoryExtractor::extract(turns, local));
    EXPECT_EQ(takeLearned(), QStringList());

    const auto active = [&] {
        QList<UserMemoryFact> facts = store.records();
        facts.removeIf(std::not_fn(&UserMemoryFact::isActive));
        return contents(facts);
    };
    UserMemoryMaintenance::saveWithDedup(u"Lives in Bonn"_s, MemoryCategory::preference);
    // The second round returns to a fact that the first one has replaced, and it has to become
    // current again.
    for (const auto& [former, current] : {std::pair{u"Bonn"_s, u"Kiel"_s}, {u"Kiel"_s, u"Bonn"_s}}) {
        reply = uR"([{"category": "preference", "content": "Lives in %1", "replaces": "Lives in %2"}])"_s.arg(current,
                                                                                                              former);
        await(ChatMemoryExtractor::extract(turns, local));
        EXPECT_TRUE(local->prompts.last().contains(u"\n- Lives in %1\n"_s.arg(former)));
        EXPECT_EQ(active(), QStringList{u"Lives in "_s + current});
    }
}
