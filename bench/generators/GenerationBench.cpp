#include "base/Files.h"
#include "codegen/CodeGenerationService.h"
#include "codegen/ScriptedGeneration.h"
#include "support/Await.h"
#include "Timing.h"

#include <benchmark/benchmark.h>
#include <QDir>
#include <QTemporaryDir>

using namespace Qt::StringLiterals;

namespace {
/// Plans as many scripts as it's told to, and finds nothing wrong with them.
struct ManyScripts : ScriptedStack
{
    explicit ManyScripts(int count)
    {
        files.clear();
        for (int number = 0; number < count; ++number)
            files << PlannedFile{u"run%1.sh"_s.arg(number)};
        sources[u"README.md"_s] = FixedText{u"# Hello"_s};
    }
    Task<BuildResult> check(ProjectPart, std::stop_token) override { co_return {}; }
};

/// Generates `range` scripts of 200 lines. The model answers immediately. "file" is the time per script, and "raw" is
/// the total time divided by the time for only writing the files.
void generateProject(benchmark::State& state)
{

    const auto stack = std::make_shared<ManyScripts>(int(state.range(0)));
    const QString script = u"#!/bin/bash\nmain() {\n"_s + u"  echo \"one more line\"\n"_s.repeated(197) + u"}\nmain"_s;
    const auto model = says({script});
    double own = 0;
    double raw = 0;
    for (auto _ : state) {
        const QTemporaryDir folder;
        const CodeGenerationRequest request{.appName = u"Hello"_s, .outputPath = folder.filePath(u"run"_s)};
        const auto run = std::make_shared<GenerationRun>(std::make_shared<ProjectDesign>(request), model,
                                                         std::make_shared<ScriptedDelegate>());
        raw += seconds([&] {
            for (const PlannedFile& file : stack->files)
                writeFile(folder.filePath(u"raw/"_s + file.path), script.toUtf8());
        });
        const double time = seconds([&] { await(generateApp(run, {stack})); });
        if (run->stats.filesCreated != stack->files.size())
            state.SkipWithError("files are missing");
        state.SetIterationTime(time);
        own += time;
    }
    state.counters["file"] = own / double(state.iterations()) / double(state.range(0));
    state.counters["raw"] = own / raw;
}
} // namespace

BENCHMARK(generateProject)->Arg(1)->Arg(50)->UseManualTime()->Unit(benchmark::kMillisecond);
