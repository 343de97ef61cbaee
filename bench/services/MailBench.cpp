// Lists and searches a Maildir, and compares both with the least that any program has to do for it.

#include "platform/linux/mail/GMime.h"
#include "platform/linux/mail/Maildir.h"

#include <benchmark/benchmark.h>
#include <filesystem>
#include <fstream>
#include <QTemporaryDir>

namespace {
struct Folder
{
    explicit Folder(int count)
    {
        std::filesystem::create_directory(cur);
        std::filesystem::create_directory(cur.parent_path() / "new");
        for (int index = 0; index < count; ++index) {
            std::ofstream mail(cur / (std::to_string(1'710'000'000 + index) + ".M123456P789.host,U=1:2,S"));
            mail << "Received: from a by b; Mon, 1 Jan 2024 12:00:00 +0000\nFrom: Sender <s" << index
                 << "@example.com>\nTo: me@example.com\nSubject: =?UTF-8?B?R3LDvMOfZQ==?=\nMessage-ID: <" << index
                 << "@example.com>\nContent-Type: text/plain; charset=utf-8\n\n";
            for (int line = 0; line < 40; ++line)
                mail << "A line of a mail of ordinary length, with nothing special in it.\n";
        }
    }

    const QTemporaryDir root;
    const std::filesystem::path cur = root.filePath(QStringLiteral("cur")).toStdString();
};

const Folder& folderOf(int count)
{
    static std::map<int, Folder> folders;
    return folders.try_emplace(count, count).first->second;
}

void listAndParse(benchmark::State& state)
{
    const Folder& folder = folderOf(int(state.range(0)));
    Mime::initialize();
    for (auto _ : state) {
        int parsed = 0;
        for (const auto& entry : std::filesystem::directory_iterator(folder.cur)) {
            if (parsed++ >= state.range(1))
                continue;
            const Mime::Owned<GMimeStream> stream(g_mime_stream_file_open(entry.path().c_str(), "r", nullptr));
            const Mime::Owned<GMimeParser> parser(g_mime_parser_new_with_stream(stream.get()));
            const Mime::Owned<GMimeMessage> message(g_mime_parser_construct_message(parser.get(), nullptr));
        }
    }
}

void list(benchmark::State& state, int count, const MailQuery& query)
{
    const Maildir maildir(folderOf(count).root.path());
    for (auto _ : state)
        benchmark::DoNotOptimize(maildir.list(query, {}));
}
} // namespace

BENCHMARK(listAndParse)->Args({50'000, 20})->Args({10'000, 10'000})->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(list, newest, 50'000, MailQuery{.limit = 20, .textLength = 500})->Unit(benchmark::kMillisecond);
// After the first synchronization, all emails of many years count as delivered today.
BENCHMARK_CAPTURE(list, recentBySender, 10'000,
                  MailQuery{.sender = QStringLiteral("Ann"), .since = QDateTime::fromSecsSinceEpoch(1'704'200'000)})
    ->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(list, bySender, 10'000, MailQuery{.sender = QStringLiteral("<s0@"), .limit = 5, .textLength = 500})
    ->Unit(benchmark::kMillisecond);
