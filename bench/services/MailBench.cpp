// Lists and searches a Maildir, and compares both with the least that any program has to do for it.

#include "platform/linux/mail/GMime.h"
#include "platform/linux/mail/Maildir.h"
#include "SampleData.h"

#include <benchmark/benchmark.h>
#include <filesystem>
#include <QTemporaryDir>

namespace {
// The order of the members matters: `root` has to exist before `cur` is derived from it, and both
// are ready when the constructor's body writes the emails.
struct Folder
{
    explicit Folder(int count) { SampleData::writeEmails(root.path(), 0, count); }

    const QTemporaryDir root;
    const std::filesystem::path cur = root.filePath(QStringLiteral("cur")).toStdString();
};

// Creates a folder only for a count that's new, so benchmarks with equal counts share one.
// References into a `std::map` stay valid when others are added, and the folders are removed when
// the program ends.
const Folder& folderOf(int count)
{
    static std::map<int, Folder> folders;
    return folders.try_emplace(count, count).first->second;
}

// The first argument is the number of emails in the folder, the second how many of them are
// parsed.
void listAndParse(benchmark::State& state)
{
    const Folder& folder = folderOf(int(state.range(0)));
    Mime::initialize();
    for (auto _ : state) {
        int parsed = 0;
        for (const auto& entry : std::filesystem::directory_iterator(folder.cur)) {
            // Goes on through the rest of the directory without parsing. With {50'000, 20}, 50,000
            // entries are listed and 20 parsed, whichever the file system returns first.
            if (parsed++ >= state.range(1))
                continue;
            const Mime::Owned<GMimeStream> stream(g_mime_stream_file_open(entry.path().c_str(), "r", nullptr));
            const Mime::Owned<GMimeParser> parser(g_mime_parser_new_with_stream(stream.get()));
            const Mime::Owned<GMimeMessage> message(g_mime_parser_construct_message(parser.get(), nullptr));
        }
    }
}

// The folder is filled and the Maildir opened before the loop, so neither is part of the time.
void list(benchmark::State& state, int count, const MailQuery& query)
{
    const Maildir maildir(folderOf(count).root.path());
    for (auto _ : state)
        benchmark::DoNotOptimize(maildir.list(query, {}));
}
} // namespace

BENCHMARK(listAndParse)->Args({50'000, 20})->Args({10'000, 10'000})->Unit(benchmark::kMillisecond);
// Comparable with the first case of `listAndParse`, which has the same folder size and parses 20
// emails.
BENCHMARK_CAPTURE(list, newest, 50'000, MailQuery{.limit = 20, .textLength = 500})->Unit(benchmark::kMillisecond);
// After the first synchronization, all emails of many years count as delivered today.
BENCHMARK_CAPTURE(list, recentBySender, 10'000,
                  MailQuery{.sender = QStringLiteral("Ann"), .since = QDateTime::fromSecsSinceEpoch(1'704'200'000)})
    ->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(list, bySender, 10'000, MailQuery{.sender = QStringLiteral("<s0@"), .limit = 5, .textLength = 500})
    ->Unit(benchmark::kMillisecond);
