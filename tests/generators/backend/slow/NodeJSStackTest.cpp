/*
 * Checks how generated Node.js projects are installed, checked, repaired and run. Most of the work
 * goes through a job: a scripted model answers prompts that contain a given text, the job
 * generates a project in its folder, and a running service then answers real requests. The first
 * test instead hands a folder of faulty files straight to the stack's check. Packages have to be
 * pinned or linked in the folder before the generation or check that needs them.
 */
#include "generators/backend/node/NodeJSStack.h"
#include "../BackendJob.h"
#include "DatabaseServer.h"
#include "RunningService.h"

#include <gmock/gmock.h>
#include <QCoreApplication>
#include <QDateTime>

using namespace Qt::StringLiterals;
using testing::AllOf;
using testing::HasSubstr;
using testing::Not;

namespace {
/// Its package.json has a version that npm can't read.
struct BadManifest : NodeJSStack
{
    using NodeJSStack::NodeJSStack;
    FileSource source(const PlannedFile& file, const ProjectPart& part) const override
    {
        // Only the manifest is replaced. All other files come from the real stack, so a failed
        // installation can be blamed on the version alone.
        if (file.role == FileRole::manifest)
            return FixedText{uR"({"name": "old", "dependencies": {"express": "not a version"}})"_s};
        return NodeJSStack::source(file, part);
    }
    // Returns an empty result without looking at the files, so these cases are about the
    // installation only.
    Task<BuildResult> check(ProjectPart, std::stop_token) override { co_return {}; }
};
} // namespace

TEST(NodeJSStackTest, FindsErrorsWithoutRunningCode)
{
    const QTemporaryDir folder;
    ProjectPart part{.folder = folder.path()};
    // Each file has one kind of mistake or a decoy. In good.js, './old' is in a comment and
    // 'quoted' in a string, so neither may count as an import. In e.js, 'late' isn't exported
    // either but has a default value, 'all' is exported and only renamed, and the exports of g.js
    // come from a spread, so 'gone' is the one name to report.
    part.texts = {
        {u"package.json"_s, uR"({"dependencies": {"express": "5", "gone": "1"}})"_s},
        {u"good.js"_s,
         u"#!/usr/bin/env node\nrequire('node:fs').writeFileSync('ran', '');\nrequire('express'); require('gone');\n"
         u"require('./src/a'); // require('./old')\nconst text = \"require('quoted')\";"_s},
        {u"src/a.js"_s, u"\nrequire('./nothing');\nrequire(\"left-pad\");"_s},
        {u"src/b.js"_s, u"const a = 1;\nconst = 2;"_s},
        {u"src/c.js"_s, u"import express from 'express';"_s},
        {u"src/d.js"_s, u"fs.readFileSync(path.join(__dirname, 'schema.sql'), 'utf8');"_s},
        {u"src/e.js"_s, u"const { kept, all: every, gone, late = 1 } = require('./f');\n// { gone } = require('./f')\n"
                        u"const { any } = require('./g'); const { readFile } = require('fs');"_s},
        {u"src/f.js"_s, u"function gone() {}\nexports.kept = 1;\nmodule.exports = { all: 1 };"_s},
        {u"src/g.js"_s, u"module.exports = { ...require('./f') };"_s},
        {u"data.json"_s, u"{"_s}};
    for (const auto& [path, text] : part.texts.asKeyValueRange())
        writeFile(part.fullPath(path), text.toUtf8());
    // With the link, 'express' can be found, while 'gone' and 'left-pad' still can't.
    QFile::link(NpmPackages(nodePackages).modules(), part.fullPath(u"node_modules"_s));

    const BuildResult result = await(NodeJSStack(std::make_shared<ProjectDesign>()).check(part, {}));
    EXPECT_EQ(result.outcome, BuildResult::Outcome::failed);
    const auto error = [](const QString& file, const char* text) {
        return AllOf(
            testing::Field(&BuildError::file, file),
            testing::ResultOf([](const BuildError& error) { return error.line.toStdString(); }, HasSubstr(text)));
    };
    EXPECT_THAT(result.errors,
                testing::ElementsAre(error(u"package.json"_s, "'gone'"), error(u"data.json"_s, "SyntaxError"),
                                     error(u"src/a.js"_s, "a.js:2: Error: Cannot find module './nothing'"),
                                     error(u"src/a.js"_s, "'left-pad'"), error(u"src/b.js"_s, "b.js:2: SyntaxError"),
                                     error(u"src/c.js"_s, "import"), error(u"src/d.js"_s, "'src/schema.sql'"),
                                     error(u"src/e.js"_s, "e.js:1: Error: './f' doesn't export 'gone'")))
        << result.output.toStdString();
    // Running good.js instead of only reading it would have written this file.
    EXPECT_FALSE(QFile::exists(part.fullPath(u"ran"_s)));
}

TEST(NodeJSStackTest, RepairsAndRunsGeneratedCode)
{
    const QString route =
        u"const router = require('express').Router();\nconst { getDb } = require('../db/database');\n"
        u"router.get('/', (req, res) => res.json({ success: true, data: getDb().exec('SELECT * FROM plant') }));\n"
        u"module.exports = router;"_s;
    BackendJob job(u"backend"_s);
    // The first plant.js requires a package that isn't installed, and the repair returns the same
    // route without that line. There's no reply for refused.js, so it's the one failed file below,
    // and the build must pass without it.
    job.replies = {{u"List the files"_s, u"src/routes/plant.js\nsrc/routes/refused.js"_s},
                   {u"Write the file src/db/schema.sql"_s, u"CREATE TABLE plant (id INTEGER PRIMARY KEY);"_s},
                   {u"contents of src/routes/plant.js"_s, u"require('lodash');\n"_s + route},
                   {u"Fix this error in src/routes/plant.js"_s, route},
                   {u"Write a README.md"_s, u"# Plant Care"_s}};
    NpmPackages(nodePackages).pinIn(job.folder.path());
    const GenerationStats stats = job.generate();
    ASSERT_EQ(stats.buildValidated, true) << job.log();
    EXPECT_EQ(stats.filesFailed, 1);
    // The repair prompt has to show the file that plant.js imports, and the error must be blamed
    // on plant.js, not on the index of the routes.
    EXPECT_THAT(job.model->prompts.filter(u"Fix this error"_s).join(u'\n').toStdString(),
                AllOf(HasSubstr("--- src/db/database.js ---"), Not(HasSubstr("error in src/routes/index.js"))));
    RunningService(job.request).expect({{"GET /api/plant", {}, 200, "[]"}});
}

TEST(NodeJSStackTest, LoginsWorkWithGeneratedSchemas)
{
    BackendJob job(u"backend-logins"_s);
    job.request.approvedEntities = {};
    // The schema brings its own user table, which has no columns for an email or a password. The
    // login must work all the same, and the listed user route must not be served: it's a 404
    // below, even with a valid token.
    job.replies = {
        {u"List the files"_s, u"src/routes/plant.js\nsrc/routes/user.js\nsrc/models/User.js"_s},
        {u"Write the file src/db/schema.sql"_s, u"CREATE TABLE user (id INTEGER PRIMARY KEY, nick TEXT);"_s},
        {u"contents of src/routes/plant.js"_s,
         u"module.exports = require('express').Router().get('/', (req, res) => res.json({ success: true, data: [] }));"_s},
        {u"Write a README.md"_s, u"# Plant Care"_s}};
    NpmPackages(nodePackages).pinIn(job.folder.path());
    ASSERT_EQ(job.generate().buildValidated, true) << job.log();
    const RunningService service(job.request);
    const QJsonValue session = service.expect(
        {{"GET /api/plant", {}, 401, "token"},
         {"POST /api/auth/login", R"({"email": "admin@example.com", "password": "choose your own"})", 200, "{}"}});
    service.expect({{"GET /api/plant", {}, 200, "[]"}, {"GET /api/user", {}, 404, "route"}},
                   session[u"accessToken"].toString().toUtf8());
}

TEST(NodeJSStackTest, DiscardsManifestRepairsThatFail)
{
    // Each case has the model's reply, the name that package.json must have in the end and a text
    // from the log. Only the first reply can be installed, so "new" stays. The second is valid
    // JSON with a bad version and the third has a comment, which JSON doesn't allow, so both times
    // the manifest goes back to "old".
    const struct
    {
        QString reply;
        const char* name;
        const char* log;
    } cases[] = {
        {uR"({"name": "new", "scripts": {"postinstall": "touch ran"}})"_s, "new",
         "Retrying npm install...\n✓ Dependencies installed successfully"},
        {uR"({"name": "new", "dependencies": {"express": "still no version"}})"_s, "old",
         "⚠ package.json still failing after fix attempt"},
        {uR"({"name": "new", /* and no JSON */ "dependencies": {}})"_s, "old",
         "⚠ AI returned invalid fix for package.json"},
    };
    for (const auto& [reply, name, log] : cases) {
        BackendJob job;
        job.replies = {{u"The npm install command failed"_s, reply}};
        job.generate([](auto design) { return Stacks{std::make_shared<BadManifest>(design)}; });
        EXPECT_THAT(job.log(), HasSubstr(log));
        EXPECT_THAT(job.text(u"package.json"_s), HasSubstr(name));
        // The first reply has a postinstall script that would create this file, so the
        // installation must not run scripts.
        EXPECT_FALSE(QFile::exists(job.folder.filePath(u"ran"_s)));
    }
}

TEST(NodeJSStackTest, SkipsRepairsIfTheNpmRegistryIsUnreachable)
{
    // With an empty cache, npm has to ask the registry for the packages, and the test relies on
    // not reaching it.
    const QTemporaryDir emptyCache;
    const QByteArray cache = qgetenv("npm_config_cache");
    qputenv("npm_config_cache", emptyCache.path().toUtf8());
    BackendJob job;
    const GenerationStats stats = job.generate();
    qputenv("npm_config_cache", cache);
    // No value means that the build neither passed nor failed. The model can't repair a network
    // problem, so it must not get a prompt.
    EXPECT_EQ(stats.buildValidated, std::nullopt) << job.log();
    EXPECT_THAT(stats.warningMessage.value_or(QString()).toStdString(), HasSubstr("registry"));
    EXPECT_TRUE(job.model->prompts.isEmpty());
}

TEST(NodeJSStackTest, RollsBackWritesThatCannotBeSaved)
{
    BackendJob job;
    job.request.includeSwagger = false;
    NpmPackages(nodePackages).pinIn(job.folder.path());
    ASSERT_EQ(job.generate().buildValidated, true) << job.log();
    const RunningService service(job.request);
    // A server was killed while it was saving, and by now, this program has its process ID.
    QFile lock(job.folder.filePath(u"data/database.sqlite.lock"_s));
    ASSERT_TRUE(lock.open(QIODevice::WriteOnly));
    // The process with this ID is alive, so looking for the process isn't enough to recognize the
    // lock as stale. Its age has to count too.
    lock.write(QByteArray::number(QCoreApplication::applicationPid()));
    // Without the flush, the ID would be written when the file is closed, which would also renew
    // the time that the next line sets.
    lock.flush();
    lock.setFileTime(QDateTime::currentDateTimeUtc().addSecs(-120), QFile::FileModificationTime);
    service.expect({{"POST /api/author", R"({"name": "Kept"})", 201, "{}"}});
    // Another program also writes to the database.
    const QString correction = u"import sqlite3; c = sqlite3.connect('data/database.sqlite'); "
                               u"c.execute(\"UPDATE author SET name = 'Kept well'\"); c.commit()"_s;
    EXPECT_TRUE(await(runProcess({u"python3"_s, {u"-c"_s, correction}, job.folder.path()})).succeeded());
    // Each write to /dev/full fails as if the disk were full, so the next save can't succeed.
    QFile::link(u"/dev/full"_s, job.folder.filePath(u"data/database.sqlite.new"_s));
    // The refused author must vanish from memory too, or the next save would store it. That save
    // has to succeed, so the failed one must not leave its link in the way. "Kept well" shows that
    // the service picks up the other program's change instead of overwriting it with its own older
    // data.
    service.expect({{"POST /api/author", R"({"name": "Refused"})", 500, "couldn't"},
                    {"POST /api/author", R"({"name": "Later"})", 201, "{}"},
                    {"GET /api/author", {}, 200, R"([{"name": "Kept well"}, {"name": "Later"}])"}});
}
