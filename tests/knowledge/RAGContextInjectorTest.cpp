/*
 * Runs prependContext() with the shared RAGManager and a scripted Ollama server, and checks which
 * passages are put before the text "prompt". SetUp() indexes a temporary folder of ten notes as
 * one source, and TearDown() removes the first source in the list. The manager and the settings
 * outlive each test, so tests that add sources remove them from the end of the list again. Getting
 * back plain "prompt" means that nothing was added, whereas a failed search throws RAGError.
 */
#include "knowledge/RAGContextInjector.h"

#include "base/Files.h"
#include "config/Settings.h"
#include "knowledge/RAGError.h"
#include "knowledge/RAGManager.h"
#include "support/Await.h"
#include "support/ScriptedOllama.h"

#include <gtest/gtest.h>
#include <QTemporaryDir>

using namespace Qt::StringLiterals;

namespace {
class RAGContextInjectorTest : public testing::Test
{
protected:
    // Every test has its own server, so its URL must be set before addSource() asks for vectors.
    // Two notes mention roses and eight mention coffee, which is more than the six passages that a
    // prompt gets below.
    void SetUp() override
    {
        settings.ollamaBaseURL.set(ollama.server.url());
        settings.ragEnabled.set(true);
        writeFile(folder.filePath(u"a.md"_s), "roses and beans");
        writeFile(folder.filePath(u"b.md"_s), "roses, 100%2");
        for (int number = 0; number < 8; ++number)
            writeFile(folder.filePath(u"coffee%1.md"_s.arg(number)), "coffee " + QByteArray::number(number));
        await(RAGManager::shared().addSource(folder.path(), true));
    }

    // Runs while the folder and the server still exist. It expects the source from SetUp(), or the
    // one a test replaced it with, to be the first.
    void TearDown() override { RAGManager::shared().removeSource(RAGManager::shared().sources().first().id); }

    // Waits for the finished prompt. An exception thrown by the search comes out of await(), which
    // the tests with EXPECT_THROW depend on.
    static QString enriched(const QString& query, AIProvider provider = AIProvider::ollama,
                            TextFormat::Kind format = TextFormat::rawPrompt)
    {
        return await(RAGContextInjector::prependContext(u"prompt"_s, {query, {.appType = format}, provider, u"phi"_s}));
    }

    Settings& settings = Settings::shared();
    const QTemporaryDir folder;
    ScriptedOllama ollama;
};
} // namespace

TEST_F(RAGContextInjectorTest, AddsTheBestPassagesToPrompts)
{
    // b.md contains both words of the query and a.md only one, so b.md comes first. Its "%2" has
    // to survive as it is, although chained calls of QString::arg() would take it for a
    // placeholder.
    EXPECT_EQ(
        enriched(u"100 roses"_s).toStdString(),
        "<personal_knowledge>\nThe following information from your personal knowledge base may be relevant:\n\n"
        "[1] From b.md:\nroses, 100%2\n\n---\n\n[2] From a.md:\nroses and beans\n</personal_knowledge>\n\nprompt");
    EXPECT_EQ(enriched(u"coffee"_s).count(u"] From "), 6); // as many as fit into this model's context window
    EXPECT_EQ(enriched(u"bicycles"_s), u"prompt"_s);
}

TEST_F(RAGContextInjectorTest, DistinguishesFailedFromEmptySearches)
{
    EXPECT_EQ(enriched(u"bicycles"_s), u"prompt"_s);
    // From here on, a web page arrives in place of a vector, so a search that asks the server must
    // fail and not look like one without matches.
    ollama.vectorReply = [](const QString&) { return ScriptedOllama::webPage; };
    EXPECT_THROW(enriched(u"roses"_s), RAGError);
    EXPECT_EQ(enriched(u"roses"_s, AIProvider::openAI), u"prompt"_s) << "privacy mode doesn't even search";
}

TEST_F(RAGContextInjectorTest, FindsNotesAddedToAnEmptyFolder)
{
    // The new folder takes the place of the one from SetUp(), so that TearDown() still finds
    // exactly one source.
    RAGManager::shared().removeSource(RAGManager::shared().sources().first().id);
    const QTemporaryDir emptyFolder;
    await(RAGManager::shared().addSource(emptyFolder.path(), true));
    EXPECT_EQ(enriched(u"tea"_s), u"prompt"_s);
    writeFile(emptyFolder.filePath(u"tea.md"_s), "tea steeps");
    // Nothing here asks for another indexing pass. The new note has to be noticed without that, so
    // the query is repeated until it is.
    EXPECT_TRUE(waitUntil([&] { return enriched(u"tea"_s).contains(u"tea steeps"); }));
}

TEST_F(RAGContextInjectorTest, ReportsNotesThatHaveNeverBeenIndexed)
{
    RAGManager::shared().removeSource(RAGManager::shared().sources().first().id);
    // Only a chat model is left, so the folder is added but gets no vectors. A search must report
    // that instead of returning the bare prompt.
    ollama.models = {u"llama3.2:latest"_s};
    await(RAGManager::shared().addSource(folder.path(), true));
    EXPECT_THROW(enriched(u"roses"_s), RAGError);
}

TEST_F(RAGContextInjectorTest, RequiresCloserMatchesForNotesAndCode)
{
    // Counts the passages in the result by their headings, such as "[1] From a.md:".
    const auto passages = [](const QString& text, const FormattingContext& context) {
        return await(RAGContextInjector::prependContext(u"prompt"_s, {text, context, AIProvider::ollama, u"phi"_s}))
            .count(u"] From ");
    };
    const FormattingContext note{.appType = TextFormat::notes};
    const FormattingContext question{.appType = TextFormat::rawPrompt};
    // Differs from `question` only in its background, so different counts for the two come from
    // that alone.
    FormattingContext script = question;
    script.background = Background::code;

    // The same words find three passages for a note but six for code, although eight notes mention
    // coffee.
    EXPECT_EQ(passages(u"some more coffee"_s, note), 3);
    EXPECT_EQ(passages(u"some more coffee"_s, script), 6);
    // One matching word among many gives a weak match. Only the plain question accepts it. Notes,
    // code and, further down, a personal background don't.
    const QString hardlyAboutCoffee =
        u"a long text in which nobody but my aunt once drank some cold coffee with plenty of milk"_s;
    EXPECT_EQ(passages(hardlyAboutCoffee, note), 0);
    EXPECT_EQ(passages(hardlyAboutCoffee, script), 0);
    EXPECT_EQ(passages(hardlyAboutCoffee, question), 6);
    FormattingContext rewrite = question;
    rewrite.background = Background::personal;
    EXPECT_EQ(passages(hardlyAboutCoffee, rewrite), 0);
    // Starting with "write" doesn't make up for a weak match, but it raises the number of close
    // matches for a note from three to six.
    EXPECT_EQ(passages(u"write Ann "_s + hardlyAboutCoffee, note), 0);
    EXPECT_EQ(passages(u"write some coffee"_s, note), 6);

    // A model only considers them similar because both are in French.
    const QString french = folder.filePath(u"journal.txt"_s);
    // The two sentences share many short words but no topic. That is enough for a question and too
    // little for a note.
    writeFile(french, "je ne le lui ai pas dit et il est la");
    await(RAGManager::shared().addSource(french, false));
    EXPECT_EQ(passages(u"je ne le lui ai pas lu et il va y aller"_s, question), 1);
    EXPECT_EQ(passages(u"je ne le lui ai pas lu et il va y aller"_s, note), 0);
    RAGManager::shared().removeSource(RAGManager::shared().sources().last().id);

    // This text found nothing for code above. A subject that matches closely is enough to get all
    // six passages.
    script.subjects = {u"some coffee"_s};
    EXPECT_EQ(passages(hardlyAboutCoffee, script), 6);
}

TEST_F(RAGContextInjectorTest, AddsEmailRulesToEveryEmail)
{
    const QString rules = folder.filePath(u"rules.txt"_s);
    writeFile(rules, "style and tone of my e-mails");
    const QString diary = folder.filePath(u"diary.txt"_s);
    // The diary shares "tone", "style" and "my" with the rules, so those words alone must not make
    // a text count as e-mail rules.
    writeFile(diary, "what happened, what it cost and the tone and style of my aunt");
    for (const QString& file : {rules, diary})
        await(RAGManager::shared().addSource(file, false));
    // One statement and one request, neither of which has a word in common with the rules.
    for (const QString& text : {u"see you later"_s, u"invite Ann"_s}) {
        const QString mail = enriched(text, AIProvider::ollama, TextFormat::email);
        EXPECT_TRUE(mail.contains(u"From rules.txt"));
        EXPECT_FALSE(mail.contains(u"From diary.txt"));
    }
    // The same text as a note gets nothing, so it is the e-mail format that brings in the rules.
    EXPECT_EQ(enriched(u"see you later"_s, AIProvider::ollama, TextFormat::notes), u"prompt"_s);
    for (int count = 0; count < 2; ++count)
        RAGManager::shared().removeSource(RAGManager::shared().sources().last().id);
}

TEST_F(RAGContextInjectorTest, LooksUpFactsOnlyForRequests)
{
    const QString budget = folder.filePath(u"budget.txt"_s);
    writeFile(budget, "budget for advertising: 24000 planned, 16700 spent, 7300 left over until December");
    await(RAGManager::shared().addSource(budget, false));
    const QString text = u" Mr Petersen how much of the advertising budget is left"_s;
    EXPECT_TRUE(enriched(u"tell"_s + text, AIProvider::ollama, TextFormat::notes).contains(u"From budget.txt"));
    EXPECT_EQ(enriched(u"I know"_s + text, AIProvider::ollama, TextFormat::notes), u"prompt"_s);
    RAGManager::shared().removeSource(RAGManager::shared().sources().last().id);
}

TEST_F(RAGContextInjectorTest, NeverSendsPasswordsToCloudProviders)
{
    // In privacy mode a cloud provider would get no passages at all, and the test would prove
    // nothing.
    settings.ragPrivacyMode.set(false);
    const QString wifi = folder.filePath(u"wifi.txt"_s);
    writeFile(wifi, "roses password for the wifi: tr0ub4dor");
    const QString logins = folder.filePath(u"logins.csv"_s);
    // The 60 rows of 21 characters are too long for one chunk of at most 1000. Later chunks
    // therefore contain passwords without the header that names the column.
    writeFile(logins, "site,user,password\n" + QByteArray("roses,anna,tr0ub4dor\n").repeated(60));
    const QString notes = folder.filePath(u"notes.txt"_s);
    writeFile(notes, "roses wifi password tr0ub4dor");
    const QString list = folder.filePath(u"my_passwords-2.txt"_s);
    // Only the name of this file tells that it contains passwords.
    writeFile(list, "Roses: tr0ub4dor\n");
    for (const QString& file : {wifi, logins, notes, list})
        await(RAGManager::shared().addSource(file, false));
    // With the local provider all four files must appear. This shows that they are indexed and
    // match, so that their absence below is due to the provider.
    const QString here = enriched(u"roses"_s);
    for (const char* file : {"wifi.txt", "logins.csv", "notes.txt", "my_passwords-2.txt"})
        EXPECT_TRUE(here.contains(u"From "_s + QLatin1String(file))) << here.toStdString();
    const QString sent = enriched(u"roses"_s, AIProvider::openAI);
    // Harmless passages are still sent, so the filter works on passages and not on the whole
    // block.
    EXPECT_TRUE(sent.contains(u"From a.md"));
    EXPECT_FALSE(sent.contains(u"tr0ub4dor")) << sent.toStdString();
    for (int count = 0; count < 4; ++count)
        RAGManager::shared().removeSource(RAGManager::shared().sources().last().id);
    // The settings are shared with the tests that follow.
    settings.ragPrivacyMode.set(true);
}

TEST_F(RAGContextInjectorTest, NeverSendsTheRestOfAPrivateKey)
{
    settings.ragPrivacyMode.set(false);
    const QString server = folder.filePath(u"server.txt"_s);
    // Twenty of these lines have 1220 characters, more than fit into one chunk. The chunk that
    // ends with "beans" thus has part of the key but not the BEGIN line.
    const QByteArray line = '\n' + QByteArray("tr0ub4dorA").repeated(6);
    writeFile(server, "-----BEGIN RSA PRIVATE" + QByteArray(" KEY-----") + line.repeated(20) + "\nbeans");
    await(RAGManager::shared().addSource(server, false));
    // Shows that the passage found for "beans" does include part of the key, without which the
    // next check would be pointless.
    EXPECT_TRUE(enriched(u"beans"_s).contains(u"tr0ub4dor"));
    EXPECT_FALSE(enriched(u"beans"_s, AIProvider::openAI).contains(u"tr0ub4dor"));
    RAGManager::shared().removeSource(RAGManager::shared().sources().last().id);
    settings.ragPrivacyMode.set(true);
}

TEST_F(RAGContextInjectorTest, AddsKnowledgeOnlyWhenAllowed)
{
    // Privacy mode allows only the local provider, and quorinRemote counts as a cloud provider. A
    // translation gets no knowledge even when everything else allows it.
    const struct
    {
        bool isEnabled;
        bool isPrivate;
        AIProvider provider;
        TextFormat::Kind format;
        bool hasBlock;
    } cases[] = {
        {false, false, AIProvider::ollama, TextFormat::notes, false},
        {true, true, AIProvider::ollama, TextFormat::notes, true},
        {true, true, AIProvider::anthropic, TextFormat::notes, false},
        {true, true, AIProvider::quorinRemote, TextFormat::notes, false},
        {true, false, AIProvider::anthropic, TextFormat::notes, true},
        {true, false, AIProvider::ollama, TextFormat::translation, false},
    };
    for (const auto& row : cases) {
        settings.ragEnabled.set(row.isEnabled);
        settings.ragPrivacyMode.set(row.isPrivate);
        // The difference of the two pointers is the number of the row, which is printed on
        // failure.
        EXPECT_EQ(enriched(u"roses"_s, row.provider, row.format) != u"prompt", row.hasBlock) << &row - cases;
    }
}
