/*
 * Generates the frontend from templates, installs its packages, and checks the build. `prepare`
 * creates the project from the framework's family and the design, and `plan`, `source`, and
 * `askModel` dereference it without a check, so it has to run first. `install` keeps its result
 * for `check`, which passes it on to the validation. Whether there is a backend changes much of
 * the behavior: the tools needed, the order of files, the prompts, and the extent of the check.
 */
#include "generators/web/WebAppCoordinator.h"

#include "base/Files.h"
#include "base/Log.h"
#include "base/text/Text.h"
#include "codegen/CodeGenerationError.h"
#include "codegen/design/entities/DataModel.h"
#include "codegen/design/entities/ModelDesignSupport.h"
#include "codegen/design/HiddenRecords.h"
#include "codegen/files/PromptBuilder.h"
#include "codegen/names/Identifier.h"
#include "generators/backend/ReadmeSupport.h"
#include "generators/FilePriority.h"
#include "generators/Npm.h"
#include "generators/ShellCommandRunner.h"
#include "generators/web/WebValidation.h"
#include "generators/web/WebValues.h"

#include <QFileInfo>
#include <span>

using namespace Qt::StringLiterals;

StackTraits WebAppCoordinator::traits() const
{
    const QString name = displayName(family().framework).toString();
    return {.name = name,
            .configuration = u"Frontend: "_s + name,
            .folder = u"frontend"_s,
            .label = u"Frontend"_s,
            .codePatterns = {u"import "_s, u"export "_s, u"const "_s, u"function "_s, u"<"_s},
            .lock = {u"package.json"_s, u"package-lock.json"_s},
            .sourceSuffixes = {u".ts"_s, u".tsx"_s, u".vue"_s, u".svelte"_s, u".js"_s},
            .compilesAll = true,
            .repairsErrors = false,
            .planning = Planning::backend,
            .webTemplate = request().webTemplate,
            .installCommand = u"npm install"_s};
}

Task<ToolCheck> WebAppCoordinator::checkTools(std::stop_token stop)
{
    const std::pair<QString, QString> tools[] = {{u"node"_s, u"Node.js"_s}, {u"npm"_s, u"npm"_s}};
    // The number of tools taken from the start of the array, so Node.js must stay first. A family
    // with npm needs both. One without npm needs only Node.js if there is a backend, and nothing
    // otherwise.
    const size_t needed = family().usesNpm ? 2 : hasBackend() ? 1 : 0;
    for (const auto& [program, name] : std::span(tools).first(needed)) {
        // Stops at the first tool that doesn't run, so at most one is reported.
        if (!(co_await ShellCommandRunner::run({program, u"--version"_s}, {}, {}, stop)).succeeded())
            co_return ToolCheck{.name = name, .missingForValidation = qtTrId("generators.web.notChecked").arg(name)};
    }
    co_return ToolCheck{.name = traits().name};
}

// Topics other than the data model and the requirements get an empty prompt.
QString WebAppCoordinator::prompt(Topic topic) const
{
    if (topic == Topic::dataModel)
        return ModelDesignSupport::buildPrompt(request().appName, design().requirements, ModelDesignAppType::general,
                                               request().includeAuth);
    return topic == Topic::requirements ? PromptBuilder::buildRequirementsExpansionPrompt(request()) : QString();
}

void WebAppCoordinator::prepare()
{
    // A backend may have routes without a data model.
    if (!hasBackend() && WebValues::entitiesWithPages(design()).isEmpty())
        throw CodeGenerationError(CodeGenerationError::Kind::buildFailed, qtTrId("generators.web.noEntities"));
    // Calling this again replaces the earlier project, so the files follow the current design.
    m_project.emplace(family(), design());
}

// The suggested paths are ignored, since the templates determine the files. Only a whole web app
// is sorted by priority here; with a backend, the project's own order is kept.
QList<PlannedFile> WebAppCoordinator::plan(const QStringList&) const
{
    const QList<PlannedFile> files = m_project->buildFileListWithAuth();
    logLine(u"✅ [Quorin] File list from webApp templates: %1 files"_s.arg(files.size()));
    return hasBackend() ? files : sortedByPriority(files, u"frontend/"_s);
}

// Tries the cheapest source first: the readme, then a template, then the file from an earlier
// request, and finally the model.
FileSource WebAppCoordinator::source(const PlannedFile& file, const ProjectPart& part) const
{
    if (file.role == FileRole::readme) {
        return FixedText{m_project->fill(
            u"readme.md"_s,
            {{u"frontend"_s, ReadmeSupport::getWebConfig(request())},
             {u"scope"_s, HiddenRecords::withNotice(DataModel::scope(design().entities, request()), design())}})};
    }
    if (const std::optional<QString> text = m_project->getStaticFileContent(file))
        return FixedText{*text};
    // The only file left is the module for signing in, and no later request changes that module.
    const QString path = part.fullPath(file.path);
    // A file that an earlier request left unfinished is written again. If a finished file can't be
    // read because it's no longer there, control also falls through to the model.
    if (!request().earlierRequests.isEmpty() && !request().unfinishedFiles.contains(path)) {
        if (const std::optional<QByteArray> text = readFileIfPresent(path))
            return FixedText{QString::fromUtf8(*text)};
    }
    return askModel(file, part);
}

// An empty result rejects the reply. An accepted reply is returned unchanged.
std::optional<QString> WebAppCoordinator::accept(const PlannedFile& file, QString reply, const QString&) const
{
    if (!WebValidation::isValidCodeResponse(family(), reply, file.path))
        return {};
    return reply;
}

Task<BuildResult> WebAppCoordinator::install(ProjectPart part, std::stop_token stop)
{
    // Without npm, nothing is run and `m_installation` keeps its initial value, which is then
    // returned.
    if (family().usesNpm) {
        logLine(u"🔧 [%1Validation] Running npm install at %2"_s.arg(family().name, part.folder));
        m_installation = co_await Npm::installWithin(part.folder, family().installLimit, stop);
    }
    co_return BuildResult(m_installation);
}

Task<BuildResult> WebAppCoordinator::check(ProjectPart part, std::stop_token stop)
{
    // A copy, because the steps are changed below and `family()` returns a reference to a shared
    // description.
    WebFamily checked = family();
    if (!hasBackend()) {
        // This has to come before the calls to `last`, which require a list that isn't empty.
        if (checked.checkSteps.isEmpty())
            co_return BuildResult{.output = u"No build validation needed for plain HTML"_s};
        checked.checkSteps = {checked.checkSteps.last()}; // for a web app, the build is enough
        // Overrides the step's own limit, whether or not it has one.
        checked.checkSteps.last().limit = std::chrono::seconds(120);
    }
    const BuildResult result = co_await WebValidation::runBuildValidation(checked, part.folder, m_installation, stop);
    // Only the log is shortened to 2000 characters. The caller gets the complete output.
    logLine(u"📋 [CodeGen] Frontend build output: "_s + firstCharacters(result.output, 2000));
    co_return result;
}

Task<StackFinish> WebAppCoordinator::finish(ProjectPart, std::stop_token)
{
    if (design().entities.isEmpty())
        throw CodeGenerationError(CodeGenerationError::Kind::buildFailed, qtTrId("generators.web.noEntities"));
    log(u"✓ Frontend generation complete"_s);
    co_return {};
}

// Returns the prompts for one file, from the most detailed to the simplest. A whole web app gets
// the full prompt twice and then the bare guidance. In a full-stack project, the templates supply
// the prompts, along with a placeholder text for the file.
Ladder WebAppCoordinator::askModel(const PlannedFile& file, const ProjectPart& part) const
{
    const QString guidance = m_project->getFileGuidance(file);
    if (!hasBackend()) {
        const QString full =
            PromptBuilder::buildSingleFilePrompt(design(), traits().name, file.path, part.plan, {}, guidance);
        return {{full, full, guidance}};
    }
    const QFileInfo name(file.path);
    // For src/stores/session.ts, `component` is derived from "session", `isTs` is true, and
    // `isTsx` is false. For any other suffix, both flags are false.
    const QJsonObject values{{u"path"_s, file.path},
                             {u"guidance"_s, guidance},
                             {u"component"_s, Identifier::from(name.completeBaseName())},
                             {u"isTsx"_s, name.suffix() == u"tsx"},
                             {u"isTs"_s, name.suffix() == u"ts"}};
    const QString simple = m_project->fill(u"prompts/simple-file.txt"_s, values);
    return {{m_project->fill(u"prompts/file.txt"_s, values), simple, simple},
            m_project->fill(u"shared/placeholder.txt"_s, values)};
}
