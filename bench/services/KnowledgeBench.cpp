/*
 * Times the knowledge index at searching, saving, loading and indexing, and sets each figure
 * beside a plain loop, QJsonDocument or bare HTTP requests doing comparable work. The printed
 * ratio is own time divided by the baseline's, so a value above 1 means that the knowledge code
 * took longer. Data is made up from a fixed random sequence and repeated letters, and a local HTTP
 * server takes the place of Ollama. `main` measures the file first, because its memory figures
 * come from the peak of the whole process, which the larger search index would otherwise have
 * raised already.
 */
#include "ai/backends/ollama/OllamaServer.h"
#include "base/Files.h"
#include "base/Json.h"
#include "BenchApplication.h"
#include "config/Settings.h"
#include "knowledge/index/RAGIndexFile.h"
#include "knowledge/RAGManager.h"
#include "support/Await.h"
#include "support/HttpServer.h"
#include "Timing.h"

#include <numeric>
#include <QDir>
#include <QElapsedTimer>
#include <QJsonArray>
#include <QJsonDocument>
#include <random>
#include <sys/resource.h>

using namespace Qt::StringLiterals;

// Searching, saving, reading, and indexing, each compared with the simplest way to do the same.
namespace {
constexpr int dimension = 768;
constexpr int chunksOfAFile = 10;
const QString passage = QString(700, u'a');

std::vector<double> randomVector()
{
    // The generator has its default seed and lives on between calls, so successive vectors differ
    // while each run of the program gets the same ones.
    static std::mt19937 random;
    std::vector<double> values(dimension);
    std::ranges::generate(values, [] { return std::uniform_real_distribution<float>(-1, 1)(random); });
    return values;
}

// Makes one block for every ten chunks, as if each block were a file. The division drops a
// remainder: 10,000 chunks give 1,000 blocks, while 10,005 would give the same.
QList<ChunkBlock> randomBlocks(int chunks, const QUuid& sourceId)
{
    QList<ChunkBlock> blocks;
    for (int file = 0; file < chunks / chunksOfAFile; ++file) {
        std::vector<RAGChunk> block;
        // The content is built anew for each chunk, because copies of `passage` would share one
        // buffer and the memory figures would hardly show the text.
        for (int chunk = 0; chunk < chunksOfAFile; ++chunk)
            block.push_back({.sourceId = sourceId,
                             .sourcePath = QString::number(file),
                             .content = QString(passage.size(), u'a'),
                             .embedding = Embedding(randomVector())});
        blocks.append(blockOf(std::move(block)));
    }
    return blocks;
}

// Takes the fastest run, since disturbances from outside can only add time. The work runs once
// even if `runs` is 0 or 1.
double bestOf(int runs, const std::function<void()>& work)
{
    double best = seconds(work);
    while (--runs > 0)
        best = std::min(best, seconds(work));
    return best;
}

void report(const char* what, double ours, const char* other, double theirs)
{
    std::printf("%-10s %.3f s, %s %.3f s: %.2f times\n", what, ours, other, theirs, ours / theirs);
}

// Linux gives `ru_maxrss` in kilobytes. It's a high-water mark that never falls, so the difference
// of two readings shows only growth beyond the earlier peak, not memory that was freed and used
// again.
long peakMegabytes()
{
    rusage usage{};
    getrusage(RUSAGE_SELF, &usage);
    return usage.ru_maxrss / 1024;
}

void measureFile(const QString& path)
{
    RAGVectorStore store(path);
    await(store.load());
    const RAGSource source;
    store.addSource(source);
    const long empty = peakMegabytes();
    store.replaceChunks(source.id, {randomBlocks(10'000, source.id), 1}, {u"nomic-embed-text"_s, dimension});
    const long filled = peakMegabytes();

    // A timer that is due every millisecond shows how long the event loop was held up: `restart`
    // returns the time since the last tick and starts the next measurement at once. An undisturbed
    // loop therefore shows about 1 ms, not 0.
    qint64 longestGap = 0;
    QElapsedTimer gap;
    QTimer pulse;
    pulse.callOnTimeout([&] { longestGap = std::max(longestGap, gap.restart()); });
    gap.start();
    pulse.start(1);
    const double saving = seconds([&] { await(store.flush()); });
    const long saved = peakMegabytes();
    // A second store loads the file that the first has just written, so the flush has to be
    // complete before this.
    RAGVectorStore second(path);
    const double reading = seconds([&] { await(second.load()); });
    pulse.stop();
    // The second store keeps an index of its own, so its size is taken off the growth while
    // reading. With peaks of 50 MB empty, 150 filled, 170 saved and 290 at the end, the index has
    // 100 MB, saving needs 20 more, and reading 290 - 170 - 100 = 20.
    std::printf("index %ld MB; beyond it %ld MB to save, %ld MB to read; longest gap of the event loop %lld ms\n",
                filled - empty, saved - filled, peakMegabytes() - saved - (filled - empty), longestGap);

    // Declared outside the timed work because the document parsed by the reading test is what the
    // saving test writes. That replaces the index file, so nothing may load it afterwards.
    QJsonDocument document;
    report("reading", reading, "QJsonDocument", seconds([&] { document = QJsonDocument::fromJson(readFile(path)); }));
    report("saving", saving, "QJsonDocument", seconds([&] { writeFile(path, document.toJson()); }));
}

void measureSearch()
{
    const RAGIndex index{.blocks = randomBlocks(100'000, {}), .embeddingDimension = dimension};
    const Embedding query(randomVector());
    // Being volatile, the sum has to be stored for each chunk, which keeps the compiler from
    // dropping the loop that reads the vectors.
    volatile double sum = 0;
    const auto readOnce = [&] {
        for (const ChunkBlock& block : index.blocks) {
            for (const RAGChunk& chunk : *block)
                sum = std::reduce(chunk.embedding.values().begin(), chunk.embedding.values().end(), 0.0);
        }
    };
    report("search", bestOf(5, [&] { index.search(query, 15); }), "reading the vectors", bestOf(5, readOnce));
}

// Sends the requests one after another, each awaited before the next. The URL is taken by value so
// that the coroutine owns it while it's suspended.
Task<> bareRequests(QString url, bool areAnswersParsed)
{
    const QJsonObject question{{u"model"_s, u"nomic-embed-text"_s}, {u"prompt"_s, passage}};
    for (int chunk = 0; chunk < 10'000; ++chunk) {
        const HttpResponse answer = co_await Http::fetch(OllamaServer::request(url, u"/api/embeddings"_s, question));
        if (areAnswersParsed)
            QJsonDocument::fromJson(answer.body);
    }
}

void measureIndexing(const QString& folder)
{
    QJsonArray numbers;
    std::ranges::copy(randomVector(), std::back_inserter(numbers));
    HttpServer server;
    server.answer("/api/tags", R"({"models": [{"name": "nomic-embed-text:latest"}]})");
    // Each request gets the same embedding, which has as many numbers as `dimension`, so the
    // replies are as long as those for real vectors of that size.
    server.answer("/api/embeddings", Json::compact(QJsonObject{{u"embedding"_s, numbers}}));
    // Has to be set before the manager below sends its requests, or they would go to another
    // address.
    Settings::shared().ollamaBaseURL.set(server.url());
    // Writes 1,000 files of 600 * 10 + 150 = 6,150 bytes each. The chunk count printed at the end
    // shows whether they were split into the 10,000 chunks that the bare requests stand for.
    for (int file = 0; file < 10'000 / chunksOfAFile; ++file)
        writeFile(u"%1/%2.md"_s.arg(folder).arg(file), QByteArray(600 * chunksOfAFile + 150, 'a'));

    const double bare = seconds([&] { await(bareRequests(server.url(), false)); });
    const double parsed = seconds([&] { await(bareRequests(server.url(), true)); });
    RAGManager manager(folder + u".json"_s);
    const double indexing = seconds([&] { await(manager.addSource(folder, true)); });
    report("indexing", indexing, "bare requests", bare);
    report("indexing", indexing, "requests with their answers parsed", parsed);
    std::printf("           of %lld chunks\n", manager.totalChunkCount());
    // Shuts down while the event loop still runs and the server still exists. The server was
    // declared first, so it also outlives the manager.
    await(manager.shutDown());
}
} // namespace

int main(int argc, char* argv[])
{
    const BenchApplication application(argc, argv);
    measureFile(QDir::home().filePath(u"index.json"_s));
    measureSearch();
    measureIndexing(QDir::home().filePath(u"notes"_s));
}
