/*
 * Runs a single job as a coroutine on Qt's event loop and turns its outcome into the exit status.
 * run() stays in exec() until runJob() calls exit(), so the stop source and the signal listener on
 * its stack are still there while the job uses them. SIGTERM and SIGINT only request a stop; the
 * process ends when the job has returned or failed.
 */
#include "app/TestMode.h"

#include "ai/AIServiceFactory.h"
#include "ai/backends/ollama/OllamaService.h"
#include "ai/models/OwnComputers.h"
#include "app/TerminationSignals.h"
#include "base/Files.h"
#include "codegen/headless/HeadlessCodeGenerator.h"
#include "config/EnterpriseConfigManager.h"
#include "config/Settings.h"
#include "generators/Stacks.h"
#include "ui/windows/QuestionWindow.h"

#include <algorithm>
#include <cstdio>
#include <QCommandLineParser>
#include <QCoreApplication>
#include <QLoggingCategory>

using namespace Qt::StringLiterals;

namespace {
struct Options
{
    QString config;
    QString outputFolder;
    QString url;
    QString model;
};

/// Ends the program with a message if the arguments are wrong.
Options optionsFrom(const QStringList& arguments)
{
    const Settings& settings = Settings::shared();
    const QCommandLineOption testMode(u"test-mode"_s, qtTrId("testMode.option.testMode"));
    const QCommandLineOption config(u"config"_s, qtTrId("testMode.option.config"), u"JOB.json"_s);
    const QCommandLineOption folder(u"output-dir"_s, qtTrId("testMode.option.outputDir"), u"DIR"_s);
    const QCommandLineOption url(u"ollama-url"_s, qtTrId("testMode.option.ollamaURL"), u"URL"_s,
                                 settings.ollamaBaseURL());
    const QCommandLineOption model(u"ollama-model"_s, qtTrId("testMode.option.ollamaModel"), u"NAME"_s,
                                   settings.ollamaModel());
    QCommandLineParser parser;
    parser.addOptions({testMode, config, folder, url, model});
    parser.addHelpOption();
    parser.process(arguments);
    // process() has already ended the program if an option is unknown or help was requested. The
    // job file and the folder have no defaults, so both must be given, while the URL and the model
    // fall back to the settings. showHelp() doesn't return.
    if (parser.value(config).isEmpty() || parser.value(folder).isEmpty())
        parser.showHelp(1);
    return {parser.value(config), parser.value(folder), parser.value(url), parser.value(model)};
}

/// Only the job decides what the model is asked: nothing is added to its prompts, and there's no judge.
Task<> runJob(Options options, std::stop_token stop)
{
    // Stays 1 if the generator returns false or an Error is thrown.
    int status = 1;
    try {
        const EnterpriseConfigManager& organization = EnterpriseConfigManager::shared();
        co_await OllamaService::getAvailableModels(options.url, stop); // finds out which models run in the cloud
        // This check needs the result of the query above, and must come before the service is
        // created, so that no prompt reaches a forbidden model.
        if (!OwnComputers::isOwnModel(AIProvider::ollama, options.model) && !organization.areAllCloudsAllowed())
            throw Error(qtTrId("aiService.cloudForbidden").arg(options.model));
        const std::shared_ptr<AIService> service =
            AIServiceFactory::wrapWithSecretScanning(std::make_shared<OllamaService>(options.url, options.model));
        if (co_await HeadlessCodeGenerator::run(readFile(options.config), options.outputFolder, service, stacksFor,
                                                stop))
            status = 0;
    } catch (const Error& error) {
        std::fprintf(stderr, "quorin: %s\n", qPrintable(error.message()));
    }
    // Outside the try block, so that a failed job also ends the event loop. Otherwise, run() would
    // never return.
    QCoreApplication::exit(status);
}
} // namespace

bool TestMode::isRequested(int argc, char* argv[])
{
    // Looks at the raw arguments, so it works before a QCoreApplication exists. Only the exact
    // argument counts: "--test-mode=1" doesn't match.
    return std::any_of(argv, argv + argc,
                       [](const char* argument) { return std::string_view(argument) == "--test-mode"; });
}

int TestMode::run(const QStringList& arguments)
{
    setUserPresent(false);
    // Only show what the run itself reports, unless the environment asks for more.
    QLoggingCategory::setFilterRules(u"quorin.codegen=false\nquorin.generators=false"_s);
    std::stop_source stop;
    const TerminationSignals signals;
    QObject::connect(&signals, &TerminationSignals::received, [&stop] { stop.request_stop(); });
    const Options options = optionsFrom(arguments);
    // Wait until the event loop is running, because the job can't end it before that.
    QMetaObject::invokeMethod(
        qApp, [options, &stop] { start(runJob(options, stop.get_token()), "running a job"); }, Qt::QueuedConnection);
    return QCoreApplication::exec();
}
