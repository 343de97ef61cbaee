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

} // namespace

BENCHMARK(streamAnswer)->Arg(5'000)->Arg(20'000)->UseManualTime()->Iterations(3)->Unit(benchmark::kMillisecond);
