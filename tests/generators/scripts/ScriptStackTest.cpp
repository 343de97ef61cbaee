#include "generators/scripts/ScriptStack.h"

#include "base/Files.h"
#include "codegen/CodeGenerationService.h"
#include "codegen/ScriptedGeneration.h"
#include "support/Await.h"

#include <gmock/gmock.h>
#include <QTemporaryDir>

using namespace Qt::StringLiterals;
using testing::ElementsAre;

TEST(ScriptStackTest, AProgramThatStandsInTheWayIsKept)
{
    const QTemporaryDir folder;
    const auto path = [&](const QString& name) { return folder.filePath(name); };
    writeFile(path(u"hello"_s), "mine");
    const QString program = u"#include <stdio.h>\nint main(void) {\n    puts(\"hello\");\n    return 0;\n}"_s;
    const auto design = std::make_shared<ProjectDesign>(
        CodeGenerationRequest{.appName = u"Hello"_s, .scriptLanguage = ScriptLanguage::c, .outputPath = folder.path()});
    const auto run = std::make_shared<GenerationRun>(design, says({u"Greet."_s, program, u"# Hello"_s}),
                                                     std::make_shared<ScriptedDelegate>());
    await(generateApp(run, {std::make_shared<ScriptStack>(design)}));

    EXPECT_EQ(readFile(path(u"hello 2"_s)), "mine");
    EXPECT_EQ(await(runProcess({.program = path(u"hello"_s)})).output, "hello\n");
    EXPECT_THAT(run->stats.createdFilePaths, ElementsAre(path(u"hello.c"_s), path(u"README.md"_s), path(u"hello"_s)));
}
