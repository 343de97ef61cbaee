/*
 * Proves a generated frontend from start to finish: the program writes an example project into a
 * temporary folder, the framework's own check steps validate it, and a Python script walks through
 * the served pages. Each check creates its own ProgramRun, so no files carry over from one check
 * to the next. Packages come either from a real npm installation or from a prepared folder, and
 * they must be in place before validate or walkThrough runs. An ASSERT only leaves the function it
 * stands in, so callers wrap a helper in ASSERT_NO_FATAL_FAILURE when later steps depend on it.
 */
#include "FrontendProof.h"
#include "../../HardNames.h"

#include "../../backend/slow/DebianPython.h"
#include "../../backend/slow/RunningService.h"
#include "generators/Npm.h"
#include "generators/web/WebFamilies.h"
#include "generators/web/WebProject.h"
#include "generators/web/WebValidation.h"
#include "ProgramRun.h"
#include "support/NpmPackages.h"

#include <QScopeGuard>

using namespace Qt::StringLiterals;

namespace {
// Relative to the working directory, like the other test paths here. The checks with a Python
// backend don't use it.
const QString backendPackages = u"tests/generators/web/slow/node"_s;

// Entities whose names and labels are likely to break generated code. Some clash with words of the
// language or its libraries (Promise, Form, class, default), some have equal or borrowed plurals
// (Sheep, and Client with the plural Records next to Record), Shoe refers to itself, and some
// aren't ASCII.
QList<EntityDefinition> awkwardEntities()
{
    // The delimiter `json` is needed because labels such as "Size (old)" contain a parenthesis
    // followed by a quote, which would end a plain raw string. Backslashes reach the JSON parser
    // untouched, so the label of `class` ends with a single backslash, which would swallow a
    // closing quote if it weren't escaped.
    const QByteArray entities = R"json([
        {"name": "Shoe", "label": "Men's {{Shoe}} <", "pluralName": "Men's {{Shoes}} */ </script>", "fields": [
            {"name": "class", "type": "string", "label": "Owner's \"<b>\" {{x}} `\\"}, {"name": "unit_price", "type": "number"},
            {"name": "CreatedAt", "type": "date"}, {"name": "twin", "type": "Shoe"}]},
        {"name": "Sheep", "pluralName": "Sheep", "fields": [
            {"name": "data", "type": "[Shoe]"}, {"name": "contactEmail", "type": "string"},
            {"name": "errors", "type": "date"}]},
        {"name": "Form", "fields": [{"name": "route", "type": "Sheep"}]},
        {"name": "Auth", "fields": [{"name": "code", "type": "string"}]},
        {"name": "Login", "fields": [{"name": "auth", "type": "Auth"}]},
        {"name": "Token", "fields": [{"name": "userId", "type": "number"}, {"name": "createdBy", "type": "string"}]},
        {"name": "Component", "fields": [{"name": "token", "type": "Token"}]},
        {"name": "Settings", "fields": [{"name": "theme", "type": "string"}]},
        {"name": "Client", "pluralName": "Records", "fields": [
            {"name": "website", "type": "string", "required": false}, {"name": "count", "type": "number", "required": false},
            {"name": "since", "type": "date", "required": false}, {"name": "default", "type": "boolean", "required": false},
            {"name": "schema", "type": "Form", "required": false}, {"name": "router", "type": "[Form]", "required": false},
            {"name": "size", "label": "Size (old)", "type": "number", "required": false}, {"name": "sizeChoice", "type": "boolean"},
            {"name": "logins", "label": "Logins (old)", "type": "[Login]", "required": false}, {"name": "loginsChoice", "type": "string"}]
},
        {"name": "Record", "fields": [{"name": "value", "type": "boolean"}]},
        {"name": "Promise", "fields": [{"name": "constructor", "type": "string"}]},
        {"name": "Übergröße", "fields": [{"name": "größe", "type": "date"}, {"name": "next", "type": "Promise"}]}])json";
    // Base has no fields at all, so forms and tables without any columns of their own are covered
    // too.
    return EntityDefinition::listFrom(Json::parse(entities).toArray()) +
               EntityDefinition::listFrom(Json::parse(HardNames::entities).toArray())
           << EntityDefinition{u"Base"_s, u"Bases"_s, {}};
}

/// Lets the program write the project with an `npm` that does nothing. On a busy computer, the real tools would exceed
/// their time limits.
void writeUnchecked(const ProgramRun& run)
{
    // Declared before the guard below, so PATH is restored before this folder is deleted.
    const QTemporaryDir tools;
    // `true` accepts any arguments and exits with 0, so each call of npm or npx counts as a
    // success although nothing is installed or built.
    for (const QString& tool : {u"npm"_s, u"npx"_s})
        QFile::link(u"/bin/true"_s, tools.filePath(tool));
    // Keeps the old PATH before the next line changes it, and also restores it when the ASSERT
    // below returns early.
    const auto restore = qScopeGuard([path = qgetenv("PATH")] { qputenv("PATH", path); });
    // The folder comes first so that its links win over the real tools. The rest of PATH stays,
    // because other programs must still be found.
    qputenv("PATH", tools.path().toUtf8() + ':' + qgetenv("PATH"));
    const ProcessResult ended = run.run();
    ASSERT_EQ(ended.status, 0) << ended.output.constData() << ended.errors.constData();
}

// The idle npm installs nothing, so the packages that the backend needs to run are copied in here.
void writeWithBackend(const ProgramRun& run)
{
    NpmPackages(backendPackages).copyInto(run.path(u"backend"_s));
    writeUnchecked(run);
}

// The request comes from the same job that the program received, so the service is started with
// matching settings. Only the output path is changed, to the backend's folder in this run.
CodeGenerationRequest backendOf(const ProgramRun& run)
{
    CodeGenerationRequest request = GenerationJob::request(run.job);
    request.outputPath = run.path(u"backend"_s);
    return request;
}

// Adds the job's administrator as `login` and keeps the other settings: {port: 8000} becomes
// {port: 8000, login: {email, password}}.
QJsonObject signingIn(const ProgramRun& run, QJsonObject setting = {})
{
    setting[u"login"] = QJsonObject{{u"email"_s, run.job[u"adminEmail"]}, {u"password"_s, run.job[u"adminPassword"]}};
    return setting;
}
} // namespace

void FrontendProof::worksWithAllFeaturesEnabled() const
{
    const ProgramRun run(example);
    ASSERT_NO_FATAL_FAILURE(writeWithBackend(run));
    ASSERT_NO_FATAL_FAILURE(installAndValidate(run));
    // Lives until the function returns, so both walks talk to the same backend.
    const RunningService service(backendOf(run));
    walkThrough(run, previewCommand, signingIn(run));
    // If a framework uses one command for both, a second walk would only repeat the first. The
    // walk through the development server also gets the path of the sources.
    if (startCommand != previewCommand)
        walkThrough(run, startCommand, signingIn(run, {{u"sources"_s, run.path(u"frontend/src"_s)}}));
}

void FrontendProof::isInstalledAndBuilt() const
{
    const ProgramRun run(example);
    ASSERT_NO_FATAL_FAILURE(writeWithBackend(run));
    installAndValidate(run);
}

void FrontendProof::worksAsStarted() const
{
    const ProgramRun run(example);
    ASSERT_NO_FATAL_FAILURE(writeWithBackend(run));
    // Copies the packages instead of installing them, and doesn't validate, because
    // isInstalledAndBuilt covers both.
    lendPackages(run);
    const RunningService service(backendOf(run));
    walkThrough(run, startCommand, signingIn(run));
}

void FrontendProof::worksWithAnExternalBackend() const
{
    ProgramRun run(u"web-app-react"_s);
    // The web app's job is the same for all frameworks. Only the framework is taken from this
    // proof's example, through a temporary ProgramRun that is used for nothing else.
    run.job[u"webFramework"] = ProgramRun(example).job.value(u"webFramework");
    run.job[u"includeDashboard"] = false;
    ASSERT_NO_FATAL_FAILURE(writeUnchecked(run));
    lendPackages(run);
    ASSERT_NO_FATAL_FAILURE(validate(run));
    walkThrough(run, previewCommand, {{u"hasDashboard"_s, false}, {u"standIn"_s, true}, {u"port"_s, 8080}});
}

// Doesn't run the program. It fills the templates directly through WebProject, once for the
// awkward entities and once for an empty list, each time in a new folder.
void FrontendProof::acceptsUnusualAndEmptyDataModels() const
{
    for (const QList<EntityDefinition>& entities : {awkwardEntities(), {}}) {
        const ProgramRun run(example);
        CodeGenerationRequest request = GenerationJob::request(run.job);
        request.backendFramework = BackendFramework::python;
        request.approvedEntities = entities;
        WebFamily family = webFamily(request.webFramework);
        // The family is a copy, so the larger plan affects this check only. Each file becomes a
        // group of its own, and buildFileListWithAuth then returns it with the planned ones.
        for (const QString& path : unplannedFiles)
            family.plan << WebPlanGroup{{path}};
        const WebProject project(family, {request});
        for (const PlannedFile& file : project.buildFileListWithAuth()) {
            const QString path = run.path(u"frontend/"_s + file.path);
            if (file.path == u"js/auth/authApi.js")
                continue; // written by the model
            const std::optional<QString> text = project.getStaticFileContent(file);
            // Must be checked before writing. If two entities led to the same path, the second
            // file would silently replace the first.
            ASSERT_TRUE(text && !QFile::exists(path)) << "no template, or planned twice: " << file.path.toStdString();
            writeFile(path, text->toUtf8());
        }
        lendPackages(run);
        // The hook runs after the packages are in place, because Angular's adds a link inside
        // node_modules, and before validation, so that what it adds is checked too.
        if (beforeChecks)
            beforeChecks(project, run.path(u"frontend"_s));
        validate(run, !entities.isEmpty()); // only a build notices names that aren't escaped properly
        // Without a script of its own, a framework is only validated here. There is no backend for
        // walk.py to sign in to.
        if (!script.isEmpty())
            walkThrough(run, previewCommand, {});
    }
}

void FrontendProof::worksAgainstPython() const
{
    useDebianPython();
    ProgramRun run(example);
    run.job[u"backendFramework"] = u"python"_s;
    // Unlike in writeUnchecked, the program finds the real npm and builds the project itself, so
    // the packages must be there before it starts.
    lendPackages(run);
    const ProcessResult ended = run.run();
    ASSERT_EQ(ended.status, 0) << ended.output.constData() << ended.errors.constData();
    // The exit status alone doesn't show that a build took place, so the result file is checked as
    // well.
    ASSERT_EQ(run.result()[u"buildSuccess"], true) << ended.output.constData();
    const RunningService service(backendOf(run));
    walkThrough(run, previewCommand, signingIn(run, {{u"port"_s, 8000}, {u"isSnakeCase"_s, true}}));
}

void FrontendProof::failsWithItsFrontend() const
{
    const ProgramRun run(example);
    NpmPackages(backendPackages).copyInto(run.path(u"backend"_s));
    lendPackages(run);
    // The text is valid JavaScript, so only a type check can reject it. The file is written before
    // the run, and no page needs to import it.
    writeFile(run.path(u"frontend/src/broken.ts"_s), "export const number: number = 'text';");
    const ProcessResult ended = run.run();
    // EXPECT instead of ASSERT, so that one run shows the status, the result, and the output
    // together. `success` is about writing files, while the status also covers the build.
    EXPECT_EQ(ended.status, 1);
    EXPECT_EQ(run.result()[u"success"], true) << "every file was written";
    EXPECT_TRUE(ended.output.contains("src/broken.ts")) << ended.output.constData();
}

// Does nothing for a framework without npm packages, so callers needn't make a distinction.
void FrontendProof::lendPackages(const ProgramRun& run) const
{
    if (!packages.isEmpty())
        NpmPackages(packages).copyInto(run.path(u"frontend"_s));
}

void FrontendProof::installAndValidate(const ProgramRun& run) const
{
    if (!packages.isEmpty()) {
        // The versions must be pinned before the installation, or npm could choose others.
        NpmPackages(packages).pinIn(run.path(u"frontend"_s));
        const BuildResult installation = await(Npm::install(run.path(u"frontend"_s), {}));
        ASSERT_EQ(installation.outcome, BuildResult::Outcome::passed) << installation.output.toStdString();
    }
    validate(run);
}

void FrontendProof::validate(const ProgramRun& run, bool isBuilt) const
{
    WebFamily family = webFamily(GenerationJob::request(run.job).webFramework);
    // Relies on the build being the last step. With the steps [types, build], a build that checks
    // types leaves [build], a build that doesn't keeps both, and isBuilt = false leaves [types]. A
    // single step is kept even if isBuilt is false, so there is always something to run.
    if (isBuilt && buildChecksTypes)
        family.checkSteps = {family.checkSteps.last()};
    else if (!isBuilt && family.checkSteps.size() > 1)
        family.checkSteps.removeLast();
    // A slow computer must not make a correct project fail, so the steps run without limits.
    for (WebCheckStep& step : family.checkSteps)
        step.limit.reset();
    const BuildResult result = await(WebValidation::runBuildValidation(family, run.path(u"frontend"_s), {}, {}));
    // A passed outcome isn't enough: errors found in the output fail the check as well.
    ASSERT_TRUE(result.outcome == BuildResult::Outcome::passed && result.errors.isEmpty())
        << result.output.toStdString();
}

void FrontendProof::walkThrough(const ProgramRun& run, const QString& command, QJsonObject setting) const
{
    ProcessCommand serving = ProcessCommand::shell(command);
    serving.folder = run.path(u"frontend"_s);
    // Local to this function, because worksWithAllFeaturesEnabled starts another server on the
    // same port afterwards.
    ListeningProcess server(serving, port);
    ASSERT_TRUE(server.tryToStart()) << server.output();

    // Applied last, so a framework's own value wins over the caller's if both set the same key.
    for (const QString& key : walk.keys())
        setting[key] = walk[key];
    const QString folder = u"tests/generators/web/slow"_s;
    // `env` sets PYTHONPATH so that a script in a subfolder, such as html/board.py, can import the
    // modules next to walk.py. With -B, Python leaves no __pycache__ in the source folders.
    const QStringList arguments = {u"PYTHONPATH="_s + folder, u"/usr/bin/python3"_s, u"-B"_s,
                                   folder + u'/' + (script.isEmpty() ? u"walk.py"_s : script),
                                   QString::fromUtf8(QJsonDocument(setting).toJson())};
    const ProcessResult walked =
        await(runProcess({.program = u"env"_s, .arguments = arguments}, {.mergesErrors = true}, {}));
    // Not fatal, so a second walk still takes place. The server's output is added because the
    // cause is often there and not in the script.
    EXPECT_TRUE(walked.succeeded()) << walked.output.constData() << server.output();
}
