/*
 * Times the code generation wizard: opening its window, opening it with more pages, showing a
 * large plan, filling a long log, and generating a whole script both in the window and as a job
 * without one. The measurements with a window let the event loop run before the clock stops, so
 * that painting counts. Opening is measured first, while the program has had no other window,
 * because later windows no longer bear the cost of what the first one sets up.
 */
#include "ai/AIServiceFactory.h"
#include "BenchApplication.h"
#include "codegen/design/entities/DataModel.h"
#include "codegen/headless/HeadlessCodeGenerator.h"
#include "generators/Stacks.h"
#include "support/ScriptWriter.h"
#include "support/UseModel.h"
#include "Timing.h"
#include "wizard/CodeGenerationWindowController.h"
#include "wizard/pages/Step3TechStackView.h"
#include "wizard/pages/Step4OutputPathView.h"
#include "wizard/pages/Step5ScriptDetailView.h"
#include "wizard/plans/EntityTable.h"
#include "wizard/RequestPages.h"
#include "wizard/run/GenerationLogView.h"
#include "wizard/run/GenerationProgressView.h"

#include <cstdio>
#include <numeric>
#include <QTemporaryDir>
#include <QWindow>

using namespace Qt::StringLiterals;

namespace {
void show(QWidget& window)
{
    // An exposed window is on the screen, but it takes keys only once it's active too. The result
    // is dropped, so a window that doesn't get there in time still counts, with the whole wait.
    bringToFront(window);
    (void)waitUntil([&] { return window.isActiveWindow() && window.windowHandle()->isExposed(); });
}

void measureOpening()
{
    std::optional<CodeGenerationWindowController> window;
    std::fprintf(stderr, "until the first window takes keys: %.0f ms\n",
                 1000 * seconds([&] { show(window.emplace()); }));
}

/// Compares opening the window with opening one that also creates the other three pages for a script.
void measurePages()
{
    double asItIs = 0;
    double withFourPages = 0;
    for (int round = 0; round < 20; ++round) {
        // Both variants take turns within a round, so that a machine that becomes slower affects
        // both sums alike. Sums of 2.0 s as it is and 2.5 s with four pages would give a ratio of
        // 0.80.
        for (double* sum : {&asItIs, &withFourPages}) {
            std::optional<CodeGenerationWindowController> window;
            *sum += seconds([&] {
                window.emplace();
                if (sum == &withFourPages) {
                    for (QWidget* page : std::initializer_list<QWidget*>{
                             new Step3TechStackView, new Step4OutputPathView, new Step5ScriptDetailView})
                        window->findChild<RequestPages*>()->addWidget(page);
                }
                show(*window);
            });
        }
    }
    std::fprintf(stderr, "opening, against four script pages: ratio %.2f\n", asItIs / withFourPages);
}

void measurePlan()
{
    // Makes 50 entities of 20 fields, so 1,000 fields. Their text has no percent sign left once
    // the number is in, so the later calls of arg find only their own markers.
    QStringList fields;
    for (int field = 0; field < 20; ++field)
        fields << uR"({"name": "someField%1", "type": "string"})"_s.arg(field);
    QStringList entities;
    for (int entity = 0; entity < 50; ++entity)
        entities << uR"({"name": "Thing%1", "fields": [%2]})"_s.arg(entity).arg(fields.join(u','));
    const QString reply = uR"({"entities": [%1]})"_s.arg(entities.join(u','));
    EntityTable table(EntityTable::Detail::plain);
    table.resize(720, 600);
    show(table);
    // The table is already on the screen, so this covers only reading the reply, filling the table
    // and painting it again.
    const double time = seconds([&] {
        table.setEntities(DataModel::parseEntitiesFromRequirements(reply));
        QCoreApplication::processEvents();
    });
    std::fprintf(stderr, "a plan of %d rows, read and painted: %.1f ms\n", table.model()->rowCount(), 1000 * time);
}

/// Every line is painted before the next one is added.
void measureLog()
{
    GenerationProgressView view;
    view.resize(720, 600);
    show(view);
    std::vector<double> times;
    for (int line = 0; line < 10'000; ++line) {
        times.push_back(1000 * seconds([&] {
                            view.log().appendLog(u"✓ Generated: src/file%1.sh (1234 bytes)"_s.arg(line));
                            QCoreApplication::processEvents();
                        }));
    }
    std::fprintf(stderr, "a log line: first thousand %.2f ms, last thousand %.2f ms, worst %.1f ms\n",
                 std::reduce(times.begin(), times.begin() + 1000) / 1000,
                 std::reduce(times.end() - 1000, times.end()) / 1000, std::ranges::max(times));
}

void measureRun()
{
    constexpr int rounds = 30;
    const ScriptWriter writer;
    useModel(writer.server);
    const ModelChoice model{AIProvider::ollama, u"good"_s};
    const QByteArray job = R"({"testId": "job", "appName": "greet", "problemSolving": "Greet people",
                               "appType": "script", "scriptLanguage": "bash"})";
    GenerationProgressView view;
    view.resize(720, 600);
    show(view);
    double inWindow = 0;
    double headless = 0;
    for (int round = 0; round < rounds; ++round) {
        // It's removed at the end of the round, so neither way of generating finds files of an
        // earlier round.
        const QTemporaryDir folder;
        const CodeGenerationRequest request{
            .appName = u"greet"_s, .problemSolving = u"Greet people"_s, .outputPath = folder.filePath(u"window"_s)};
        inWindow += seconds([&] {
            // The temporary shared pointer keeps the run alive until await has returned. A run
            // without a validated build ends the program, because its time would distort the
            // average.
            if (await(std::make_shared<WizardRun>(request, model, view, CreatedFiles())->perform())
                    .stats.buildValidated != true)
                qFatal("the run in the window failed");
            QCoreApplication::processEvents();
        });
        headless += seconds([&] {
            const auto service = await(AIServiceFactory::createService(model.provider, model.ollamaModel));
            if (!await(HeadlessCodeGenerator::run(job, folder.path(), service, stacksFor, {})))
                qFatal("the job failed");
        });
    }
    std::fprintf(stderr, "a script: %.1f ms in the window, %.1f ms as a job, ratio %.2f\n", 1000 * inWindow / rounds,
                 1000 * headless / rounds, inWindow / headless);
}
} // namespace

/// Run it under tests/support/with-x. The results go to standard error, because jobs print their logs to standard
/// output.
int main(int argc, char* argv[])
{
    const BenchApplication application(argc, argv);
    measureOpening();
    measurePages();
    measurePlan();
    measureLog();
    measureRun();
}
