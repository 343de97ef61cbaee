/*
 * Runs jobs whose build tools are replaced by small shell scripts, to check how a failed or
 * impossible build is handled. The scripts and the model must be set before generate(), which
 * calls them; the tests then look at the build's result, the log and the prompts.
 */
#include "generators/JobWithTools.h"

#include <gmock/gmock.h>

using namespace Qt::StringLiterals;
using testing::HasSubstr;

TEST(BackendToolsTest, LetsModelsChangeOnlyPOMDependencies)
{
    const QString plugin = u"<plugin><groupId>org.evil</groupId><artifactId>run</artifactId></plugin>"_s;
    const QString local = u"<dependency><groupId>a</groupId><systemPath>/a.jar</systemPath></dependency>"_s;
    const QString plain = u"<dependency>\n<groupId>a</groupId><artifactId>b</artifactId></dependency>"_s;
    // A systemPath refers to a file on the computer, and a plugin runs code during the build, so
    // both are refused although they come with the right version.
    const std::tuple<QString, QString, bool> cases[] = {
        {u"</dependencies>"_s, plain, true}, {u"</dependencies>"_s, local, false}, {u"</plugins>"_s, plugin, false}};
    for (const auto& [end, addition, isAccepted] : cases) {
        JobWithTools job(u"backend-entities"_s);
        job.request.backendFramework = BackendFramework::java;
        job.standIn(u"java"_s, "");
        // Fails until the POM has the new version, so the build passes only if the model's fix is
        // really written.
        job.standIn(u"mvn"_s, "grep -q 3.5.17 pom.xml || { echo '[ERROR] Non-resolvable parent POM'; exit 1; }");
        job.model = std::make_shared<ScriptedModel>([&] {
            QString pom = QString::fromStdString(job.text(u"pom.xml"_s));
            return AIReply{pom.replace(u"3.5.16"_s, u"3.5.17"_s).replace(end, addition + end)};
        });
        // A refused fix must give false. An empty optional, as for a build that wasn't tried,
        // would not be equal to it.
        EXPECT_EQ(job.generate().buildValidated, isAccepted) << job.log();
        EXPECT_EQ(QString::fromStdString(job.text(u"pom.xml"_s)).contains(addition), isAccepted);
        EXPECT_THAT(job.promptWith(u"Non-resolvable"_s), HasSubstr("<version>3.5.16</version>"));
        EXPECT_THAT(job.log(), HasSubstr("Failed to install dependencies\n  • [ERROR] Non-resolvable parent POM\n"));
        EXPECT_THAT(job.log(), HasSubstr(isAccepted ? "Retrying mvn install..." : "invalid fix for pom.xml"));
    }
}

TEST(BackendToolsTest, ReportsOutdatedToolsImmediately)
{
    JobWithTools job(u"backend-entities"_s);
    job.request.backendFramework = BackendFramework::go;
    // Answers only "go version" and fails for any other command. 1.19.8 is older than the required
    // 1.21.
    job.standIn(u"go"_s, "[ $1 = version ] && echo go version go1.19.8 linux/amd64");
    const GenerationStats stats = job.generate();
    EXPECT_EQ(stats.buildValidated, std::nullopt);
    EXPECT_THAT(stats.warningMessage.value_or(QString()).toStdString(),
                testing::AllOf(HasSubstr("Go 1.21+"), HasSubstr("1.19.8")));
    EXPECT_TRUE(job.model->prompts.isEmpty());
}
