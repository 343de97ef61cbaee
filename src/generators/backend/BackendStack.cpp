#include "generators/backend/BackendStack.h"

#include "codegen/CodeGenerationError.h"
#include "codegen/files/ProjectFiles.h"
#include "codegen/files/replies/CodeParser.h"
#include "generators/backend/Administrator.h"
#include "generators/backend/BackendPlan.h"
#include "generators/backend/BackendPrompts.h"
#include "generators/backend/BackendTemplates.h"
#include "generators/backend/BackendValues.h"
#include "generators/backend/ReadmeSupport.h"
#include "generators/ShellCommandRunner.h"
#include "generators/UsedFiles.h"

#include <algorithm>
#include <QRegularExpression>
#include <QVersionNumber>

using namespace Qt::StringLiterals;

namespace {
/// All other files are based on the data model, so the language model isn't asked to change it.
bool containsDataModel(const PlannedFile& file)
{
    return file.role == FileRole::model || file.role == FileRole::schema ||
           file.path.endsWith(u".sql", Qt::CaseInsensitive);
}

/// Ends a schema without tables, because some databases refuse a script without any statement.
const QString emptyStatement = u"\nSELECT 1;"_s;
} // namespace

StackTraits BackendStack::traits() const
{
    const BackendTraits& backend = backendOf(request());
    const QString name = displayName(backend.framework).toString();
    const bool isFullStack = request().appType == AppType::fullStack;
    return {.name = name,
            .configuration = u"Backend: %1, Database: %2"_s.arg(name, displayName(databaseOf(request()).type)),
            .folder = isFullStack ? u"backend"_s : QString(),
            .label = u"Backend"_s,
            .codePatterns = backend.codePatterns.toString().split(u'|') << u"-- "_s, // for the schema
            .changesManifests = backend.changesManifest,
            .lock = {backend.lock.first.toString(), backend.lock.second.toString()},
            .sourceSuffixes = backend.sourceSuffix.toString().split(u' ', Qt::SkipEmptyParts),
            .compilesAll = !backend.sourceSuffix.isEmpty(),
            .planning = Planning::backend,
            .webTemplate = isFullStack ? std::optional(request().webTemplate) : std::nullopt,
            .installCommand = backend.installLabel.toString()};
}

QStringList BackendStack::tools() const
{
    return backendOf(request()).tools.toString().split(u' ');
}

Task<ToolCheck> BackendStack::checkTools(std::stop_token stop)
{
    static const QRegularExpression version(uR"(\d+\.\d+(\.\d+)?)"_s);
    const QStringList requiredTools = tools();
    for (const QString& tool : requiredTools) {
        if (!co_await ShellCommandRunner::finds(tool, stop))
            co_return ToolCheck{.name = tool,
                                .missingForValidation = qtTrId("generators.backend.notChecked").arg(tool)};
    }
    const ProcessResult answer = co_await ShellCommandRunner::run(
        {requiredTools.first(), backendOf(request()).versionArgument.toString()}, {}, {}, stop);
    m_toolVersion = version.match(QString::fromUtf8(answer.output)).captured();
    co_return ToolCheck{.name = traits().name};
}

Task<Scaffold> BackendStack::scaffold(QString folder, std::stop_token)
{
    if (request().includeAuth)
        m_administrator = co_await Administrator::values(request(), folder);
    co_return Scaffold{folder};
}

QString BackendStack::prompt(Topic topic) const
{
    // If there are entities, the templates make up the whole service, and nothing would load any other files.
    const bool isAboutFileList = topic == Topic::architecture || topic == Topic::fileList;
    return isAboutFileList && !design().entities.isEmpty() ? QString() : BackendPrompts::planning(design(), topic);
}

void BackendStack::prepare()
{
    m_values = BackendValues::of(design());
    m_values[u"admin"_s] = m_administrator;
}

QList<PlannedFile> BackendStack::plan(const QStringList& suggestedPaths) const
{
    if (request().includeAuth && request().earlierEntities.isEmpty()) {
        using When = BackendFile::When;
        const auto count =
            std::ranges::count_if(traitsOf(request().backendFramework).files, [&](const BackendFile& file) {
                return file.when == When::withLogins ||
                       (file.when == When::withMongoLogins && !traitsOf(request().databaseType).isSql);
            });
        log(u"✓ Added %1 authentication files"_s.arg(count));
    }
    return BackendPlan::make(design(), suggestedPaths);
}

FileSource BackendStack::source(const PlannedFile& file, const ProjectPart& part) const
{
    if (file.role == FileRole::readme)
        return ReadmeSupport::source(design(), part);
    if (const std::optional<FixedText> text = fromTemplate(file, part.plan))
        return *text;
    return BackendPrompts::file(design(), file, part, m_toolVersion);
}

std::optional<QString> BackendStack::accept(const PlannedFile& file, QString reply, const QString&) const
{
    static const QRegularExpression creation(uR"(\b(CREATE\s+TABLE)\s+(IF\s+NOT\s+EXISTS\s+)?)"_s,
                                             QRegularExpression::CaseInsensitiveOption);
    if (file.role != FileRole::schema)
        return reply;
    reply.remove(emptyStatement); // from an earlier request
    if (!reply.contains(creation)) {
        static const QRegularExpression comments(uR"(\A(\s*--.*)+\s*\z)"_s);
        const bool storesNothing = reply.contains(comments) && CodeParser::placeholder(reply, u"--"_s).isEmpty();
        if (!storesNothing)
            return {};
        reply += emptyStatement;
    }
    reply.replace(creation, u"\\1 IF NOT EXISTS "_s); // the schema runs at every start
    if (!request().includeAuth)
        return reply;
    // If two tables have the same name, only the first is created, so the accounts' table has to come first.
    const QString accounts =
        BackendTemplates::fill(BackendTemplates::schemaName(request()), BackendValues::of(design()));
    return accounts + u'\n' + reply.remove(accounts);
}

QString BackendStack::remark(const PlannedFile& file, const QString& code) const
{
    if (file.role != FileRole::schema || code.contains(u"CREATE TABLE"_s, Qt::CaseInsensitive) ||
        code.contains(emptyStatement))
        return {};
    return u"It doesn't create a table. If there's nothing to store, write one comment that says so in a complete "
           "sentence."_s;
}

Repair BackendStack::repair(const PlannedFile& file, const QStringList& errors, const ProjectPart& part) const
{
    // Text from a template can be wrong only if it refers to a planned file that the model didn't provide.
    const std::optional<FixedText> text = fromTemplate(file, part.writtenFiles());
    if (containsDataModel(file) && (!text || text->text.trimmed() == part.text(file.path).trimmed()))
        return {.note = u"⏭ Skipping %1 - model/schema files are source of truth"_s.arg(file.path)};
    return text ? Repair{*text} : Stack::repair(file, errors, part);
}

QStringList BackendStack::usedFiles(const PlannedFile& file, const ProjectPart& part) const
{
    return filesUsedBy(file.path, part);
}

QString BackendStack::manifestFixPrompt(const QString& manifest, const BuildResult& failure) const
{
    return BackendTemplates::fill(request(), u"prompts/manifest-fix.txt"_s,
                                  {{u"errors"_s, QJsonArray::fromStringList(failure.errorLines())},
                                   {u"manifest"_s, manifest.trimmed()},
                                   {u"output"_s, failure.output.right(2000)}});
}

Task<StackFinish> BackendStack::finish(ProjectPart part, std::stop_token)
{
    const QList<PlannedFile> files = part.writtenFiles();
    if (design().entities.isEmpty() && std::ranges::count(files, FileRole::route, &PlannedFile::role) == 0)
        throw CodeGenerationError(CodeGenerationError::Kind::buildFailed, qtTrId("generators.backend.noRoutes"));
    if (request().includeAuth) {
        for (const QString& folder : {part.folder, request().outputPath}) // people may build container images from both
            addMissingLines(folder + u"/.dockerignore"_s, u"**/jwt-secret"_s);
    }
    co_return {};
}

BuildResult BackendStack::withVersionAdvice(BuildResult result) const
{
    const QString requiredVersion = prerequisitesOf(request()).section(u", "_s, 0, 0);
    const auto version = QVersionNumber::fromString(m_toolVersion);
    if (result.outcome != BuildResult::Outcome::failed || version.isNull() ||
        version >= QVersionNumber::fromString(requiredVersion.section(u' ', -1)))
        return result;
    return {.outcome = BuildResult::Outcome::notChecked,
            .output = qtTrId("generators.backend.tooOld").arg(requiredVersion, m_toolVersion)};
}

Task<BuildResult> BackendStack::runCheckScript(QStringList command, QString folder, std::stop_token stop)
{
    const ProcessResult script = co_await ShellCommandRunner::run(command, folder, {}, stop);
    BuildResult result{.outcome = script.succeeded() ? BuildResult::Outcome::passed : BuildResult::Outcome::failed,
                       .output = QString::fromUtf8(script.output)};
    for (const QString& line : result.output.split(u'\n')) {
        if (line.startsWith(u"error\t"))
            result.errors << BuildError{line.section(u'\t', 1, 1), line.section(u'\t', 2)};
    }
    co_return result;
}

std::optional<FixedText> BackendStack::fromTemplate(const PlannedFile& file, const QList<PlannedFile>& files) const
{
    const QString name = BackendTemplates::nameFor(design(), file);
    if (name.isEmpty())
        return {};
    if (file.subject.isEmpty())
        return FixedText{BackendTemplates::fill(name, BackendValues::withFiles(m_values, design(), files))};

    const QList<EntityDefinition> entities = BackendPlan::knownEntities(design());
    QJsonObject values = m_values;
    values[u"entity"_s] = m_values.value(
        u"entities")[std::ranges::find(entities, file.subject, &EntityDefinition::name) - entities.begin()];
    return FixedText{BackendTemplates::fill(name, values)};
}
