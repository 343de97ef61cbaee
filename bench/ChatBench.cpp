#include "chat/window/ConversationView.h"
#include "ui/Theme.h"

#include <algorithm>
#include <benchmark/benchmark.h>
#include <QApplication>
#include <QElapsedTimer>

using namespace Qt::StringLiterals;

namespace {

/// The application, which notes the longest time that one event has taken.
class WatchedApplication : public QApplication
{
public:
    using QApplication::QApplication;

    bool notify(QObject* object, QEvent* event) override
    {
        QElapsedTimer time;
        time.start();
        const bool result = QApplication::notify(object, event);
        longest = std::max(longest, double(time.nsecsElapsed()) / 1e6);
        return result;
    }

    double longest = 0; // ms
};

WatchedApplication& application()
{
    static int argc = 1;
    static char name[] = "ChatBench";
    static char* argv[] = {name, nullptr};
    static WatchedApplication application(argc, argv);
    return application;
}

/// Streams an answer of so many pieces into a conversation on the screen. "blocked" is the longest time in milliseconds
/// for which the window didn't answer the user.
void streamAnswer(benchmark::State& state)
{
    WatchedApplication& app = application();
    Theme::applyAppearance();
    ConversationView view;
    view.resize(700, 600);
    view.show();
    app.processEvents();
    for (auto _ : state) {
        view.setMessages({});
        view.beginAnswer();
        app.processEvents();
        app.longest = 0;
        for (int i = 0; i < state.range(); ++i) {
            view.growAnswer(i % 60 == 59 ? u" end.\n\n"_s : u" word"_s);
            app.processEvents();
        }
    }
    state.counters["blocked"] = app.longest;
    state.counters["piece"] = benchmark::Counter(double(state.range()), benchmark::Counter::kIsIterationInvariantRate |
                                                                            benchmark::Counter::kInvert);
}

} // namespace

BENCHMARK(streamAnswer)->Arg(5'000)->Arg(20'000)->Unit(benchmark::kMillisecond);
