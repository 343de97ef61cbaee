/*
 * Benchmarks generating a whole React Native app, with the steps that need outside tools replaced
 * by ones that return at once. Each iteration fills a new job with screens and the model's
 * prepared replies, times only the generation, and adds to the totals from which the time per file
 * is worked out.
 */
#include "generators/mobile/reactnative/ReactNativeStack.h"
#include "generators/mobile/ReactNativeJob.h"
#include "Seconds.h"

#include <benchmark/benchmark.h>
#include <QCoreApplication>

namespace {
// Overrides the four steps that would look for tools, create a project, install packages and check
// the result. The scaffold just hands back the folder it was given; the others return default
// results.
struct WithoutTools : ReactNativeStack
{
    using ReactNativeStack::ReactNativeStack;

    Task<ToolCheck> findTools(std::stop_token) override { co_return {}; }
    Task<Scaffold> scaffold(QString folder, std::stop_token) override { co_return Scaffold{folder}; }
    Task<BuildResult> install(ProjectPart, std::stop_token) override { co_return {}; }
    Task<BuildResult> check(ProjectPart, std::stop_token) override { co_return {}; }
};

/// A React Native app with so many screens of 200 lines, from a model that answers at once and without its tools.
/// "file" is the time for each file.
void generateMobileApp(benchmark::State& state)
{
    static int argc = 1;
    static char name[] = "MobileBench";
    static char* argv[] = {name, nullptr};
    static const QCoreApplication application(argc, argv);

    // The 190 repeated lines go in front of the screen's return and bring it to about 200.
    const QString lines = u"  const line = <Text>{AppService.getAll().length} more</Text>;\n"_s.repeated(190);
    double own = 0;
    int files = 0;
    for (auto _ : state) {
        ReactNativeJob job;
        for (int number = 0; number < state.range(0); ++number) {
            const QString screen = u"Screen%1"_s.arg(number);
            job.request.approvedScreens << ScreenDefinition{screen, u"List habits"_s, {u"Habit"_s}};
            // The comma belongs to the key: "export Screen1," doesn't occur in "export Screen10,",
            // so the two screens stay apart.
            job.replies.append({u"export %1,"_s.arg(screen),
                                ReactNativeJob::screen(screen).replace(u"  return"_s, lines + u"  return"_s)});
        }
        GenerationStats stats;
        const double time = seconds(
            [&] { stats = job.generate([](auto design) { return Stacks{std::make_shared<WithoutTools>(design)}; }); });
        // Marks the benchmark as failed, as a time for fewer files would look too good.
        if (stats.filesFailed > 0)
            state.SkipWithError("files are missing");
        state.SetIterationTime(time);
        own += time;
        files += stats.filesCreated;
    }
    state.counters["file"] = own / files;
}
} // namespace

BENCHMARK(generateMobileApp)->Arg(4)->Arg(40)->UseManualTime()->Unit(benchmark::kMillisecond);
