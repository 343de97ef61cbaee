/*
 * Runs the registered benchmarks, after Google Benchmark has taken its own options out of argv.
 */
#include "BenchApplication.h"

#include <benchmark/benchmark.h>

int main(int argc, char* argv[])
{
    benchmark::Initialize(&argc, argv);
    const BenchApplication application(argc, argv);
    benchmark::RunSpecifiedBenchmarks();
}
