/*
 * Runs the repair passes for three languages over a folder of existing sources and reports which
 * files they alter. One function does the work; each registration gives it a file pattern, a
 * syntax and the matching chain of passes.
 */
#include "base/Files.h"
#include "generators/mobile/flutter/FlutterRepairs.h"
#include "generators/mobile/kotlin/repair/ComposeRepairs.h"
#include "generators/mobile/swiftui/repair/SwiftUIRepairs.h"

#include <benchmark/benchmark.h>
#include <QDirIterator>

using namespace Qt::StringLiterals;

namespace {
/// Counts and lists the files in the folder RIGHT_SOURCES that a chain of repairs changes. If their code is correct,
/// there should be none.
void repair(benchmark::State& state, const QString& files, Syntax syntax, const QList<RepairPass>& passes)
{
    const QString folder = qEnvironmentVariable("RIGHT_SOURCES");
    if (folder.isEmpty())
        return state.SkipWithError("RIGHT_SOURCES names no folder");
    // An empty design, so the passes get no entities or screens to go by.
    const ProjectDesign design{{}};
    for (auto _ : state) {
        for (QDirIterator file(folder, {files}, QDir::Files, QDirIterator::Subdirectories); file.hasNext();) {
            const QString text = QString::fromUtf8(readFile(file.next()));
            // Any difference counts, even in white space, since the whole texts are compared.
            const bool isChanged = runRepairPasses(passes, {text, syntax}, {design, {}}) != text;
            state.counters["files"] += 1;
            state.counters["changed"] += isChanged;
            if (isChanged)
                puts(qPrintable(file.filePath()));
        }
    }
}
} // namespace

// One iteration is enough and necessary: another would add to the same counters and print each
// path again.
BENCHMARK_CAPTURE(repair, dart, u"*.dart"_s, Syntax::dart, flutterRepairs())->Iterations(1);
BENCHMARK_CAPTURE(repair, kotlin, u"*.kt"_s, Syntax::kotlin, composeRepairs())->Iterations(1);
BENCHMARK_CAPTURE(repair, swift, u"*.swift"_s, Syntax::swift, swiftUIRepairs())->Iterations(1);
