/*
 * Runs the real npm and Node.js in a temporary project, to check that the packages from
 * NpmPackages suffice without a download. They're either installed after pinning or linked as a
 * finished node_modules folder.
 */
#include "base/Files.h"
#include "generators/ShellCommandRunner.h"
#include "support/Await.h"
#include "support/NpmPackages.h"

#include <gmock/gmock.h>
#include <QTemporaryDir>

using namespace Qt::StringLiterals;

namespace {
/// A service that sends a request to itself on a fixed port, and prints the response.
struct OfflineNpmTest : testing::Test
{
    const NpmPackages packages{u"tests/codegen/slow/durations"_s};
    const QTemporaryDir project;

    OfflineNpmTest()
    {
        writeFile(project.filePath(u"package.json"_s), R"({"name": "service", "dependencies": {"ms": "^2.1.0"}})");
        writeFile(project.filePath(u"server.js"_s), R"(
            require('http').createServer((_, answer) => answer.end(require('ms')(60000))).listen(3000, async () => {
                console.log(await (await fetch('http://127.0.0.1:3000')).text());
                process.exit();
            });)");
    }

    ProcessResult run(const QStringList& command) { return await(ShellCommandRunner::run(command, project.path())); }
};
} // namespace

TEST_F(OfflineNpmTest, InstallsOnlyPinnedPackages)
{
    // Has to come before the installation, which is then limited to the pinned packages.
    packages.pinIn(project.path());
    const ProcessResult installed = run({u"npm"_s, u"install"_s, u"--ignore-scripts"_s});
    ASSERT_TRUE(installed.succeeded()) << installed.output.constData();
    // 60000 milliseconds become "1m", so this output shows that the package was loaded and the
    // service answered.
    EXPECT_EQ(run({u"node"_s, u"server.js"_s}).output, "1m\n");
    // This package isn't among the pinned ones, so npm must fail instead of downloading it.
    EXPECT_THAT(run({u"npm"_s, u"install"_s, u"is-odd"_s}).output.toStdString(), testing::HasSubstr("ENOTCACHED"));
}

TEST_F(OfflineNpmTest, RunsWithSharedModules)
{
    ASSERT_TRUE(QFile::link(packages.modules(), project.filePath(u"node_modules"_s)));
    EXPECT_EQ(run({u"node"_s, u"server.js"_s}).output, "1m\n");
}
