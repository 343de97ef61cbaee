/*
 * Benchmarks the backend generator with everything slow around it replaced, so that its own work
 * remains. One benchmark times whole runs for a growing number of entities, the other a single
 * route file that is put together from several model answers. Both need a Qt application first,
 * which startApplication creates once for the process.
 */
#include "codegen/files/FileGenerator.h"
#include "generators/backend/BackendJob.h"
#include "generators/backend/node/NodeJSStack.h"
#include "generators/backend/SmallModel.h"
#include "Seconds.h"

#include <benchmark/benchmark.h>
#include <QCoreApplication>

using namespace Qt::StringLiterals;

namespace {
// Inherits the constructors, so it can stand in wherever a NodeJSStack is built from a design.
// Only the tool check differs: it reports npm as missing without looking for it.
struct WithoutTools : NodeJSStack
{
    using NodeJSStack::NodeJSStack;
    Task<ToolCheck> checkTools(std::stop_token) override
    {
        co_return {.name = u"npm"_s, .missingToValidate = u"no npm"_s};
    }
};

void startApplication()
{
    // QCoreApplication keeps references to argc and argv for its whole life, so they are static
    // like the application. Later calls find it already built and do nothing.
    static int argc = 1;
    static char name[] = "BackendBench";
    static char* argv[] = {name, nullptr};
    static const QCoreApplication application(argc, argv);
}

/// A run for so many entities, without model and tools. "file" is the time for each file that it writes.
void generateBackend(benchmark::State& state)
{
    startApplication();
    QString outline = u"DATA MODELS:\n"_s;
    for (int number = 0; number < state.range(0); ++number)
        outline +=
            u"- Thing%1: title (string), price (number), due (date), first (Thing0), parts ([Thing1])\n"_s.arg(number);
    // Both totals run over all iterations, so the quotient at the end is an average weighted by
    // files.
    double time = 0;
    int files = 0;
    for (auto _ : state) {
        // Each iteration gets a fresh job. Its construction and the parsing stay outside the
        // measured section.
        BackendJob job;
        job.request.approvedEntities = EntityDefinition::parseFromText(outline);
        const double run = seconds([&] {
            files +=
                job.generate([](auto design) { return Stacks{std::make_shared<WithoutTools>(design)}; }).filesCreated;
        });
        state.SetIterationTime(run);
        time += run;
    }
    // In seconds, since the unit chosen at registration doesn't apply to counters: 0.6 s for 300
    // files gives 0.002.
    state.counters["file"] = time / files;
}

/// A route as a skeleton and five operations, from a model that answers at once.
void generateRouteInPieces(benchmark::State& state)
{
    startApplication();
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
    part->plan = part->stack->plan({route});
    // as_const keeps the range loop from detaching the Qt list, which would copy it if it is
    // shared.
    for (const PlannedFile& file : std::as_const(part->plan))
        part->texts[file.path] = u"CREATE TABLE plant (id INTEGER, name TEXT, height REAL, watered TIMESTAMP);"_s;
    for (auto _ : state)
        await(generateSingleFile(run, part, part->file(route)));
    // The model is shared by all iterations, so its prompts are divided by their number: 60
    // prompts in 10 iterations show as 6.
    state.counters["questions"] = benchmark::Counter(double(model->prompts.size()), benchmark::Counter::kAvgIterations);
}
} // namespace

BENCHMARK(generateBackend)->Arg(5)->Arg(50)->Arg(200)->UseManualTime()->Unit(benchmark::kMillisecond);
BENCHMARK(generateRouteInPieces)->Unit(benchmark::kMillisecond);
