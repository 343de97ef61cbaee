/*
 * Times a plain POST and a `formatText` call through the current AI service, both answered by one
 * scripted local server, so no model's own time is included. `main` first points the settings at
 * that server and has the service check it, and only then starts the benchmarks, which keeps the
 * check out of the timings.
 */
#include "ai/CurrentAIService.h"
#include "base/http/Http.h"
#include "BenchApplication.h"
#include "config/Settings.h"
#include "support/Await.h"
#include "support/HttpServer.h"

#include <benchmark/benchmark.h>

using namespace Qt::StringLiterals;

// What the prompt, the wrappers, and the backend add to the cost of the HTTP request itself.
namespace {
HttpServer& server()
{
    // Created on first use, which is in `main` after the application object exists.
    static HttpServer server;
    static bool isScripted = false;
    // `exchange` returns the old value, so the replies are registered on the first call only.
    if (!std::exchange(isScripted, true)) {
        server.answer("/api/generate", R"({"response": "Hello, Anna.", "done": true})");
        server.answer("/api/show",
                      R"({"model_info": {"general.architecture": "llama", "llama.context_length": 8192}})");
    }
    return server;
}

void bareRequest(benchmark::State& state)
{
    for (auto _ : state)
        await(Http::fetch({.method = "POST", .url = server().url() + u"/api/generate"_s, .body = "{}"}));
}
// Fixed counts give both benchmarks the same number of requests: 200 in each of five repetitions,
// of which only the aggregates are printed.
BENCHMARK(bareRequest)->Iterations(200)->Repetitions(5)->ReportAggregatesOnly()->Unit(benchmark::kMicrosecond);

void currentService(benchmark::State& state)
{
    for (auto _ : state)
        await(CurrentAIService::shared().get()->formatText(u"hello anna"_s, {.appType = TextFormat::email}));
}
BENCHMARK(currentService)->Iterations(200)->Repetitions(5)->ReportAggregatesOnly()->Unit(benchmark::kMicrosecond);
} // namespace

int main(int argc, char* argv[])
{
    const BenchApplication application(argc, argv);
    Settings::shared().ollamaBaseURL.set(server().url());
    Settings::shared().aiProvider.set(int(AIProvider::ollama));
    Settings::shared().judgeEnabled.set(true);
    await(CurrentAIService::shared().check());
    benchmark::Initialize(&argc, argv);
    benchmark::RunSpecifiedBenchmarks();
}
