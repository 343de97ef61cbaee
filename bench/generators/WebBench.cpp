#include "generators/backend/BackendJob.h"
#include "generators/web/WebAppCoordinator.h"
#include "LargeProject.h"
#include "Timing.h"

#include <benchmark/benchmark.h>
#include <QProcess>

using namespace Qt::StringLiterals;

namespace {
/// Generates a React frontend with logins, a dashboard, and `range` entities, without a model or tools. "file" is the
/// time per written file, and "copy" is how long `cp -r` takes for the finished folder.
void generateFrontend(benchmark::State& state)
{

    for (auto _ : state) {
        BackendJob job(u"web-app-react"_s);
        job.request.includeAuth = job.request.includeDashboard = true;
        job.request.approvedEntities = manyThings(state.range(0));
        job.replies = {{u"Generate a README.md"_s, u"# Things"_s}};
        int files = 0;
        const double run = seconds([&] {
            files = job.generate([](auto design) {
                           return Stacks{std::make_shared<WithoutTools<WebAppCoordinator>>(design)};
                       })
                        .filesCreated;
        });
        const QTemporaryDir copy;
        state.SetIterationTime(run);
        state.counters["files"] = files;
        state.counters["file"] = run / files;
        state.counters["copy"] =
            seconds([&] { QProcess::execute(u"cp"_s, {u"-r"_s, job.folder.path(), copy.path()}); });
    }
}
} // namespace

BENCHMARK(generateFrontend)->Arg(5)->Arg(50)->UseManualTime()->Unit(benchmark::kMillisecond);
