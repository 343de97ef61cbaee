/*
 * Adapts the general backend steps to Spring Boot with Maven or Gradle, and to projects that start
 * from an imported one. The scaffold writes the imported files and remembers their paths in
 * m_imported; planning and repairing read that list, so the scaffold has to come first for them to
 * see it. Accepted Java files get the package of their path, and manifests get their dependencies
 * from SpringDependencies. Installing and checking run the build tool and turn its output into a
 * BuildResult.
 */
#include "generators/backend/java/JavaStack.h"

#include "base/Log.h"
#include "generators/backend/Backends.h"
#include "generators/backend/CompilerErrors.h"
#include "generators/backend/java/SpringDependencies.h"
#include "generators/backend/java/SpringImport.h"
#include "generators/ShellCommandRunner.h"

#include <QFileInfo>
#include <QRegularExpression>
#include <QVersionNumber>

using namespace Qt::StringLiterals;

namespace {
// Splits the command at each space, so no argument may contain one, and two spaces in a row would
// give an empty argument. The strings are taken by value because a suspended coroutine can outlive
// the caller's temporaries.
Task<BuildResult> run(QString command, QString folder, std::stop_token stop)
{
    const ProcessResult tool = co_await ShellCommandRunner::run(command.split(u' '), folder, {}, stop);
    co_return CompilerErrors::resultOf(tool, folder);
}

/// "com/app/models/Book.java" belongs in "model", where the other classes look for it.
QString withSingularFolders(QString path)
{
    // The slashes on both sides limit this to whole folder names, so BookServices.java keeps its
    // name.
    static const QRegularExpression plural(u"/(model|controller|service|exception)s/"_s);
    return path.replace(plural, u"/\\1/"_s).replace(u"/repositories/"_s, u"/repository/"_s);
}
} // namespace

QStringList JavaStack::tools() const
{
    // A wrapper in the imported project fetches its own Gradle, so only Java has to be installed,
    // and checkTools() skips the version check.
    const auto& imported = request().springInitializerConfig;
    const bool includesGradle =
        imported && !request().useMaven() && QFileInfo::exists(imported->extractedPath + u"/gradlew"_s);
    return includesGradle ? QStringList{u"java"_s} : BackendStack::tools();
}

Task<ToolCheck> JavaStack::checkTools(std::stop_token stop)
{
    static const QRegularExpression version(u"^Gradle (\\S+)"_s, QRegularExpression::MultilineOption);
    ToolCheck check = co_await BackendStack::checkTools(stop);
    // Keeps the report about a missing tool, which the version check below could otherwise
    // replace.
    if (!check.missingForValidation.isEmpty() || !tools().contains(u"gradle"_s))
        co_return check;
    const ProcessResult answer = co_await ShellCommandRunner::run({u"gradle"_s, u"--version"_s}, {}, {}, stop);
    // Without a version in the output this is empty, which parses as a null version and so counts
    // as too old.
    const QString installed = version.match(QString::fromUtf8(answer.output)).captured(1);
    // From "Java 17+, Gradle 8.4+" this takes "Gradle 8.4+", and the comparison below parses
    // "8.4+" as 8.4. Versions compare by number, so 8.10 is newer than 8.4.
    const QString needed = prerequisitesOf(request()).section(u", "_s, 1);
    if (QVersionNumber::fromString(installed) < QVersionNumber::fromString(needed.section(u' ', -1)))
        check = {.name = needed, .missingForValidation = qtTrId("generators.backend.tooOld").arg(needed, installed)};
    co_return check;
}

Task<Scaffold> JavaStack::scaffold(QString folder, std::stop_token stop)
{
    Scaffold created = co_await BackendStack::scaffold(folder, stop);
    if (request().springInitializerConfig) {
        const auto tell = [this](const QString& line) { log(line); };
        created.files = m_imported = SpringImport::initializeSpringInitializerProject(folder, design(), tell);
    }
    co_return created;
}

QList<PlannedFile> JavaStack::plan(const QStringList& suggestedPaths) const
{
    if (!design().entities.isEmpty())
        logLine(
            u"📋 [CodeGen] Using deterministic Java file structure with %1 entities"_s.arg(design().entities.size()));
    QStringList paths;
    for (const QString& path : suggestedPaths)
        paths << withSingularFolders(path);
    QList<PlannedFile> files = BackendStack::plan(paths);
    if (const auto& imported = request().springInitializerConfig) {
        // Before the scaffold has run, m_imported is empty and only the configuration's own list
        // counts.
        const QStringList included = m_imported + imported->importedFiles();
        // The last test looks at the first part of the path: data/.gitkeep is skipped if the
        // imported directories include data.
        const qsizetype skipped = files.removeIf([&](const PlannedFile& file) {
            // Our lines are added to the imported .gitignore, so that nobody commits data or secrets.
            return file.path != u".gitignore" &&
                   (file.role == FileRole::entry || included.contains(file.path) ||
                    imported->importedDirectories().contains(file.path.section(u'/', 0, 0)));
        });
        if (skipped > 0)
            log(u"✓ Skipping %1 files already imported from Spring Initializer"_s.arg(skipped));
    }
    return files;
}

FileSource JavaStack::source(const PlannedFile& file, const ProjectPart& part) const
{
    const FileSource source = BackendStack::source(file, part);
    if (file.role != FileRole::manifest)
        return source;
    // The base class has to give a manifest as FixedText, otherwise std::get throws.
    return FixedText{SpringDependencies::addedTo(std::get<FixedText>(source).text, request())};
}

std::optional<QString> JavaStack::accept(const PlannedFile& file, QString reply, const QString& before) const
{
    // The type's name has to be followed by an opening brace before any semicolon, so import lines
    // alone aren't enough.
    static const QRegularExpression type(uR"(\b(class|interface|enum|record) \w[^;]*\{)"_s);
    static const QRegularExpression declaration(uR"(^[ \t]*package [^;\n]*;\s*)"_s,
                                                QRegularExpression::MultilineOption);
    static const QRegularExpression folders(uR"(^src/\w+/java/(.+)/[^/]+\.java$)"_s);
    if (file.path.endsWith(u".java") && !reply.contains(type)) {
        logLine(u"⚠️ [CodeParser] Java/Kotlin file has no recognizable code"_s);
        return {};
    }
    if (file.role == FileRole::manifest && !SpringDependencies::differOnlyInDependencies(reply, before))
        return {};
    // src/main/java/com/app/model/Book.java gives com.app.model, which replaces the reply's own
    // declaration. A file directly in the java folder has no match and keeps its reply.
    if (QString package = folders.match(file.path).captured(1); !package.isEmpty())
        reply = u"package %1;\n\n"_s.arg(package.replace(u'/', u'.')) + reply.remove(declaration);
    return BackendStack::accept(file, reply, before);
}

Task<BuildResult> JavaStack::install(ProjectPart part, std::stop_token stop)
{
    if (request().useMaven())
        co_return co_await run(u"mvn --batch-mode --quiet dependency:resolve"_s, part.folder, stop);
    if (QFileInfo::exists(part.fullPath(u"gradlew"_s)))
        co_return {};
    co_return withVersionAdvice(co_await run(u"gradle wrapper --no-daemon --console=plain"_s, part.folder, stop));
}

QString JavaStack::manifestFixPrompt(const QString& manifest, const BuildResult& failure) const
{
    return request().useMaven() ? BackendStack::manifestFixPrompt(manifest, failure) : QString();
}

Task<BuildResult> JavaStack::check(ProjectPart part, std::stop_token stop)
{
    // Needs the gradlew that install() created or found.
    if (!request().useMaven())
        co_return withVersionAdvice(
            co_await run(u"./gradlew compileJava --no-daemon --console=plain"_s, part.folder, stop));
    // javac would run annotation processors, even from a dependency that a model made up. An imported
    // project may need its own.
    const QString processors = request().springInitializerConfig ? QString() : u" -Dmaven.compiler.proc=none"_s;
    co_return withVersionAdvice(co_await run(u"mvn --batch-mode --quiet compile"_s + processors, part.folder, stop));
}

Repair JavaStack::repair(const PlannedFile& file, const QStringList& errors, const ProjectPart& part) const
{
    if (m_imported.contains(file.path) || file.role == FileRole::manifest)
        return {.note = u"Leaving %1 as it is"_s.arg(file.path)};
    return BackendStack::repair(file, errors, part);
}
