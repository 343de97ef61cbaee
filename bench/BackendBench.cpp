#include "generators/backend/BackendJob.h"
#include "generators/backend/node/NodeJSStack.h"
#include "Seconds.h"

#include <benchmark/benchmark.h>
#include <QCoreApplication>

using namespace Qt::StringLiterals;

namespace {
struct WithoutTools : NodeJSStack
{
    using NodeJSStack::NodeJSStack;
    Task<ToolCheck> checkTools(std::stop_token) override
    {
        co_return {.name = u"npm"_s, .missingToValidate = u"no npm"_s};
    }
};

/// A run for so many entities, without model and tools. "file" is the time for each file that it writes.
void generateBackend(benchmark::State& state)
{
    static int argc = 1;
    static char name[] = "BackendBench";
    static char* argv[] = {name, nullptr};
    static const QCoreApplication application(argc, argv);

    QString outline = u"DATA MODELS:\n"_s;
    for (int number = 0; number < state.range(0); ++number)
        outline +=
            u"- Thing%1: title (string), price (number), due (date), first (Thing0), parts ([Thing1])\n"_s.arg(number);
    double time = 0;
    int files = 0;
    for (auto _ : state) {
        BackendJob job;
        job.request.approvedEntities = EntityDefinition::parseFromText(outline);
        const double run = seconds([&] {
            files +=
                job.generate([](auto design) { return Stacks{std::make_shared<WithoutTools>(design)}; }).filesCreated;
        });
        state.SetIterationTime(run);
        time += run;
    }
    state.counters["file"] = time / files;
}
} // namespace

BENCHMARK(generateBackend)->Arg(5)->Arg(50)->Arg(200)->UseManualTime()->Unit(benchmark::kMillisecond);
