#pragma once

#include "../../backend/BackendJob.h"
#include "../../backend/slow/RunningService.h"
#include "base/Process.h"
#include "generators/web/WebProject.h"
#include "generators/web/WebValidation.h"
#include "support/NpmPackages.h"

#include <QScopeGuard>

/// What every family must stand with the real tools. Its suite fills this in and makes the three calls.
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
        BackendJob job(example);
        job.request.includeAuth = job.request.includeDashboard = hasLoginAndDashboard;
        if (!hasLoginAndDashboard)
            job.request.approvedEntities = BackendJob(u"web-app-react"_s).request.approvedEntities;
        const QString backend = job.folder.filePath(u"backend"_s);
        const QString frontend = job.folder.filePath(u"frontend"_s);
        NpmPackages(u"tests/generators/web/slow/node"_s).pinIn(backend);
        if (!packages.isEmpty())
            NpmPackages(packages).pinIn(frontend);
        ASSERT_EQ(job.generate().buildValidated, true) << job.log();

        job.request.outputPath = backend;
        const RunningService service(job.request);
        QProcess server;
        ProcessCommand command = ProcessCommand::shell(startCommand);
        command.folder = frontend;
        server.setProcessChannelMode(QProcess::ForwardedChannels);
        await(startInOwnGroup(&server, command));
        const auto end = qScopeGuard([&server, group = pid_t(server.processId())] {
            ::kill(-group, SIGKILL);
            server.waitForFinished();
        });
        ASSERT_TRUE(waitUntil([&] {
            QTcpSocket socket;
            socket.connectToHost(u"localhost"_s, port);
            return socket.waitForConnected();
        }));

        QJsonObject setting = walk;
        const QJsonObject login{{u"email"_s, job.request.adminEmail}, {u"password"_s, job.request.adminPassword}};
        setting[u"login"] = hasLoginAndDashboard ? login : QJsonValue();
        setting[u"hasDashboard"] = hasLoginAndDashboard;
        QProcess python;
        python.setProcessChannelMode(QProcess::ForwardedChannels);
        python.start(u"/usr/bin/python3"_s,
                     {u"tests/generators/web/slow/walk.py"_s, QString::fromUtf8(QJsonDocument(setting).toJson())});
        ASSERT_TRUE(python.waitForFinished(-1));
        EXPECT_TRUE(python.exitStatus() == QProcess::NormalExit && python.exitCode() == 0);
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
            {"name": "Record", "fields": [{"name": "value", "type": "boolean"}]}])")
                                                                         .toArray());
        awkward << EntityDefinition{u"Base"_s, u"Bases"_s, {}};
        for (const QList<EntityDefinition>& entities : {awkward, {}}) {
            BackendJob job(example);
            job.request.backendFramework = BackendFramework::python;
            job.request.approvedEntities = entities;
            const WebFamily& family = *webFamily(job.request.webFramework);
            const WebProject project(family, {job.request});
            QList<PlannedFile> files = project.buildFileListWithAuth();
            for (const QString& path : unplannedFiles)
                files << PlannedFile{path};
            for (const PlannedFile& file : std::as_const(files))
                writeFile(job.folder.filePath(file.path), project.getStaticFileContent(file).value_or(u""_s).toUtf8());
            if (!packages.isEmpty())
                QFile::link(NpmPackages(packages).modules(), job.folder.filePath(u"node_modules"_s));
            const BuildResult result = await(WebValidation::runBuildValidation(family, job.folder.path(), {}, {}));
            EXPECT_TRUE(result.outcome == BuildResult::Outcome::passed && result.errors.isEmpty())
                << result.output.toStdString();
        }
    }
};
