/*
 * Runs the manager, and in three tests an IndexingPass alone, on files in a temporary folder and a
 * scripted Ollama server. Files become chunks with vectors, which the manager saves in index.json
 * and restart() hands to a new manager. Tests judge the outcome by states(), by knows() and by the
 * requests that the server has recorded. Many replace vectorReply, not only to choose the answer
 * but also to change files or start quitting in the middle of a pass.
 */
#include "knowledge/RAGManager.h"

#include "base/Files.h"
#include "config/Settings.h"
#include "knowledge/RAGError.h"
#include "support/Await.h"
#include "support/ScriptedOllama.h"

#include <gtest/gtest.h>
#include <QTemporaryDir>

using namespace Qt::StringLiterals;

namespace {
class RAGManagerTest : public testing::Test
{
protected:
    // The manager already exists when this body runs, because members are initialized first. It
    // therefore has to read the URL when it needs it and not when it is created.
    RAGManagerTest()
    {
        Settings::shared().ollamaBaseURL.set(ollama.server.url());
        writeFile(path("garden/beans.md"), "beans climb");
        writeFile(path("garden/roses.md"), "roses bloom");
        writeFile(path("bread.txt"), "bread rises");
    }

    // Lets running work finish while the manager, the server and the files still exist.
    void TearDown() override { await(manager->shutDown()); }

    QString path(const char* name) const { return folder.filePath(QLatin1String(name)); }
    Task<> add(const char* name) { return manager->addSource(path(name), QFileInfo(path(name)).isDir()); }

    // The old manager must have finished with index.json before another one uses the same file.
    void restart()
    {
        await(manager->shutDown());
        manager.emplace(path("index.json"), 1ms);
    }

    // Searches for the word itself. Finding no passage at all counts as not knowing it.
    bool knows(const QString& word)
    {
        return await(manager->retrieveContext({word}, u"phi"_s)).value_or(QString()).contains(word);
    }

    /// The number of passages for every indexed source. For others, the state or error.
    std::string states() const
    {
        QStringList states;
        for (const RAGSource& source : manager->sources())
            states << (source.status == RAGSourceStatus::indexed
                           ? QString::number(source.chunkCount)
                           : source.errorMessage.value_or(ragSourceStatusNames[int(source.status)].toString()));
        // Without the path of the folder, which differs in each run, errors read like "File not
        // found: /bread.txt".
        return states.join(u", ").remove(folder.path()).toStdString();
    }

    const QTemporaryDir folder;
    ScriptedOllama ollama;
    // Optional so that restart() can replace it, and declared last so that it is destroyed before
    // the server and the folder.
    std::optional<RAGManager> manager{std::in_place, path("index.json"), 1ms};
};
} // namespace

TEST_F(RAGManagerTest, IndexesSourcesOnceAndRestoresThem)
{
    // All three are started before the first is awaited. Adding the garden twice must still give
    // one source.
    std::array passes{add("garden"), add("bread.txt"), add("garden")};
    for (Task<>& pass : passes)
        await(std::move(pass));
    EXPECT_EQ(states(), "2, 1");

    // The new manager knows nothing yet. A source added this early must join those stored in
    // index.json and not replace them.
    restart();
    writeFile(path("tea.txt"), "tea steeps");
    await(add("tea.txt")); // before the index is loaded
    EXPECT_EQ(states(), "2, 1, 1");
    EXPECT_TRUE(knows(u"roses"_s));
}

TEST_F(RAGManagerTest, IndexesAndQuotesDuplicatesOnce)
{
    writeFile(path("garden/copy.md"), "roses bloom");
    await(add("garden"));
    // The same text now exists in two files, one of which also belongs to two sources. It needs
    // just one vector and is quoted once.
    await(add("garden/roses.md"));
    EXPECT_EQ(await(manager->retrieveContext({u"roses"_s}, {})).value().count(u"roses bloom"), 1);
    EXPECT_EQ(ollama.sent("/api/embeddings", u"prompt").count(u"roses bloom"), 1);
}

TEST_F(RAGManagerTest, PreservesTheIndexWhenOllamaFails)
{
    const std::string gone = "Ollama is not available for embeddings";
    // `texts` is a pattern for the texts that get the bad answer. "test" isn't in any file: the
    // manager sends it by itself. If that one fails, or if the server stops answering, Ollama
    // counts as unavailable. If only the chunks are refused, the source gets an error of its own.
    const struct
    {
        const char* name;
        QString texts;
        QByteArray answer;
        std::string state;
    } cases[] = {
        {"no vector at all", u"test"_s, ScriptedOllama::refusal, gone},
        {"stops responding while indexing", u"roses"_s, ScriptedOllama::webPage, gone},
        {"refuses every chunk", u"beans|roses"_s, ScriptedOllama::refusal, "Failed to generate embedding"},
        {"vectors with a different length", u"beans|roses"_s, R"({"embedding": [1]})", "Failed to generate embedding"},
    };
    await(add("garden"));
    for (const auto& failure : cases) {
        for (const QByteArray writeTree : {"beans", "roses"}) // new text, so that the model is asked
            writeFile(path("garden/" + writeTree + ".md"), writeTree + ' ' + failure.name);
        ollama.vectorReply = [&](const QString& text) {
            return text.contains(QRegularExpression(failure.texts)) ? failure.answer : QByteArray();
        };
        await(manager->reindexAll());
        EXPECT_EQ(states(), failure.state) << failure.name;
        // The two chunks from the first pass must survive every failure, although the files have
        // changed since then.
        EXPECT_EQ(manager->totalChunkCount(), 2) << failure.name;
    }
}

TEST_F(RAGManagerTest, SkipsTextTheModelRefuses)
{
    // In the first pass only the text about roses is refused, so the other chunk is kept and the
    // source counts as indexed. In the second pass that refusal makes the model refuse everything
    // after it. Only another request can tell the two situations apart.
    bool refusesAll = false;
    bool modelGoes = false;
    ollama.vectorReply = [&](const QString& text) {
        refusesAll |= modelGoes && text.contains(u"roses");
        return QByteArray(refusesAll || text.contains(u"roses") ? ScriptedOllama::refusal : "");
    };
    await(add("garden"));
    EXPECT_EQ(states(), "1");
    modelGoes = true;
    await(manager->reindexAll());
    EXPECT_EQ(states(), "Ollama is not available for embeddings");
}

TEST_F(RAGManagerTest, ForgetsDeletedButNotUnreadableFiles)
{
    writeFile(path("garden/tulips.md"), "tulips fade");
    await(add("garden"));
    await(add("bread.txt"));
    QFile::remove(path("bread.txt"));
    // New text makes the next pass ask for a vector, which is when the reply below deletes
    // tulips.md, after the files have been listed.
    writeFile(path("garden/beans.md"), "beans wilt");
    // Not even root can read this one.
    QFile::remove(path("garden/roses.md"));
    QFile::link(u"/proc/self/mem"_s, path("garden/roses.md"));
    ollama.vectorReply = [&](const QString& text) {
        if (text.contains(u"beans"))
            QFile::remove(path("garden/tulips.md"));
        return QByteArray();
    };
    await(manager->reindexAll());
    // The 2 stands for the new text about beans and the old one about roses, which is kept because
    // its file exists but can't be read. Tulips and bread are forgotten because their files are
    // gone.
    EXPECT_EQ(states(), "2, File not found: /bread.txt");
    EXPECT_EQ(manager->totalChunkCount(), 2);
    EXPECT_TRUE(knows(u"roses"_s));
}

TEST_F(RAGManagerTest, ReindexingEmbedsOnlyChangedText)
{
    await(add("garden"));
    // Marks where the requests of the second pass begin.
    const qsizetype before = ollama.sent("/api/embeddings", u"prompt").size();
    writeFile(path("garden/roses.md"), "roses wilt");
    await(manager->reindexAll());
    QStringList sent = ollama.sent("/api/embeddings", u"prompt").sliced(before);
    // The manager sends this text by itself, so it says nothing about the files.
    sent.removeAll(u"test"_s);
    EXPECT_EQ(sent, QStringList{u"roses wilt"_s});
    EXPECT_EQ(states(), "2");
}

TEST_F(RAGManagerTest, FollowsChangedFiles)
{
    Settings::shared().ragEnabled.set(true);
    const auto follow = [this] { await(manager->indexChangedSources(patience)); };
    await(add("garden"));
    writeFile(path("garden/roses.md"), "roses wilt");
    follow();
    EXPECT_TRUE(knows(u"wilt"_s));
    EXPECT_FALSE(knows(u"bloom"_s));

    restart();
    // These changes happen while no index is loaded, so they can only be found by comparing the
    // files with what was stored.
    writeFile(path("garden/tulips.md"), "tulips fade");
    QFile::remove(path("garden/beans.md"));
    await(manager->prepare());
    // The check may still be running when prepare() returns.
    EXPECT_TRUE(waitUntil([this] { return manager->lastCheck().isValid(); }));
    EXPECT_TRUE(knows(u"tulips"_s));
    EXPECT_FALSE(knows(u"beans"_s));

    // A pass shows up as requests to the server, so an equal number afterwards means that none has
    // taken place.
    const qsizetype passes = ollama.server.requests().size();
    await(sleepFor(100ms)); // until the files may be compared again
    follow();
    EXPECT_EQ(ollama.server.requests().size(), passes) << "read files that haven't changed";
}

TEST_F(RAGManagerTest, FollowsFilesThatChangedWhileOllamaWasUnreachable)
{
    Settings::shared().ragEnabled.set(true);
    await(add("garden"));
    writeFile(path("garden/roses.md"), "roses wilt");
    // The first attempt can't reach a server. It must not mark the change as dealt with, or the
    // second attempt would find nothing to do.
    for (const QString& url : {u"http://127.0.0.1:1"_s, ollama.server.url()}) {
        Settings::shared().ollamaBaseURL.set(url);
        await(manager->indexChangedSources(patience));
    }
    EXPECT_TRUE(knows(u"wilt"_s));
}

TEST_F(RAGManagerTest, RemembersFilesOnUnpluggedDrives)
{
    await(add("garden"));
    await(add("bread.txt"));
    await(manager->shutDown());
    // As if the files were on a drive that has been unplugged since then.
    QByteArray index = readFile(path("index.json"));
    // Makes the stored mount point differ from the present one: "/" turns into "/media/stick/".
    // This is done between shutting down and restarting, so that no manager overwrites it.
    index.replace(R"("mountPoint": ")", R"("mountPoint": "/media/stick)");
    writeFile(path("index.json"), index);
    restart();
    QFile::remove(path("bread.txt"));
    for (const char* const writeTree : {"garden/beans.md", "garden/roses.md"})
        QFile::remove(path(writeTree)); // the mount point stays as an empty folder
    await(manager->reindexAll());
    // On the same drive, these files would count as deleted and their text would be forgotten.
    // Here the sources report an error but remain searchable.
    EXPECT_EQ(states(), "File not found: /garden, File not found: /bread.txt");
    EXPECT_TRUE(knows(u"roses"_s));
    EXPECT_TRUE(knows(u"bread"_s));
}

TEST_F(RAGManagerTest, MeasuresRelevanceAgainstNeutralText)
{
    // With some models, all texts have vectors that are half alike.
    ollama.vectorReply = [](const QString& text) -> QByteArray {
        return text.contains(u"bread") ? R"({"embedding": [1, 1]})" : R"({"embedding": [1, 0]})";
    };
    await(add("bread.txt"));
    EXPECT_TRUE(await(manager->retrieveContext({u"my bread"_s}, {})));
    EXPECT_FALSE(await(manager->retrieveContext({u"bicycles"_s}, {})));
}

TEST_F(RAGManagerTest, IgnoresMeaninglessPassages)
{
    // Because of rounding, the first vector's similarity to itself is slightly more than 1.
    ollama.vectorReply = [](const QString& text) -> QByteArray {
        return text == u"test" ? R"({"embedding": [1, 1, 1, 0]})" : R"({"embedding": [1, 0, 0, 1]})";
    };
    // This passage has the same vector as the neutral text, so it says nothing in particular. Its
    // similarity to the query is about 0.41, while that of the other two passages is 1.
    writeFile(path("garden/empty.md"), "test");
    await(add("garden"));
    const QString found = await(manager->retrieveContext({u"flowers"_s}, u"mixtral"_s)).value_or(QString());
    EXPECT_TRUE(found.contains(u"roses.md"));
    EXPECT_FALSE(found.contains(u"empty.md"));
}

TEST_F(RAGManagerTest, DropsWeakMatchesWithoutSharedNames)
{
    writeFile(path("notes/ferry.md"), "When does the ferry go to Skye? At nine, in May too");
    writeFile(path("notes/door.md"), "Door code 4471, the key hangs behind our shed");
    writeFile(path("notes/people.md"), "Joss, at pier by day, has no mail and a dog");
    await(add("notes"));
    const auto passages = [this](const QString& query) {
        return await(manager->retrieveContext({query}, u"mixtral"_s)).value_or(QString());
    };
    // The ferry note matches closely. The one about people matches weakly but shares the name Joss
    // with the query, which saves it. The door note is weak and has no such name in common.
    const QString found = passages(u"When does the ferry go to Skye, and is Joss on it"_s);
    EXPECT_TRUE(found.contains(u"ferry.md"));
    EXPECT_TRUE(found.contains(u"people.md"));
    EXPECT_FALSE(found.contains(u"door.md"));
    // Shows that the door note can be found, so its absence above is due to the query.
    EXPECT_TRUE(passages(u"the door code of my flat"_s).contains(u"door.md"));
}

TEST_F(RAGManagerTest, ReturnsMatchesForEveryQuery)
{
    writeFile(path("garden/rent.md"), "rent for May paid rent for June paid");
    writeFile(path("garden/cover.md"), "Anna stands in for Tim");
    await(add("garden"));
    const QString before = u"rent for May and rent for June paid"_s;
    const QString asked = u"who stands in for Tim"_s;
    // The first query contains both texts and is dominated by the rent, so the note about Tim
    // depends on the second query. The results are numbered as one list without repeating a
    // passage.
    const QString found =
        await(manager->retrieveContext({before + u'\n' + asked, asked}, u"phi"_s)).value_or(QString());
    EXPECT_TRUE(found.contains(u"[1] From rent.md"));
    EXPECT_TRUE(found.contains(u"[2] From cover.md"));
    EXPECT_EQ(found.count(u"] From "), 2);
}

TEST_F(RAGManagerTest, UpdatesThePathsOfMovedFiles)
{
    writeFile(path("copy/tea.txt"), "tea steeps");
    writeFile(path("salt.txt"), "salt melts");
    for (const char* name : {"garden", "salt.txt", "bread.txt", "copy"})
        await(add(name));
    // Renames the file on disk and returns the old and the new path for the hash.
    const auto move = [this](const char* from, const char* to) {
        QDir().rename(path(from), path(to));
        return std::pair(path(from), path(to));
    };
    QDir().mkdir(path("Food"));
    // Items in braces are evaluated from left to right, so bread.txt has moved away before
    // salt.txt takes its name. That path is both an old and a new one, so changing the paths one
    // after the other could mix up the two files.
    const QHash<QString, QString> newPaths{move("bread.txt", "Food/loaf.txt"), move("salt.txt", "bread.txt"),
                                           move("garden/beans.md", "garden/peas.md"),
                                           move("copy/tea.txt", "Food/tea.txt")};
    // The only file of this source is now in another folder, and its own folder is gone.
    QDir().rmdir(path("copy"));
    await(manager->updateMovedFiles(newPaths));
    EXPECT_TRUE(await(manager->retrieveContext({u"bread"_s}, {})).value().contains(u"From loaf.txt:"));

    await(manager->reindexAll());
    // Each source still finds its files when they are read again, so the stored paths of the
    // sources have changed as well.
    EXPECT_EQ(states(), "2, 1, 1, 1");
    for (const QString& word : {u"bread"_s, u"salt"_s, u"beans"_s, u"tea"_s})
        EXPECT_TRUE(knows(word)) << word.toStdString();
}

TEST_F(RAGManagerTest, ReportsNonTextFiles)
{
    writeFile(path("film.ts"), QByteArray(8, '\0'));
    // Awaiting this doesn't throw: the error ends up in the state of the source.
    await(add("film.ts"));
    EXPECT_EQ(states(), "Unsupported file type: Unable to read file encoding");
}

TEST_F(RAGManagerTest, RemovingASourceStopsItsIndexing)
{
    // Removes the source while its first file waits for a vector. The pass has to notice that
    // before it asks about the roses.
    ollama.vectorReply = [&](const QString& text) {
        if (text.contains(u"beans"))
            manager->removeSource(manager->sources().first().id);
        return QByteArray();
    };
    await(add("garden"));
    EXPECT_EQ(states(), "");
    EXPECT_EQ(manager->totalChunkCount(), 0);
    EXPECT_FALSE(ollama.sent("/api/embeddings", u"prompt").contains(u"roses bloom"));
}

TEST_F(RAGManagerTest, RemovedSourcesDoNotReturnAfterACrash)
{
    await(add("garden"));
    await(manager->shutDown());
    // The removal must reach index.json even after shutting down, because the second manager
    // learns about the sources from that file.
    manager->removeSource(manager->sources().first().id);
    workers().waitForDone(); // the event loop doesn't run anymore
    RAGManager restarted(path("index.json"));
    await(restarted.load());
    EXPECT_TRUE(restarted.sources().isEmpty());
}

TEST_F(RAGManagerTest, QuittingDuringIndexingLosesNothing)
{
    await(add("garden"));
    ollama.vectorReply = [&](const QString& text) {
        // Started without waiting, because the pass that is to be stopped is itself waiting for
        // this reply.
        if (text == u"roses wilt")
            start(manager->shutDown(), "quitting");
        return QByteArray();
    };
    writeFile(path("garden/roses.md"), "roses wilt");
    await(manager->reindexAll());
    restart();
    EXPECT_TRUE(knows(u"roses"_s));
    // The source is still marked as unfinished, so the changed text isn't taken for indexed.
    EXPECT_EQ(states(), "pending");
}

TEST_F(RAGManagerTest, ToleratesBriefOllamaOutages)
{
    // Only requests about roses lower the counter, because the left side is evaluated first. Three
    // of them fail and the fourth succeeds. The text about beans is sent once, so the pass repeats
    // a request and doesn't start over.
    int noResponse = 3;
    ollama.vectorReply = [&](const QString& text) {
        return QByteArray(text.contains(u"roses") && noResponse-- > 0 ? ScriptedOllama::webPage : "");
    };
    await(add("garden"));
    EXPECT_EQ(states(), "2");
    EXPECT_EQ(ollama.sent("/api/embeddings", u"prompt").count(u"beans climb"), 1);
}

TEST_F(RAGManagerTest, ResumesIndexingAfterARestart)
{
    Settings::shared().ragEnabled.set(true);
    // Long enough for many chunks, so that quitting at the last one interrupts the pass within a
    // file. roses.md comes after it and hasn't been sent by then.
    writeFile(path("garden/book.txt"), "page\n\n" + QByteArray(5000, 'x') + "\n\nthe end");
    ollama.vectorReply = [&](const QString& text) {
        if (text.endsWith(u"the end"))
            start(manager->shutDown(), "quitting");
        return QByteArray();
    };
    await(add("garden"));
    QStringList finished = ollama.sent("/api/embeddings", u"prompt");
    // The last request was being answered when the manager quit, so its vector may be lost and it
    // may be sent again.
    finished.removeLast();
    restart();
    ollama.vectorReply = [](const QString&) { return QByteArray(); };
    await(manager->prepare());
    EXPECT_TRUE(waitUntil([&] { return manager->sources().first().status == RAGSourceStatus::indexed; }));
    const QStringList sent = ollama.sent("/api/embeddings", u"prompt").sliced(finished.size());
    EXPECT_TRUE(sent.contains(u"roses bloom"));
    for (const QString& text : finished)
        EXPECT_FALSE(sent.contains(text) && text != u"test") << text.left(20).toStdString();
}

TEST_F(RAGManagerTest, SavesProgressWhileIndexing)
{
    QList<qsizetype> kept;
    // The interval of 0 ms lets the pass save after each file, so the callback sees first one
    // block and then two.
    const IndexingPass pass{.source = {.path = path("garden"), .isDirectory = true},
                            .files = RAGFileProcessor::discoverFiles(path("garden")),
                            .model = {u"nomic-embed-text"_s, 256},
                            .onProgress = [](IndexingProgress) {},
                            .save = [&](const QList<ChunkBlock>& finished) { kept << finished.size(); },
                            .saveInterval = 0ms};
    EXPECT_EQ(await(pass.run({})).blocks.size(), 2);
    EXPECT_EQ(kept, (QList<qsizetype>{1, 2}));
}

TEST_F(RAGManagerTest, OpensOnlyChangedFiles)
{
    const qint64 now = QDateTime::currentMSecsSinceEpoch();
    // The times of change are made up. This way the test decides which files look changed,
    // whatever the drive says.
    IndexingPass pass{.source = {.path = path("garden"), .isDirectory = true},
                      .files = {.textFiles = {{path("garden/beans.md"), 1}, {path("garden/roses.md"), 1}}},
                      .model = {u"nomic-embed-text"_s, 256},
                      .skipsUnchangedFiles = true,
                      .onProgress = [](IndexingProgress) {},
                      .save = [](const QList<ChunkBlock>&) {}};
    const auto read = [&] {
        QStringList texts;
        // Each pass gets the blocks of the one before as its stored chunks, as if they had come
        // from the index.
        for (const ChunkBlock& block : pass.storedChunks = await(pass.run({})).blocks)
            texts << block->front().content;
        return texts.join(u", ").toStdString();
    };
    EXPECT_EQ(read(), "beans climb, roses bloom");

    // The recorded time is still 1, so the pass keeps the old text and this one never turns up.
    writeFile(path("garden/beans.md"), "not opened");
    writeFile(path("garden/roses.md"), "roses wilt");
    pass.files.textFiles[1].changed = now;
    EXPECT_EQ(read(), "beans climb, roses wilt");

    writeFile(path("garden/roses.md"), "roses fade"); // so soon that a drive may store the same time again
    EXPECT_EQ(read(), "beans climb, roses fade");
}

TEST_F(RAGManagerTest, StopsBeforeTheMemoryIsFull)
{
    QList<ChunkBlock> kept;
    // Memory counts as low from the start but is only checked after two chunks. Both must be
    // handed to the callback before the error ends the pass.
    const IndexingPass pass{.source = {.path = path("garden"), .isDirectory = true},
                            .files = RAGFileProcessor::discoverFiles(path("garden")),
                            .model = {u"nomic-embed-text"_s, 256},
                            .onProgress = [](IndexingProgress) {},
                            .save = [&](const QList<ChunkBlock>& finished) { kept = finished; },
                            .memoryCheckInterval = 2,
                            .isMemoryLow = [] { return true; }};
    EXPECT_THROW(await(pass.run({})), RAGError);
    EXPECT_EQ(kept.size(), 2);
}

TEST_F(RAGManagerTest, KeepsTheChunksOfAFolderThatVanishesWhileItIsRead)
{
    Settings::shared().ragEnabled.set(true);
    await(add("garden"));
    for (const char* name : {"garden/beans.md", "garden/sage.md", "garden/thyme.md", "garden/tulips.md"})
        writeFile(path(name), QByteArray("new ") + name);
    // Moves the folder away after its files were listed. The remaining files then seem deleted,
    // but the pass has to recognize that the whole folder is gone and keep the old chunks.
    ollama.vectorReply = [&](const QString& text) {
        if (text.contains(u"beans"))
            QDir().rename(path("garden"), path("shed"));
        return QByteArray();
    };
    await(manager->indexChangedSources(patience));
    EXPECT_EQ(states(), "File not found: /garden");
    EXPECT_TRUE(knows(u"roses"_s));

    QDir().rename(path("shed"), path("garden"));
    // The five are the two old notes and the three new ones. The reply would move the folder away
    // again if it were asked about beans, so that vector has to be left over from the interrupted
    // pass.
    EXPECT_TRUE(waitUntil([this] {
        await(manager->indexChangedSources(patience));
        return states() == "5";
    })) << states();
}

TEST_F(RAGManagerTest, UsesTheSameEmbeddingModelUntilReindexed)
{
    // Useful right after knows(), when the last request was the one for the query.
    const auto lastModel = [&] { return ollama.sent("/api/embeddings", u"model").last().toStdString(); };
    ollama.models = {u"all-minilm:latest"_s};
    await(add("garden"));
    restart();
    // This model would be preferred in a new index. The stored vectors come from the other one and
    // can't be compared with its vectors, so both new files and queries stay with all-minilm until
    // reindexAll().
    ollama.models << u"nomic-embed-text:latest"_s;
    await(add("bread.txt"));
    EXPECT_TRUE(knows(u"roses"_s));
    EXPECT_EQ(lastModel(), "all-minilm");

    await(manager->reindexAll());
    EXPECT_TRUE(knows(u"roses"_s));
    EXPECT_EQ(lastModel(), "nomic-embed-text");
    EXPECT_EQ(states(), "2, 1");

    // Now the model that made the index is gone. An empty folder needs no vectors, so adding it
    // changes nothing for the others.
    ollama.models.removeLast();
    QDir().mkpath(path("empty"));
    await(add("empty"));
    EXPECT_EQ(states(), "2, 1, 0");
    await(add("garden/beans.md"));
    // With the remaining model, all four sources must end up indexed, which may take longer than
    // add() itself.
    EXPECT_TRUE(waitUntil([&] { return states() == "2, 1, 0, 1"; }));
}
