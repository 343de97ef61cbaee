/*
 * Benchmarks the Node.js backend generator, once for whole projects of growing size and once for a
 * single route assembled from several answers. In the first, every iteration creates a new job and
 * reports its own time. In the second, the run, the part and the model are prepared once and
 * reused, so the loop holds nothing but the generation.
 */
#include "codegen/files/FileGenerator.h"
#include "generators/backend/BackendJob.h"
#include "generators/backend/node/NodeJSStack.h"
#include "generators/backend/SmallModel.h"
#include "LargeProject.h"
#include "Timing.h"

#include <benchmark/benchmark.h>

using namespace Qt::StringLiterals;

namespace {
/// Generates a backend with `range` entities, without a model or tools. "file" is the time per written file.
void generateBackend(benchmark::State& state)
{
    double time = 0;
    int files = 0;
    for (auto _ : state) {
        // Created anew for each iteration, and before the clock starts, so setting up the job and
        // its entities isn't counted.
        BackendJob job;
        job.request.approvedEntities = manyThings(state.range(0));
        const double run = seconds([&] {
            files +=
                job.generate([](auto design) { return Stacks{std::make_shared<WithoutTools<NodeJSStack>>(design)}; })
                    .filesCreated;
        });
        state.SetIterationTime(run);
        time += run;
    }
    // A mean over all iterations, in seconds whatever unit the benchmark has: 1.5 s for 500 files
    // gives 0.003.
    state.counters["file"] = time / files;
}

/// Generates a route in pieces: a skeleton and five operations. The model answers immediately.
void generateRouteInPieces(benchmark::State& state)
{
    const BackendJob job(u"backend"_s);
    const QString handlers = u"router.get('/', (req, res) => res.json(run('SELECT')));\n"
                             u"router.get('/:id', (req, res) => res.json(run(req.params)));\n"
                             u"router.post('/', (req, res) => res.json(run('INSERT', req.body)));\n"
                             u"router.put('/:id', (req, res) => res.json(run('UPDATE')));\n"
                             u"router.delete('/:id', (req, res) => res.json(run('DELETE')));"_s;
    const auto model = std::make_shared<SmallModel>(*says({handlers}), true);
    const auto run = std::make_shared<GenerationRun>(std::make_shared<ProjectDesign>(job.request), model, job.delegate);
    const auto part = std::make_shared<ProjectPart>(stacksFor(run->design).first());
    const QString route = u"src/routes/plant.js"_s;
    // The plan has to be there first, because the loop below gives a text to each file in it.
    part->plan = part->stack->plan({route});
    for (const PlannedFile& file : std::as_const(part->plan))
        part->texts[file.path] = u"CREATE TABLE plant (id INTEGER, name TEXT, height REAL, watered TIMESTAMP);"_s;
    for (auto _ : state)
        await(generateSingleFile(run, part, part->file(route)));
    // The prompts of all iterations collect in the one model. kAvgIterations divides them by the
    // iteration count, so 30 prompts in 5 iterations give 6 per route.
    state.counters["questions"] = benchmark::Counter(double(model->prompts.size()), benchmark::Counter::kAvgIterations);
}
} // namespace

// Manual time makes the library use the values from SetIterationTime instead of timing the whole
// loop body, which includes the setup.
BENCHMARK(generateBackend)->Arg(5)->Arg(50)->Arg(200)->UseManualTime()->Unit(benchmark::kMillisecond);
BENCHMARK(generateRouteInPieces)->Unit(benchmark::kMillisecond);
