/*
 * Checks the life of stored facts: saving and reloading, merging duplicates, aging and removal,
 * and the choice of facts for a prompt. Tests fill the shared store directly or through
 * saveWithDedup() and then look at its records, where the last saved fact comes first. Some open a
 * second store on the same directory to see what has reached the disk.
 */
#include "base/AppPaths.h"
#include "base/Json.h"
#include "memory/MemoryFixture.h"
#include "memory/MemoryTokenBudget.h"
#include "memory/UserMemoryInjector.h"
#include "memory/UserMemoryMaintenance.h"
#include "memory/UserMemoryRetriever.h"

using namespace UserMemoryMaintenance;
using UserMemoryTest = MemoryFixture;

TEST_F(UserMemoryTest, DelayedChangesNeverRestoreDeletedFacts)
{
    const UserMemoryFact used{.category = MemoryCategory::greeting, .content = u"used"_s, .appContext = u"email"_s};
    const UserMemoryFact off{.content = u"off"_s, .firstObserved = daysAgo(1)};
    const UserMemoryFact doubted{.content = u"doubted"_s, .firstObserved = daysAgo(2)};
    const UserMemoryFact deleted{.content = u"deleted"_s};
    for (const UserMemoryFact& fact : {deleted, doubted, off, used})
        store.save(fact);
    store.markUsed(off.id);
    store.setActive(off.id, false);
    store.markUsed(used.id);
    // This change to the fact is still waiting when the fact is removed below, and flush() must
    // not write the fact back because of it.
    store.markUsed(deleted.id);
    store.updateConfidence(doubted.id, -0.2);
    store.remove(deleted.id);
    store.flush();

    const UserMemoryStore reopenedStore(AppPaths::supportDirectory(), KeychainManager::shared());
    ASSERT_TRUE(waitUntil([&] { return reopenedStore.isLoaded(); }));
    EXPECT_EQ(contents(reopenedStore.records()), QStringList({u"used"_s, u"off"_s, u"doubted"_s}));
    EXPECT_TRUE(reopenedStore.records() == store.records());
    // Confidence does not go below 0, so the change by -0.2 ends there.
    EXPECT_EQ(reopenedStore.find(doubted.id)->confidence, 0);
}

TEST_F(UserMemoryTest, SkipsFactsWithUnknownCategories)
{
    store.save({.content = u"known"_s});
    store.save({.content = u"from a later version"_s});
    store.flush();
    StoreCrypto crypto(u"UserMemoryEncryptionKey"_s, {}, {}, KeychainManager::shared());
    await(crypto.loadEncryptionKey(false));
    const SealedTableFormat table{.file = u"user-memory.db"_s, .table = u"memory_facts"_s, .dates = {u"created_at"_s}};
    SealedFile file(table, AppPaths::supportDirectory(), [] {});
    SqliteDatabase database(file.prepare());
    // Rewrites the stored rows in place: each is decrypted, all but "known" get a category that
    // the program does not have, and the result is encrypted with the same key.
    for (SealedBox box : SealedFile::read(database, table)) {
        QJsonObject fact = *crypto.decryptObject(box.data);
        if (fact[u"content"] != u"known"_s)
            fact[u"category"] = u"mood"_s;
        box.data = *crypto.encrypt(Json::compact(fact));
        file.write(box);
    }

    const UserMemoryStore reopenedStore(AppPaths::supportDirectory(), KeychainManager::shared());
    ASSERT_TRUE(waitUntil([&] { return reopenedStore.isLoaded(); }));
    EXPECT_EQ(contents(reopenedStore.records()), QStringList{u"known"_s});
}

TEST_F(UserMemoryTest, ReinforcesKnownFactsWithinTheirCategory)
{
    store.save({.content = u"Likes short mails a lot"_s, .confidence = 0.95});
    // The words are already part of the longer fact, whatever their case. The fact is observed a
    // second time, and its confidence rises from 0.95 but stops at 1.
    saveWithDedup(u"LIKES SHORT MAILS"_s, MemoryCategory::preference);
    ASSERT_EQ(store.records().size(), 1);
    EXPECT_EQ(store.records()[0].confidence, 1);
    EXPECT_EQ(store.records()[0].observationCount, 2);
    // The same words in another category make a second fact. The save after it is ignored because
    // memory is off, so the count stays at two.
    saveWithDedup(u"Likes short mails"_s, MemoryCategory::workflow);
    settings.userMemoryEnabled.set(false);
    saveWithDedup(u"Something new"_s, MemoryCategory::workflow);
    EXPECT_EQ(store.records().size(), 2);
}

TEST_F(UserMemoryTest, ComparesFactsByWholeWords)
{
    // Several of these contain another one as plain text, such as "Java" in "JavaScript" or "C" in
    // "C++", so a search for substrings would merge them.
    const QStringList different{u"Uses JavaScript"_s, u"Uses Java"_s, u"Uses C++"_s, u"Uses C#"_s,
                                u"Uses C"_s,          u"Uses Rust"_s, u"Uses R"_s};
    for (const QString& fact : different)
        UserMemoryMaintenance::saveWithDedup(fact, MemoryCategory::techStack);
    EXPECT_EQ(takeLearned(), different);
}

TEST_F(UserMemoryTest, CombinesOnlyMatchingFacts)
{
    // Words added at the end make two facts match, and the longer text is kept whichever came
    // first. A word added in front can change whom the fact is about, so both stay.
    const struct
    {
        QString first, second;
        QStringList kept;
    } cases[] = {
        {u"Works at Siemens"_s, u"Wife works at Siemens"_s, {u"Works at Siemens"_s, u"Wife works at Siemens"_s}},
        {u"Mag Tee"_s, u"Mag Tee nicht mehr"_s, {u"Mag Tee nicht mehr"_s}},
        {u"Uses Rust at work"_s, u"Uses Rust"_s, {u"Uses Rust at work"_s}},
    };
    for (const auto& [first, second, kept] : cases) {
        saveWithDedup(first, MemoryCategory::preference);
        saveWithDedup(second, MemoryCategory::preference);
        EXPECT_EQ(takeLearned(), kept) << second.toStdString();
    }
}

TEST_F(UserMemoryTest, GreetingsDoNotCrowdOutOtherFacts)
{
    saveWithDedup(u"Runs a bakery"_s, MemoryCategory::preference);
    const auto greet = [](const QString& name, const QString& format) {
        saveWithDedup(u"Preferred greeting: Dear %1,"_s.arg(name), MemoryCategory::greeting, format);
    };
    // The two added letters make 60 different names: 0 gives "Annaaa", 27 gives "Annabb".
    for (int letter = 0; letter < 60; ++letter)
        greet(u"Anna"_s + QChar(u'a' + letter % 26) + QChar(u'a' + letter / 26), u"email"_s);
    greet(u"Bob"_s, u"slack"_s);
    // Of 62 saved facts three remain, which leaves room for the bakery and one greeting for each
    // of the two formats.
    EXPECT_EQ(takeLearned().size(), 3);
}

TEST_F(UserMemoryTest, AgesFactsAndDropsTheWeakest)
{
    const auto add = [&](const QString& content, double confidence, int first, int last) {
        store.save({.content = content,
                    .confidence = confidence,
                    .firstObserved = daysAgo(first),
                    .lastObserved = daysAgo(last)});
        // The order follows saving and not the dates, so the first record is the new one even if
        // it was observed earlier than the others.
        return store.records()[0].id;
    };
    add(u"fresh"_s, 0.4, 100, 1);
    const QUuid fading = add(u"fading"_s, 0.25, 45, 45);
    const QUuid weak = add(u"weak"_s, 0.15, 80, 70);
    add(u"weak and old"_s, 0.15, 100, 70);
    // A negative limit must not remove facts. The one missing below, "weak and old", is gone
    // because of its age: it was first observed 100 days ago, while "weak", with the same
    // confidence and 80 days, is just turned off.
    settings.userMemoryMaxFacts.set(-1);
    runMaintenance(store);
    ASSERT_EQ(contents(store.records()), QStringList({u"weak"_s, u"fading"_s, u"fresh"_s}));
    EXPECT_FALSE(store.find(weak)->isActive);
    EXPECT_TRUE(store.find(fading)->isActive);
    // After 45 days without an observation, 0.25 has dropped to 0.2, which is still enough to stay
    // active.
    EXPECT_DOUBLE_EQ(store.find(fading)->confidence, 0.2);

    // With room for a single fact, inactive ones go first, even at full confidence. Of the active
    // ones "fresh" with 0.4 wins over "fading".
    store.save({.content = u"strong but off"_s, .confidence = 1, .isActive = false});
    settings.userMemoryMaxFacts.set(1);
    runMaintenance(store);
    EXPECT_EQ(contents(store.records()), QStringList{u"fresh"_s});
}

TEST_F(UserMemoryTest, PreservesFactsDespiteAWrongClock)
{
    // A gap of 3000 days is taken for a clock error. The fact keeps its confidence and stays,
    // although the same confidence after 70 days led to removal in the test above.
    store.save(
        {.content = u"weak"_s, .confidence = 0.15, .firstObserved = daysAgo(3010), .lastObserved = daysAgo(3000)});
    runMaintenance(store);
    ASSERT_EQ(store.records().size(), 1);
    EXPECT_DOUBLE_EQ(store.records()[0].confidence, 0.15);
}

TEST_F(UserMemoryTest, SelectsTheMostRelevantFacts)
{
    // The fact for the email format comes first in spite of its low confidence, and a new fact
    // with 0.5 beats one with 0.505 that is two days old. Left out are the long text, which
    // exceeds the budget of 10 tokens, the fact for another format, the one just below a
    // confidence of 0.3, the old one that was not used, and the inactive one. "used" is just as
    // old as "stale" but was used ten days ago.
    const QList<UserMemoryFact> facts{
        {.content = u"sure"_s, .confidence = 0.6, .firstObserved = daysAgo(20)},
        {.content = u"older"_s, .confidence = 0.505, .firstObserved = daysAgo(2)},
        {.content = u"newer"_s, .confidence = 0.5},
        {.content = u"used"_s, .confidence = 0.3, .firstObserved = daysAgo(100), .lastUsed = daysAgo(10)},
        {.content = u"mail"_s, .appContext = u"email"_s, .confidence = 0.3},
        {.content = QString(40, u'x'), .confidence = 1},
        {.content = u"slack"_s, .appContext = u"slack"_s},
        {.content = u"unsure"_s, .confidence = 0.29},
        {.content = u"stale"_s, .firstObserved = daysAgo(100)},
        {.content = u"off"_s, .isActive = false},
    };
    EXPECT_EQ(contents(UserMemoryRetriever::retrieve(facts, TextFormat::email, 10)),
              QStringList({u"mail"_s, u"newer"_s, u"older"_s, u"sure"_s, u"used"_s}));
    EXPECT_EQ(MemoryTokenBudget::tokenBudget(AIProvider::ollama, u"llama3.1:70b"_s, true), 1050);
    EXPECT_EQ(MemoryTokenBudget::tokenBudget(AIProvider::ollama, u"llama3.2:1b"_s, false), 500);
}

TEST_F(UserMemoryTest, RemovesNamesFromGreetings)
{
    for (const QString& greeting : {u"Hi Ann,"_s, u"Hi Dr. Bob O’Hara,"_s, u"Good morning Eve,"_s, u"Dear all,"_s})
        store.save({.content = u"Preferred greeting: "_s + greeting});
    // Four greetings give three lines, because the two with "Hi" become equal once their names are
    // gone. "Dear all," names nobody and stays as it is.
    const QString block = UserMemoryInjector::prependMemory({}, {{}, {}, AIProvider::ollama, {}});
    QStringList facts = block.split(u'\n').filter(u"greeting"_s);
    facts.sort();
    EXPECT_EQ(facts,
              QStringList({uR"(- Preferred greeting: "Good morning" and the name)"_s,
                           uR"(- Preferred greeting: "Hi" and the name)"_s, u"- Preferred greeting: Dear all,"_s}));
}

TEST_F(UserMemoryTest, SendsFactsOnlyToAllowedProviders)
{
    const auto prompt = [](const FormattingContext& context, AIProvider provider) {
        return UserMemoryInjector::prependMemory(u"request"_s, {{}, context, provider, {}});
    };
    store.save({.content = u"Two"_s});
    store.save({.content = u"One"_s, .confidence = 0.9});
    EXPECT_EQ(prompt({}, AIProvider::openAI), u"request"_s);
    // A fact that was held back must not count as used.
    EXPECT_FALSE(store.records()[0].lastUsed);
    EXPECT_EQ(prompt({}, AIProvider::ollama),
              u"<user_memory>\nKnown facts about the user. Use these to personalize your "
              "response:\n- One\n- Two\n</user_memory>\n\nrequest"_s);
    EXPECT_TRUE(store.records()[0].lastUsed);

    store.save({.content = u"Password for the wifi: tr0ub4dor"_s});
    settings.userMemoryPrivacyMode.set(false);
    // The list is matched from its heading to the closing tag, so the password can't appear in
    // between. The local provider below does receive it.
    EXPECT_TRUE(prompt({}, AIProvider::openAI).contains(u"response:\n- One\n- Two\n</user_memory>"));
    EXPECT_TRUE(prompt({}, AIProvider::ollama).contains(u"tr0ub4dor"));
    settings.userMemoryPrivacyMode.set(true);
}
