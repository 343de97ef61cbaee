/*
 * Benchmarks generating a web frontend and sets the result beside a plain copy of the same files.
 * Each iteration builds a job, times its generation, then times copying the output folder, which
 * shows how much of the cost is more than moving files.
 */
#include "generators/backend/BackendJob.h"
#include "generators/web/WebAppCoordinator.h"
#include "Seconds.h"

#include <benchmark/benchmark.h>
#include <QCoreApplication>
#include <QProcess>

using namespace Qt::StringLiterals;

namespace {
// Reports Node.js as missing without looking for it; everything else is inherited.
struct WithoutTools : WebAppCoordinator
{
    using WebAppCoordinator::WebAppCoordinator;
    Task<ToolCheck> checkTools(std::stop_token) override
    {
        co_return {.name = u"Node.js"_s, .missingToValidate = u"no node"_s};
    }
};

/// A React frontend with logins and dashboard for so many entities, without model and tools. "file" is the time for
/// each file that it writes, "copy" that of `cp -r` for the finished folder.
void generateFrontend(benchmark::State& state)
{
    // Static because the application refers to these for as long as it lives, which is beyond this
    // call: the function runs again for each argument.
    static int argc = 1;
    static char name[] = "WebBench";
    static char* argv[] = {name, nullptr};
    static const QCoreApplication application(argc, argv);

    QString outline = u"DATA MODELS:\n"_s;
    for (int number = 0; number < state.range(0); ++number)
        outline +=
            u"- Thing%1: title (string), price (number), due (date), first (Thing0), parts ([Thing1])\n"_s.arg(number);
    for (auto _ : state) {
        BackendJob job(u"web-app-react"_s);
        job.request.includeAuth = job.request.includeDashboard = true;
        job.request.approvedEntities = EntityDefinition::parseFromText(outline);
        job.replies = {{u"Generate a README.md"_s, u"# Things"_s}};
        int files = 0;
        const double run = seconds([&] {
            files =
                job.generate([](auto design) { return Stacks{std::make_shared<WithoutTools>(design)}; }).filesCreated;
        });
        const QTemporaryDir copy;
        state.SetIterationTime(run);
        // The counters are assigned, not added to, so they show the last iteration.
        state.counters["files"] = files;
        state.counters["file"] = run / files;
        // QProcess::execute returns only when cp has ended, so the time includes starting the
        // process. The job must still exist here, as its folder is the source.
        state.counters["copy"] =
            seconds([&] { QProcess::execute(u"cp"_s, {u"-r"_s, job.folder.path(), copy.path()}); });
    }
}
} // namespace

BENCHMARK(generateFrontend)->Arg(5)->Arg(50)->UseManualTime()->Unit(benchmark::kMillisecond);
