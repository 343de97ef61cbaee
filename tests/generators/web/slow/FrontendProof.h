#pragma once

#include "../../backend/BackendJob.h"
#include "../../backend/slow/RunningService.h"
#include "base/Process.h"
#include "generators/web/WebProject.h"
#include "generators/web/WebValidation.h"
#include "ProgramRun.h"
#include "support/NpmPackages.h"

#include <csignal>
#include <QScopeGuard>
#include <QTcpSocket>

/// What every family must stand with the real tools. Its suite fills this in and makes the calls.
struct FrontendProof
{
    QString example;  ///< a full-stack job with the bookshop's entities, logins and dashboard
    QString packages; ///< the folder of its lock file; empty without npm
    QString startCommand = QStringLiteral("npm run dev");
    quint16 port = 5173;
    QJsonObject walk = {};           ///< where it departs from the DEFAULTS of walk.py
    QStringList unplannedFiles = {}; ///< that have a template but stand in no plan

    /// Generates, installs and builds the example, starts both halves and walks through the pages.
    void worksInTheBrowser(bool hasLoginAndDashboard) const
    {
        using namespace Qt::StringLiterals;
        ProgramRun run(example);
        run.job[u"includeAuth"] = hasLoginAndDashboard;
        run.job[u"includeDashboard"] = hasLoginAndDashboard;
        if (!hasLoginAndDashboard)
            run.job[u"entities"] = ProgramRun(u"web-app-react"_s).job.value(u"entities");
        NpmPackages(u"tests/generators/web/slow/node"_s).pinIn(run.path(u"backend"_s));
        ASSERT_NO_FATAL_FAILURE(build(run));

        CodeGenerationRequest request = GenerationJob::request(run.job);
        request.outputPath = run.path(u"backend"_s);
        const RunningService service(request);
        const QJsonObject login{{u"email"_s, request.adminEmail}, {u"password"_s, request.adminPassword}};
        walkThrough(run.path(u"frontend"_s), {{u"login"_s, hasLoginAndDashboard ? login : QJsonValue()},
                                              {u"hasDashboard"_s, hasLoginAndDashboard}});
    }

    /// A web app alone builds and calls port 8080. Rewritten for a Python backend, it speaks snake_case to port 8000.
    void worksAgainstStandIns(const QString& webAppExample) const
    {
        using namespace Qt::StringLiterals;
        ProgramRun run(webAppExample);
        ASSERT_NO_FATAL_FAILURE(build(run));
        const QString frontend = run.path(u"frontend"_s);
        CodeGenerationRequest request = GenerationJob::request(run.job);
        walkThrough(frontend, {{u"hasDashboard"_s, request.includeDashboard}, {u"standIn"_s, true}, {u"port"_s, 8080}});

        request.appType = AppType::fullStack;
        request.backendFramework = BackendFramework::python;
        write(request, frontend);
        walkThrough(frontend, {{u"hasDashboard"_s, request.includeDashboard},
                               {u"standIn"_s, true},
                               {u"port"_s, 8000},
                               {u"isSnakeCase"_s, true}});
    }

    /// The program ends with 1 when the backend is sound and the frontend is not.
    void failsWithItsFrontend() const
    {
        using namespace Qt::StringLiterals;
        ProgramRun run(example);
        NpmPackages(u"tests/generators/web/slow/node"_s).pinIn(run.path(u"backend"_s));
        NpmPackages(packages).pinIn(run.path(u"frontend"_s));
        writeFile(run.path(u"frontend/src/broken.ts"_s), "export const number: number = 'text';");
        const ProcessResult ended = run.run();
        EXPECT_EQ(ended.status, 1);
        EXPECT_EQ(run.result()[u"success"], true) << "every file was written";
        EXPECT_TRUE(ended.output.contains("src/broken.ts")) << ended.output.constData();
    }

    /// The checks find nothing in a project with awkward names, nor in one without entities.
    void buildsWithAwkwardEntities() const
    {
        using namespace Qt::StringLiterals;
        QList<EntityDefinition> awkward = EntityDefinition::listFrom(Json::parse(R"([
            {"name": "Shoe", "pluralName": "Men's {Shoes} */ <b>", "fields": [
                {"name": "class", "type": "string"}, {"name": "unit_price", "type": "number"},
                {"name": "CreatedAt", "type": "date"}, {"name": "twin", "type": "Shoe"}]},
            {"name": "Sheep", "pluralName": "Sheep", "fields": [
                {"name": "data", "type": "[Shoe]"}, {"name": "contactEmail", "type": "string"},
                {"name": "errors", "type": "date"}]},
            {"name": "Form", "fields": [{"name": "route", "type": "Sheep"}]},
            {"name": "Auth", "fields": [{"name": "code", "type": "string"}]},
            {"name": "Login", "fields": [{"name": "auth", "type": "Auth"}]},
            {"name": "Settings", "fields": [{"name": "theme", "type": "string"}]},
            {"name": "Ewe", "pluralName": "Records", "fields": [{"name": "tag", "type": "string"}]},
            {"name": "Record", "fields": [{"name": "value", "type": "boolean"}]}])")
                                                                         .toArray());
        awkward << EntityDefinition{u"Base"_s, u"Bases"_s, {}};
        for (const QList<EntityDefinition>& entities : {awkward, {}}) {
            BackendJob job(example);
            job.request.backendFramework = BackendFramework::python;
            job.request.approvedEntities = entities;
            const WebFamily& family = *webFamily(job.request.webFramework);
            write(job.request, job.folder.path());
            if (!packages.isEmpty())
                QFile::link(NpmPackages(packages).modules(), job.folder.filePath(u"node_modules"_s));
            const BuildResult result = await(WebValidation::runBuildValidation(family, job.folder.path(), {}, {}));
            EXPECT_TRUE(result.outcome == BuildResult::Outcome::passed && result.errors.isEmpty())
                << result.output.toStdString();
        }
    }

    void build(ProgramRun& run) const
    {
        if (!packages.isEmpty())
            NpmPackages(packages).pinIn(run.path(QStringLiteral("frontend")));
        const ProcessResult ended = run.run();
        ASSERT_EQ(ended.status, 0) << ended.output.constData() << ended.errors.constData();
        ASSERT_EQ(run.result()[u"buildSuccess"], true) << ended.output.constData();
    }

    /// The frontend's files alone, without a run.
    void write(const CodeGenerationRequest& request, const QString& folder) const
    {
        const WebProject project(*webFamily(request.webFramework), {request});
        QList<PlannedFile> files = project.buildFileListWithAuth();
        for (const QString& path : unplannedFiles)
            files << PlannedFile{path};
        for (const PlannedFile& file : std::as_const(files))
            writeFile(folder + u'/' + file.path, project.getStaticFileContent(file).value_or(QString()).toUtf8());
    }

    /// Starts the frontend and runs walk.py with this setting.
    void walkThrough(const QString& frontend, QJsonObject setting) const
    {
        using namespace Qt::StringLiterals;
        const auto listens = [this] {
            QTcpSocket socket;
            socket.connectToHost(u"localhost"_s, port);
            return socket.waitForConnected();
        };
        QProcess server;
        ProcessCommand command = ProcessCommand::shell(startCommand);
        command.folder = frontend;
        server.setProcessChannelMode(QProcess::ForwardedChannels);
        await(startInOwnGroup(&server, command));
        const auto end = qScopeGuard([&, group = pid_t(server.processId())] {
            ::kill(-group, SIGKILL);
            server.waitForFinished();
            EXPECT_TRUE(waitUntil([&] { return !listens(); }));
        });
        ASSERT_TRUE(waitUntil(listens));

        for (const QString& key : walk.keys())
            setting[key] = walk[key];
        QProcess python;
        python.setProcessChannelMode(QProcess::ForwardedChannels);
        python.start(u"/usr/bin/python3"_s, {u"-B"_s, u"tests/generators/web/slow/walk.py"_s,
                                             QString::fromUtf8(QJsonDocument(setting).toJson())});
        ASSERT_TRUE(python.waitForFinished(-1));
        EXPECT_TRUE(python.exitStatus() == QProcess::NormalExit && python.exitCode() == 0);
    }
};
