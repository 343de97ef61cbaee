#include "ai/ReasoningBlocks.h"
#include "chat/window/conversation/ConversationView.h"
#include "Timing.h"

#include <algorithm>
#include <benchmark/benchmark.h>
#include <QApplication>
#include <thread>

using namespace Qt::StringLiterals;

namespace {

constexpr auto pieceInterval = std::chrono::microseconds(200); // far faster than any model

/// Streams an answer of `range` pieces into a visible conversation. "blocked" is the longest time in milliseconds for
/// which the window didn't respond to the user, either while the answer grew or when it was laid out at the end.
/// "piece" is the time per piece.
void streamAnswer(benchmark::State& state)
{
    ConversationView view;
    view.resize(700, 600);
    view.show();
    QApplication::processEvents();

    double blocked = 0;
    double all = 0;
    for (auto _ : state) {
        view.setMessages({});
        view.beginAnswer(true);
        QApplication::processEvents();
        QString answer;
        double own = 0;
        for (int i = 0; i < state.range(); ++i) {
            const QString piece = i % 60 == 59 ? u"end.\n\n"_s : u"word "_s;
            answer += piece;
            const double time = 1000 * seconds([&] {
                                    view.appendToAnswer(piece);
                                    QApplication::processEvents();
                                });
            blocked = std::max(blocked, time);
            own += time;
            std::this_thread::sleep_for(pieceInterval);
        }
        view.endAnswer();
        view.addMessage({.role = ChatMessage::Role::assistant, .content = answer});
        for (int i = 0; i < 100; ++i)
            blocked = std::max(blocked, 1000 * seconds([&] { QApplication::processEvents(); }));
        state.SetIterationTime(own / 1000);
        all += own;
    }
    state.counters["blocked"] = blocked;
    state.counters["piece"] = all / double(state.iterations() * state.range());
}

/// Shows a reply that consists of a single line of `range` kilobytes. "blocked" is the processor time of the longest
/// step.
void showEndlessLine(benchmark::State& state, const QString& fence, const QString& piece)
{
    ConversationView view;
    view.resize(700, 600);
    view.show();
    const auto show = [&](const QString& line) {
        double blocked = 0;
        const auto step = [&](const std::function<void()>& work) {
            const double before = processorMilliseconds(Threads::all);
            work();
            QApplication::processEvents();
            blocked = std::max(blocked, processorMilliseconds(Threads::all) - before);
        };
        const QString reply = fence + u'\n' + line + u'\n' + fence;
        step([&] { view.setMessages({}); });
        step([&] { view.addMessage({.role = ChatMessage::Role::assistant, .content = withoutReasoning(reply)}); });
        for (int i = 0; i < 20; ++i)
            step([] {});
        return blocked;
    };
    show(piece); // loads the fonts
    const QString line = piece.repeated(state.range() * 1000 / piece.size());
    double blocked = 0;
    for (auto _ : state)
        blocked = std::max(blocked, show(line));
    state.counters["blocked"] = blocked;
}

const QString minified = uR"(function f(a,b){var c="it's";if(a>1){return b[0]+'x'}else{for(let i=0;i<9;i++)c+=i}};)"_s;

} // namespace

BENCHMARK(streamAnswer)->Arg(5'000)->Arg(20'000)->UseManualTime()->Iterations(3)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(showEndlessLine, minified, u"```"_s, minified)->Arg(1000)->Arg(2000)->Iterations(3);
BENCHMARK_CAPTURE(showEndlessLine, unfenced, QString(), minified)->Arg(1000)->Arg(2000)->Iterations(3);
BENCHMARK_CAPTURE(showEndlessLine, openQuotes, u"```"_s, uR"("a\)"_s)->Arg(159)->Arg(318)->Iterations(3);
