/*
 * Benchmarks generating mobile apps for two frameworks with one shared template. The template
 * takes a job type and a stack type; the job type also selects the addScreen overload that
 * supplies matching screens and replies. Both stacks skip their outside tools, so the measured
 * time is that of the generator and of writing its files.
 */
#include "generators/mobile/reactnative/ReactNativeStack.h"
#include "generators/mobile/ReactNativeJob.h"
#include "generators/mobile/swiftui/SwiftUIStack.h"
#include "generators/mobile/swiftui/XcodeProject.h"
#include "generators/mobile/SwiftUIJob.h"
#include "Timing.h"

#include <benchmark/benchmark.h>

namespace {
// Replaces each step that would start a tool. The scaffold returns the folder it receives, without
// creating a project in it.
struct WithoutTools : ReactNativeStack
{
    using ReactNativeStack::ReactNativeStack;

    Task<ToolCheck> findTools(std::stop_token) override { co_return {}; }
    Task<Scaffold> scaffold(QString folder, std::stop_token) override { co_return Scaffold{folder}; }
    Task<BuildResult> install(ProjectPart, std::stop_token) override { co_return {}; }
    Task<BuildResult> check(ProjectPart, std::stop_token) override { co_return {}; }
};

// Skips the search for tools and the check of the result, but still supplies the project files.
struct WithoutXcode : SwiftUIStack
{
    using SwiftUIStack::SwiftUIStack;

    Task<ToolCheck> findTools(std::stop_token) override
    {
        // The project files are set here, from the app's name, source folder and bundle ID,
        // because this override runs in place of the inherited search.
        m_projectFiles = XcodeProject::files(request().appName, sourceFolder(), bundleId());
        co_return {};
    }
    Task<BuildResult> check(ProjectPart, std::stop_token) override { co_return {}; }
};

void addScreen(ReactNativeJob& job, const QString& screen)
{
    const QString lines = u"  const line = <Text>{AppService.getAll().length} more</Text>;\n"_s.repeated(190);
    job.request.approvedScreens << ScreenDefinition{screen, u"List habits"_s, {u"Habit"_s}};
    // The extra lines go in before the return. The comma ends the name in the key, so "export
    // Screen1," can't be found in "export Screen10,".
    job.replies.append(
        {u"export %1,"_s.arg(screen), ReactNativeJob::screen(screen).replace(u"  return"_s, lines + u"  return"_s)});
}

void addScreen(SwiftUIJob& job, const QString& screen)
{
    const QString lines = u"        Text(book.notes ?? \"None\").font(.title)\n"_s.repeated(190);
    job.request.approvedScreens << ScreenDefinition{screen, u"List books"_s, {u"Book"_s}};
    // Here the colon after the name does the same: "struct Screen1:" isn't part of "struct
    // Screen10:".
    job.replies.append(
        {u"struct %1:"_s.arg(screen), SwiftUIJob::view(screen).replace(u"        List"_s, lines + u"List"_s)});
}

/// Generates an app with `range` screens of 200 lines, without the framework's tools. The model answers immediately.
/// "file" is the time per file.
template <typename Job, typename Framework> void generateMobileApp(benchmark::State& state)
{

    double own = 0;
    int files = 0;
    for (auto _ : state) {
        // A new job for each iteration starts without screens or replies, so the app doesn't grow
        // from one iteration to the next.
        Job job;
        for (int number = 0; number < state.range(0); ++number)
            addScreen(job, u"Screen%1"_s.arg(number));
        GenerationStats stats;
        const double time = seconds(
            [&] { stats = job.generate([](auto design) { return Stacks{std::make_shared<Framework>(design)}; }); });
        // A run with failed files does less work, so its time is reported as an error.
        if (stats.filesFailed > 0)
            state.SkipWithError("files are missing");
        state.SetIterationTime(time);
        own += time;
        files += stats.filesCreated;
    }
    state.counters["file"] = own / files;
}
} // namespace

BENCHMARK(generateMobileApp<ReactNativeJob, WithoutTools>)
    ->Arg(4)
    ->Arg(40)
    ->UseManualTime()
    ->Unit(benchmark::kMillisecond);
BENCHMARK(generateMobileApp<SwiftUIJob, WithoutXcode>)->Arg(5)->Arg(50)->UseManualTime()->Unit(benchmark::kMillisecond);
