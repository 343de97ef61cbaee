/*
 * Checks the JSON index file and the store that works on it. File tests start from one sample
 * document, replace pieces of its bytes, write the result to a temporary folder and read it back,
 * either through RAGIndexFile or through the store. Store tests await load() before they add a
 * source and flush() before they read the saved index. The last test needs no file: it ranks
 * chunks of an index built in memory.
 */
#include "knowledge/index/RAGVectorStore.h"

#include "base/Files.h"
#include "knowledge/index/RAGIndexFile.h"
#include "knowledge/RAGError.h"
#include "support/Await.h"
#include "support/FullDisk.h"

#include <gtest/gtest.h>
#include <QTemporaryDir>

using namespace Qt::StringLiterals;

namespace {

// Keys are in alphabetical order and 0.3 is the shortest text for its float, because the write
// test compares its output with this text. Tests also search it for exact pieces, spaces included,
// and a piece that isn't found is silently left unreplaced.
const QByteArray sample = R"({"chunks": [{"content": "Grüße\n\"Anna\"", "embedding": [0.3, 3.4028235e+38],
    "endOffset": 12, "fileChanged": 1767322800123, "fileName": "a.md", "id": "0A000000-0000-4000-8000-000000000001",
    "sourceId": "0B000000-0000-4000-8000-000000000002", "sourcePath": "/notes/a.md", "startOffset": 0}],
  "configuration": {"isEnabled": false, "privacyMode": true, "sources": [{"chunkCount": 1,
    "dateAdded": "2026-01-02T03:04:05Z", "id": "0B000000-0000-4000-8000-000000000002", "isDirectory": true,
    "lastIndexedDate": "2026-01-02T03:04:06Z", "path": "/notes", "status": "indexing"}]},
  "embeddingDimension": 2, "embeddingModel": "all-minilm", "lastModified": "2026-01-02T03:04:07Z", "version": 1})";

// Line breaks and indentation become single spaces first, then all spaces go, including those
// within strings. Two texts that differ only in spaces inside a string would therefore count as
// equal.
QByteArray withoutSpace(const QByteArray& text)
{
    return text.simplified().replace(" ", "");
}

class RAGVectorStoreTest : public testing::Test
{
protected:
    // Each member is built from the one above, so this order must stay. The folder is deleted
    // last, after the store is gone.
    const QTemporaryDir folder;
    const QString path = folder.filePath(u"rag-index.json"_s);
    RAGVectorStore store{path};
};

} // namespace

TEST_F(RAGVectorStoreTest, WritesTheFormatItReads)
{
    // Earlier versions used 64 bits for each number.
    writeFile(path, QByteArray(sample)
                        .replace("0.3, 3.4028235e+38", "0.30000001192092896, 1e300")
                        .replace(R"("version")", R"("later": {"chunks": [{"embedding": [1]}]}, "version")")
                        .replace(R"("isDirectory")", R"("errorMessage": null, "isDirectory")"));
    // Reading narrows 0.30000001192092896 to the float written as 0.3 and caps 1e300 at the
    // largest float, 3.4028235e+38. The unknown "later" member and the null message disappear, and
    // the "chunks" inside "later" must not be taken for the index's own.
    RAGIndexFile::write(path, RAGIndexFile::read(path));
    EXPECT_EQ(withoutSpace(readFile(path)).toStdString(), withoutSpace(sample).toStdString());
    EXPECT_FALSE(QFile::permissions(path) & QFile::ReadOther);
}

TEST_F(RAGVectorStoreTest, RejectsDamagedFiles)
{
    // Each pair is a text to find and its replacement; where the first is the sample itself, the
    // whole file is replaced. The brackets test very deep nesting.
    const std::pair<QByteArray, QByteArray> flaws[] = {
        {sample, "{}"},
        {sample, sample.first(200)},
        {sample, QByteArray(100'000, '[')},
        {R"("chunkCount": 1,)", ""},
        {R"("indexing")", R"("done")"},
        {"2026-01-02T03:04:05Z", "yesterday"},
        {"3.4028235e+38", R"("x")"},
        {R"("endOffset": 12)", R"("endOffset": 1.5)"},
        {R"("chunks": [)", R"("chunks": [7, )"},
    };
    for (const auto& [good, bad] : flaws) {
        writeFile(path, QByteArray(sample).replace(good, bad));
        EXPECT_THROW(RAGIndexFile::read(path), RAGError) << bad.left(40).toStdString();
    }
}

TEST_F(RAGVectorStoreTest, MarksInterruptedIndexingAsPending)
{
    writeFile(path, QByteArray(sample).replace(R"("fileChanged": 1767322800123,)", "")); // as in earlier versions
    await(store.load());
    // The file says "indexing", but no indexing survives a restart, so loading turns the status
    // into pending and keeps the chunks already there.
    EXPECT_EQ(store.index().configuration.sources.at(0).status, RAGSourceStatus::pending);
    EXPECT_EQ(chunkCount(store.index().blocks), 1);
}

TEST_F(RAGVectorStoreTest, BacksUpDamagedFilesBeforeSaving)
{
    writeFile(path, sample.first(200));
    await(store.load());
    store.addSource({.path = u"/new"_s});
    // Nothing has called flush() yet, so adding a source must start a save by itself, and that
    // save must first put the damaged file aside.
    ASSERT_TRUE(waitUntil([&] { return QFile::exists(path + u".damaged"_s); }));
    await(store.flush());
    EXPECT_EQ(readFile(path + u".damaged"_s), sample.first(200));
    EXPECT_EQ(RAGIndexFile::read(path).configuration.sources.at(0).path, u"/new"_s);
}

TEST_F(RAGVectorStoreTest, LosesNothingOnAFullDisk)
{
    writeFile(path, sample);
    await(store.load());
    store.addSource({.path = u"/new"_s});
    {
        // The disk is full only within this block. The flush must neither throw nor touch the old
        // file.
        const FullDisk disk(100);
        await(store.flush());
    }
    EXPECT_EQ(readFile(path), sample);
    // No change was made since the failed save, so this flush writes the new source only if the
    // failure left it marked as unsaved.
    await(store.flush());
    EXPECT_EQ(RAGIndexFile::read(path).configuration.sources.size(), 2);
}

TEST_F(RAGVectorStoreTest, RanksChunksBySimilarity)
{
    const auto chunk = [](const char* name, std::vector<double> values) {
        return RAGChunk{.content = QLatin1String(name), .embedding = Embedding(std::move(values))};
    };
    const RAGIndex index{.blocks = {blockOf({chunk("zero", {0, 0}), chunk("long", {90, 90}), chunk("first", {1, 0})}),
                                    blockOf({chunk("away", {-1, 0}), chunk("second", {4, 0}), chunk("odd", {1})})},
                         .embeddingDimension = 2};
    const auto found = [&](std::vector<double> query, int count) {
        QStringList names;
        for (const ScoredChunk& result : index.search(Embedding(std::move(query)), count))
            names << result.chunk->content;
        return names.join(u' ').toStdString();
    };
    // Direction counts, not length: "first" and "second" both score 1 and keep their order in the
    // index, "long" scores about 0.71 despite its large values, and "away" scores -1. A chunk of
    // zeros or of the wrong dimension ranks as 0, between these.
    EXPECT_EQ(found({2, 0}, 9), "first second long zero odd away");
    EXPECT_EQ(found({2, 0}, 2), "first second");
    EXPECT_EQ(found({2, 0}, 0), "");
    // Three values don't fit an index of dimension 2, so nothing is found.
    EXPECT_EQ(found({2, 0, 0}, 9), "");
}
