/*
 * Benchmarks the repair passes for Dart code in two ways. One repairs a made-up screen of a given
 * length and shows how the time grows with it; the other runs the same passes over real sources
 * and counts the files that come out different.
 */
#include "base/Files.h"
#include "generators/mobile/flutter/FlutterRepairs.h"

#include <benchmark/benchmark.h>
#include <QDirIterator>

using namespace Qt::StringLiterals;

namespace {
/// A screen of so many lines, with three mistakes in every ten.
void repairScreen(benchmark::State& state)
{
    // The text is exactly ten lines long, counting the empty one at its end, which is what makes
    // the division by ten below right.
    const QString method = uR"(  Widget row(Task task) {
    // The user's task (one of many)
    return Row(children: [
      Text(task.notes, maxLines: 2),
      Text(flags['done'] ? 'Done: ${task.title}' : 'Open'),
      TextButton(style: TextButton.styleFrom(primary: Colors.red),
          onPressed: () => setState(() {}), child: const Text('Go')),
    ]);
  }

)"_s;
    // An argument of 300 gives 30 copies of the method, 3000 gives 300.
    const QString screen = u"class HomeScreen {\n%1}"_s.arg(method.repeated(state.range(0) / 10));
    const ProjectDesign design{{.approvedEntities = {{u"Task"_s, {}, {{u"notes"_s, {}, false}}}}}};
    for (auto _ : state)
        benchmark::DoNotOptimize(runRepairPasses(flutterRepairs(), {screen, Syntax::dart}, {design, {}}));
}

/// Counts the files below the folder DART_SOURCES that the passes change. Of right code that should be none.
void repairRightCode(benchmark::State& state)
{
    const QString folder = qEnvironmentVariable("DART_SOURCES");
    // Without a folder the benchmark reports an error and returns before its loop starts.
    if (folder.isEmpty())
        return state.SkipWithError("DART_SOURCES names no folder");
    const ProjectDesign design{{}};
    for (auto _ : state) {
        for (QDirIterator files(folder, {u"*.dart"_s}, QDir::Files, QDirIterator::Subdirectories); files.hasNext();) {
            const QString text = QString::fromUtf8(readFile(files.next()));
            state.counters["files"] += 1;
            // The comparison yields 0 or 1, so the counter grows by one for each file whose text
            // differs.
            state.counters["changed"] += runRepairPasses(flutterRepairs(), {text, Syntax::dart}, {design, {}}) != text;
        }
    }
}
} // namespace

BENCHMARK(repairScreen)->Arg(300)->Arg(3000)->Unit(benchmark::kMillisecond);
// The counters add up over iterations, so a second one would count each file twice.
BENCHMARK(repairRightCode)->Iterations(1)->Unit(benchmark::kMillisecond);
