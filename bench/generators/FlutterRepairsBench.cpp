/*
 * Benchmarks the Dart repair passes on a generated screen at two lengths, which shows whether
 * their time grows in proportion to the code.
 */
#include "generators/mobile/flutter/FlutterRepairs.h"

#include <benchmark/benchmark.h>

using namespace Qt::StringLiterals;

namespace {
/// Repairs a screen of `range` lines with three mistakes in every ten.
void repairScreen(benchmark::State& state)
{
    // Ten lines with the empty last one; a method of another length would make the screen longer
    // or shorter than `range` says.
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
    const QString screen = u"class HomeScreen {\n%1}"_s.arg(method.repeated(state.range(0) / 10));
    const ProjectDesign design{{.approvedEntities = {{u"Task"_s, {}, {{u"notes"_s, {}, false}}}}}};
    // DoNotOptimize keeps the compiler from dropping a result that nothing reads.
    for (auto _ : state)
        benchmark::DoNotOptimize(runRepairPasses(flutterRepairs(), {screen, Syntax::dart}, {design, {}}));
}
} // namespace

BENCHMARK(repairScreen)->Arg(300)->Arg(3000)->Unit(benchmark::kMillisecond);
