#include "chat/window/ConversationView.h"
#include "ui/Theme.h"

#include <algorithm>
#include <benchmark/benchmark.h>
#include <QApplication>
#include <thread>

using namespace Qt::StringLiterals;

namespace {

constexpr auto pieceInterval = std::chrono::microseconds(200); // far faster than any model

QApplication& application()
{
    static int argc = 1;
    static char name[] = "ChatBench";
    static char* argv[] = {name, nullptr};
    static QApplication application(argc, argv);
    return application;
}

double milliseconds(const std::function<void()>& work)
{
    const auto start = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count();
}

/// Streams an answer of so many pieces into a conversation on the screen. For "blocked" milliseconds at most the window
/// didn't listen to the user, while the answer grew or when it became a page; "piece" is what each one cost.
void streamAnswer(benchmark::State& state)
{
    QApplication& app = application();
    Theme::applyAppearance();
    ConversationView view;
    view.resize(700, 600);
    view.show();
    app.processEvents();

    double blocked = 0;
    double all = 0;
    for (auto _ : state) {
        view.setMessages({});
        view.beginAnswer();
        app.processEvents();
        QString answer;
        double own = 0;
        for (int i = 0; i < state.range(); ++i) {
            const QString piece = i % 60 == 59 ? u"end.\n\n"_s : u"word "_s;
            answer += piece;
            const double time = milliseconds([&] {
                view.growAnswer(piece);
                app.processEvents();
            });
            blocked = std::max(blocked, time);
            own += time;
            std::this_thread::sleep_for(pieceInterval);
        }
        view.endAnswer();
        view.addMessage({.role = ChatMessage::Role::assistant, .content = answer});
        for (int i = 0; i < 100; ++i)
            blocked = std::max(blocked, milliseconds([&] { app.processEvents(); }));
        state.SetIterationTime(own / 1000);
        all += own;
    }
    state.counters["blocked"] = blocked;
    state.counters["piece"] = all / double(state.iterations() * state.range());
}

} // namespace

BENCHMARK(streamAnswer)->Arg(5'000)->Arg(20'000)->UseManualTime()->Iterations(3)->Unit(benchmark::kMillisecond);
