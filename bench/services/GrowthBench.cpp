// What Quorin's most frequent requests cost after years of use: with 5,000 notes, 50,000 emails, and 1,500 chats, and
// with twice as many. If a cost more than doubles, it grows faster than the data. To use other amounts, add a factor,
// such as 0.1.

#include "base/Files.h"
#include "BenchApplication.h"
#include "chat/SavedChats.h"
#include "config/Settings.h"
#include "knowledge/RAGManager.h"
#include "platform/linux/mail/Maildir.h"
#include "ProcessUse.h"
#include "SampleData.h"
#include "support/Await.h"
#include "support/HttpServer.h"
#include "support/ScriptedSecretStore.h"
#include "Timing.h"

#include <malloc.h>
#include <QDir>
#include <QTimer>
#include <random>

using namespace Qt::StringLiterals;

namespace {
/// What something costs in a home of one size, in the order in which it's printed.
using Costs = QList<std::pair<const char*, double>>;

double megabytesWritten()
{
    const QByteArray counters = readFile(u"/proc/self/io"_s);
    const QByteArray name = "write_bytes: ";
    return counters.mid(counters.indexOf(name) + name.size()).split('\n').first().toDouble() / 1e6;
}

/// How much more memory the process has after the work.
double megabytesFor(const std::function<void()>& work)
{
    malloc_trim(0); // or the work could use what is left over from before
    const double before = ProcessUse::of().ownMegabytes;
    work();
    return ProcessUse::of().ownMegabytes - before;
}

/// How long the event loop was blocked at most while the work was running.
double longestGap(const std::function<void()>& work)
{
    double longest = 0;
    auto last = Clock::now();
    QTimer pulse;
    const auto beat = [&] {
        const auto now = Clock::now();
        longest = std::max(longest, milliseconds(now - std::exchange(last, now)));
    };
    pulse.callOnTimeout(beat);
    pulse.start(1);
    work();
    beat();
    return longest;
}

/// An Ollama that answers immediately, so that only Quorin's own work is measured.
struct QuickOllama
{
    HttpServer server;

    QuickOllama()
    {
        server.answer("/api/tags", R"({"models": [{"name": "nomic-embed-text:latest"}]})");
        server.answer("/api/embeddings", [this](const HttpServer::Request&) {
            QByteArray numbers;
            for (int i = 0; i < 768; ++i)
                numbers += (i > 0 ? "," : "") + QByteArray::number(double(m_values(m_random)), 'g', 17);
            return R"({"embedding": [)" + numbers + "]}";
        });
    }

private:
    std::mt19937 m_random;
    std::uniform_real_distribution<float> m_values{-1, 1};
};

void writeNotes(const QString& folder, int begin, int end)
{
    for (int note = begin; note < end; ++note)
        writeFile(u"%1/%2/%3.md"_s.arg(folder).arg(note / 100).arg(note), SampleData::note(note));
}

Costs costsOfNotes(const QString& folder, const QString& indexPath)
{
    Costs costs;
    {
        RAGManager manager(indexPath);
        const double before = megabytesWritten();
        costs.emplace_back("reading new notes, s", seconds([&] {
                               await(manager.addSource(folder, true));
                               await(manager.indexChangedSources(1h));
                           }));
        await(manager.shutDown());
        costs.emplace_back("  written to the disk, MB", megabytesWritten() - before);
    }
    RAGManager manager(indexPath);
    double opening = 0;
    const double memory = megabytesFor([&] { opening = seconds([&] { await(manager.load()); }); });
    costs.emplace_back("opening the knowledge base, s", opening);
    costs.emplace_back("  memory, MB", memory);

    const auto ask = [&] {
        await(manager.indexChangedSources(1h));
        await(manager.retrieveContext({u"What did the bicycle cost?"_s}, u"llama3.2"_s));
    };
    const double unchanged = seconds(ask);
    costs.emplace_back("question, s", unchanged);
    await(sleepFor(std::chrono::milliseconds(int(4000 * unchanged)))); // until the files may be compared again
    const double before = megabytesWritten();
    writeFile(folder + u"/0/0.md"_s, SampleData::note(-int(manager.totalChunkCount())));
    costs.emplace_back("question after changing a note, s", seconds(ask));
    await(sleepFor(2s)); // by then, the index is being saved
    await(manager.shutDown());
    costs.emplace_back("  written to the disk, MB", megabytesWritten() - before);
    costs.emplace_back("  size of the index, MB", double(QFileInfo(indexPath).size()) / 1e6);
    return costs;
}

Costs costsOfEmails(const QString& folder)
{
    const Maildir maildir(folder);
    const auto list = [&](const MailQuery& query) { return seconds([&] { maildir.list(query, {}); }); };
    // After the first synchronization, all emails of many years count as delivered today.
    const MailQuery recent{.sender = u"Anna"_s, .since = QDateTime::fromSecsSinceEpoch(1'704'200'000)};
    list(recent); // otherwise, this would measure the disk
    return {{"the newest emails, s", list({.limit = 20, .textLength = 500})},
            {"recent emails from Anna, s", list(recent)}};
}

void writeChats(const QString& folder, KeychainManager& keychain, int begin, int end)
{
    ChatHistoryStore history(folder, keychain);
    for (int chat = begin; chat < end; ++chat)
        history.save(SampleData::chat(chat));
}

Costs costsOfChats(const QString& folder, KeychainManager& keychain)
{
    std::optional<ChatHistoryStore> history;
    double gap = 0;
    const auto open = [&] {
        history.emplace(folder, keychain);
        if (!history->isLoaded())
            await(happened(&*history, &SealedTable::changed, 1min));
        SavedChats(&*history).list();
    };
    const double memory = megabytesFor([&] { gap = longestGap(open); });
    return {{"opening the chat blocks the window for, ms", gap}, {"  memory, MB", memory}};
}
} // namespace

int main(int argc, char* argv[])
{
    const BenchApplication application(argc, argv);
    const double factor = argc > 1 ? std::atof(argv[1]) : 1;
    QuickOllama ollama;
    Settings::shared().ollamaBaseURL.set(ollama.server.url());
    Settings::shared().ragEnabled.set(true);
    ScriptedSecretStore secrets;
    KeychainManager keychain(secrets);
    const QDir home = QDir::home();
    for (const QString& folder : {u"mail"_s, u"chats"_s})
        home.mkpath(folder);

    std::array<Costs, 2> costs;
    for (int size = 0; size < 2; ++size) {
        const auto added = [&](int count) {
            return std::pair(int(factor * count * size), int(factor * count * (size + 1)));
        };
        const auto [firstNote, lastNote] = added(5'000);
        writeNotes(home.filePath(u"notes"_s), firstNote, lastNote);
        const auto [firstEmail, lastEmail] = added(50'000);
        SampleData::writeEmails(home.filePath(u"mail"_s), firstEmail, lastEmail);
        const auto [firstChat, lastChat] = added(1'500);
        writeChats(home.filePath(u"chats"_s), keychain, firstChat, lastChat);

        await(sleepFor(3s)); // files that have just been changed may be read twice
        costs[size] = costsOfNotes(home.filePath(u"notes"_s), home.filePath(u"index.json"_s));
        costs[size] += costsOfEmails(home.filePath(u"mail"_s));
        costs[size] += costsOfChats(home.filePath(u"chats"_s), keychain);
    }
    for (qsizetype row = 0; row < costs[0].size(); ++row) {
        const auto& [name, small] = costs[0][row];
        const double large = costs[1][row].second;
        std::printf("%-45s %10.3f %10.3f %8.1f times\n", name, small, large, large / small);
    }
}
