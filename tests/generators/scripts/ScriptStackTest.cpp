/*
 * Runs whole generations with scripted replies in a temporary folder and then uses the results as
 * a user would. The scripts and programs are really started, and the command in the README is run
 * too, so the interpreters and a C compiler have to be installed. The order of the created files
 * matters to these tests: source, README, then the compiled program if there is one.
 */
#include "generators/scripts/ScriptStack.h"

#include "base/Files.h"
#include "codegen/CodeGenerationService.h"
#include "codegen/ScriptedGeneration.h"
#include "support/Await.h"

#include <gmock/gmock.h>
#include <QDir>
#include <QTemporaryDir>

using namespace Qt::StringLiterals;
using testing::ElementsAre;

namespace {
// The run and the stack share one design object, so what one of them stores there is visible to
// the other. The reply under test is the second of three answers; the others are plain prose.
std::shared_ptr<GenerationRun> generate(const CodeGenerationRequest& request, const QString& reply)
{
    const auto design = std::make_shared<ProjectDesign>(request);
    const auto run = std::make_shared<GenerationRun>(design, says({u"Greet."_s, reply, u"It greets."_s}),
                                                     std::make_shared<ScriptedDelegate>());
    await(generateApp(run, {std::make_shared<ScriptStack>(design)}));
    return run;
}
} // namespace

TEST(ScriptStackTest, MakesEveryScriptExecutable)
{
    using enum ScriptLanguage;
    const struct
    {
        QString name;
        ScriptLanguage language;
        QString reply;
    } cases[] = {
        {u"Email"_s, python, u"import email.message\nimport os\nprint('hello' + 0 * os.sep)"_s},
        {u"Old"_s, python, u"#!/usr/bin/env python\nimport sys\nprint('hello')"_s},
        {u"Titled"_s, python, u"# titled.py\n\n#!/usr/bin/env python3\nimport sys\nprint('hello')"_s},
        {u"Own options"_s, perl, u"#!/usr/bin/perl -w\nuse strict;\nprint \"hello\\n\";"_s},
        {u"Bare"_s, perl, u"use strict;\nuse warnings;\nprint \"hello\\n\";"_s},
        {u"Bare"_s, ruby, u"require 'json'\ndef hello\n  puts 'hello'\nend\nhello"_s},
        {u"Bare"_s, javascript, u"'use strict';\nconst text = 'hello';\nconsole.log(text);"_s},
        {u"Titled"_s, javascript, u"// titled.js\n#!/usr/bin/env node\nconst text = 'hello';\nconsole.log(text);"_s},
        {u"Bare"_s, bash, u"set -e\nwords=(hello)\necho \"${words[0]}\""_s},
        {u"Files"_s, c, u"#include <stdio.h>\nint main(void) {\n    puts(\"hello\");\n    return 0;\n}"_s},
    };
    const QTemporaryDir folder;
    // The C case is named "Files", so its program would be called files, a name that this folder
    // already takes. The program has to get another name, and the folder has to survive.
    QDir(folder.path()).mkdir(u"files"_s);
    for (const auto& [name, language, reply] : cases) {
        const auto run = generate({.appName = name, .scriptLanguage = language, .outputPath = folder.path()}, reply);
        const QStringList made = run->stats.createdFilePaths;
        // Scripts are started directly, not through an interpreter, so they need the execute
        // permission and a first line that names a working interpreter, even where the reply had
        // none or put it below a title.
        const ProcessResult result = await(runProcess({.program = language == c ? made.last() : made.first()}));
        EXPECT_EQ(result.output, "hello\n") << readFile(made.first()).toStdString();

        const QString readme = QString::fromUtf8(readFile(made[1]));
        // Takes the text after the first opening fence for Bash, up to the next closing fence.
        const QString command = readme.section(u"```bash\n"_s, 1).section(u"\n```"_s, 0, 0);
        const ProcessResult asDescribed =
            await(runProcess({.program = u"bash"_s, .arguments = {u"-c"_s, command}, .folder = folder.path()}));
        EXPECT_EQ(asDescribed.output, "hello\n") << readme.toStdString();
    }
    EXPECT_TRUE(QFileInfo(folder.filePath(u"files"_s)).isDir());
}

TEST(ScriptStackTest, ReportsOnlyWorkingScriptsAsReady)
{
    const QTemporaryDir folder;
    // Without the final "fi" the script has a syntax error. It must not be announced as ready,
    // though the generation itself still completes.
    for (const auto& [end, isReady] : {std::pair(u"fi"_s, true), {u""_s, false}}) {
        const auto run = generate({.appName = u"Hello"_s, .outputPath = folder.path()},
                                  u"#!/bin/bash\nif true; then\n  echo hello\n"_s + end);
        const auto& log = std::static_pointer_cast<ScriptedDelegate>(run->delegate)->log;
        EXPECT_EQ(log.contains(u"✓ Scripts ready"_s), isReady);
    }
}

TEST(ScriptStackTest, BacksUpAnExistingProgram)
{
    const QTemporaryDir folder;
    const auto path = [&](const QString& name) { return folder.filePath(name); };
    // This is the name that the compiled program will want. The old content has to move to
    // hello.old instead of being overwritten.
    writeFile(path(u"hello"_s), "mine");
    const QString program = u"#include <stdio.h>\nint main(void) {\n    puts(\"hello\");\n    return 0;\n}"_s;
    const auto run =
        generate({.appName = u"Hello"_s, .scriptLanguage = ScriptLanguage::c, .outputPath = folder.path()}, program);

    EXPECT_EQ(readFile(path(u"hello.old"_s)), "mine");
    EXPECT_EQ(await(runProcess({.program = path(u"hello"_s)})).output, "hello\n");
    // The backup isn't listed, since the run didn't create its content.
    EXPECT_THAT(run->stats.createdFilePaths, ElementsAre(path(u"hello.c"_s), path(u"README.md"_s), path(u"hello"_s)));
}
