/*
 * Fills an encrypted history with 5,000 sample chats and measures opening, listing and searching
 * it. Each iteration first reads the same rows through `Rows` as a baseline. Dividing by it gives
 * ratios that depend less on the speed of the machine than plain times do.
 */
#include "chat/ChatHistoryStore.h"
#include "SampleData.h"
#include "support/Await.h"
#include "support/ScriptedSecretStore.h"
#include "Timing.h"

#include <benchmark/benchmark.h>
#include <QElapsedTimer>
#include <QTemporaryDir>

using namespace Qt::StringLiterals;

namespace {
constexpr int conversationCount = 5'000;

/// Reads and decrypts the rows of a history, but doesn't parse them.
class Rows : public SealedTable
{
public:
    using SealedTable::rows;
    using SealedTable::SealedTable;
};

/// Opens a history and lists its titles, then searches them. The counters are these times divided by the time for only
/// reading and decrypting the same rows.
void openAndSearch(benchmark::State& state)
{
    ScriptedSecretStore secrets;
    KeychainManager keychain(secrets);
    const QTemporaryDir folder;
    {
        // The block destroys this store before the measurements open the same folder again.
        ChatHistoryStore history(folder.path(), keychain);
        for (int i = 0; i < conversationCount; ++i)
            history.save(SampleData::chat(i));
    }

    double reading = 0;
    double listing = 0;
    double searching = 0;
    for (auto _ : state) {
        reading += seconds([&] {
            Rows rows({.file = u"chat-history.db"_s,
                       .table = u"conversations"_s,
                       .dates = {u"created_at"_s, u"updated_at"_s},
                       .keychainKeyName = u"ChatHistoryEncryptionKey"_s},
                      folder.path(), keychain);
            if (await(rows.rows()).size() != conversationCount)
                state.SkipWithError("rows are missing");
        });
        // Declared inside the loop, so each iteration opens the history anew.
        std::optional<ChatHistoryStore> history;
        const auto find = [&](const QString& text) {
            return std::ranges::count_if(history->records(), [&](const ChatConversation& conversation) {
                return conversation.summary().contains(text, Qt::CaseInsensitive);
            });
        };
        listing += seconds([&] {
            history.emplace(folder.path(), keychain);
            // If the rows are already there, waiting for the signal could take the full minute.
            if (!history->isLoaded())
                await(happened(&*history, &SealedTable::changed, 1min));
            // Every text contains the empty one, so this creates the summary of each conversation,
            // as a list would.
            find({});
        });
        searching += seconds([&] {
            // Numbers below 5,000 that begin with 17 are 17, 170 to 179, and 1700 to 1799: 1 + 10
            // + 100 = 111.
            if (find(u"Question 17"_s) != 111)
                state.SkipWithError("conversations are missing");
        });
    }
    // 3 s of listing for 2 s of reading gives 1.5, so parsing and summaries add half the baseline.
    state.counters["list"] = listing / reading;
    state.counters["search"] = searching / reading;
}
} // namespace

BENCHMARK(openAndSearch)->Unit(benchmark::kMillisecond);
