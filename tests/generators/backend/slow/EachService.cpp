/*
 * Runs a test against a freshly generated service for each requested database. A table gives each
 * language its package folder and a hook that runs before generation. Each round empties the
 * language's project folder except for the packages, generates and builds the project, writes its
 * `.env`, starts it and calls the test. The test gets references to objects of the round, so it
 * must not keep them.
 */
#include "EachService.h"

#include "DebianGo.h"
#include "DebianPython.h"

#include <QDir>

using namespace Qt::StringLiterals;

namespace {
const struct Language
{
    BackendFramework framework;
    QString installed;                      ///< the folder of its packages
    void (*prepare)(const QString& folder); ///< makes the installation work offline
} languages[] = {
    {BackendFramework::nodeJS, u"node_modules"_s,
     [](const QString& folder) { NpmPackages(nodePackages).pinIn(folder); }},
    {BackendFramework::python, u"venv"_s, [](const QString&) { useDebianPython(); }},
    {BackendFramework::go, u"go"_s, [](const QString&) {}},
    {BackendFramework::java, u"java"_s, [](const QString&) {}},
};

/// The project folder for all services in this language. Everything except the packages is deleted, so only the first
/// service installs them.
QString projectFolder(const Language& language)
{
    // Static, so the packages outlive this call and the next service in the same process finds
    // them.
    static const QTemporaryDir projects;
    const QDir folder(projects.filePath(language.installed + u"-project"_s));
    for (const QFileInfo& entry : folder.entryInfoList(QDir::AllEntries | QDir::Hidden | QDir::NoDotAndDotDot)) {
        if (entry.fileName() != language.installed)
            EXPECT_TRUE(entry.isDir() ? QDir(entry.filePath()).removeRecursively() : QFile::remove(entry.filePath()));
    }
    return folder.path();
}
} // namespace

void withEachService(BackendFramework framework, const QList<DatabaseType>& databases, CodeGenerationRequest request,
                     const std::function<void(const ServiceUnderTest&)>& test, const QString& settings)
{
    // The framework needs an entry in the table, because the search result is dereferenced
    // directly.
    const Language& language = *std::ranges::find(languages, framework, &Language::framework);
    // The Go module proxy has to run from the first build to the last, so it belongs to the
    // function and not to a round.
    const auto go = framework == BackendFramework::go ? std::make_unique<DebianGo>() : nullptr;
    request.backendFramework = framework;
    request.appName = u"Bob's `Café` ${x} \"{y}\""_s;
    for (const DatabaseType type : databases) {
        request.databaseType = type;
        const DatabaseTraits& database = databaseOf(request);
        // A database without a setting needs no server. The pointer stays null, and so does the
        // test's `database`.
        const auto server = database.setting.isEmpty() ? nullptr : std::make_unique<DatabaseServer>(database.type);
        SCOPED_TRACE(displayName(database.type).toString().toStdString());
        request.outputPath = projectFolder(language);
        language.prepare(request.outputPath);
        BackendJob job;
        job.request = request;
        // A failed build returns from the function, so the databases after it aren't tried.
        ASSERT_EQ(job.generate().buildValidated, true) << job.log();
        if (go)
            EXPECT_EQ(await(runProcess({u"gofmt"_s, {u"-l"_s, request.outputPath}})).output, "");

        const bool usesSpring = framework == BackendFramework::java && database.isSql;
        const QString address = !server      ? QString()
                                : usesSpring ? server->springSetting()
                                             : server->settingForNewDatabase();
        const QByteArray example = readFileIfPresent(request.outputPath + u"/.env.example"_s).value_or("");
        writeFile(request.outputPath + u"/.env"_s, example + (address + u'\n' + settings).toUtf8());
        // Declared after the server, so it's destroyed before its database goes away.
        RunningService service(request);
        test({request, service, server.get()});
    }
}
