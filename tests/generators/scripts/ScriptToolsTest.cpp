/*
 * Runs the real compilers and interpreters on small scripts to test how they are checked, finished
 * and reported on. A test writes a script under the name that the stack plans for it, then awaits
 * the check or the finishing step and looks at the outcome, the error lines and the files left
 * behind. An outcome can be passed, failed or not checked, the last being for scripts that can't
 * be judged here. Some tests shrink the PATH of the whole process for a while, so they can't share
 * it with tests running in parallel threads.
 */
#include "generators/scripts/ScriptTools.h"

#include "base/Files.h"
#include "base/process/Process.h"
#include "codegen/CodeGenerationError.h"
#include "generators/scripts/ScriptStack.h"
#include "support/Await.h"

#include <gmock/gmock.h>
#include <QDir>
#include <QStandardPaths>
#include <QTemporaryDir>

using namespace Qt::StringLiterals;
using Language = ScriptLanguage;
using Outcome = BuildResult::Outcome;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {
// Gives each test its own folder and the steps to write and process a script in it. The stack is
// built anew for each call, so nothing but the files in the folder carries over from one call to
// the next.
struct ScriptToolsTest : testing::Test
{
    QTemporaryDir place;
    // The space, the quotes and the dollar sign break commands that insert a path into shell code
    // without quoting it. This member has to stay below the temporary folder, whose path it uses.
    const QString folder = place.filePath(u"it's \"$HOME\""_s);

    // The temporary directory creates just itself, not the oddly named folder inside.
    ScriptToolsTest() { QDir().mkpath(folder); }

    /// Its file is named "3_d", with the extension for the language.
    static std::shared_ptr<Stack> stack(Language language)
    {
        const CodeGenerationRequest request{.appName = u"3 D"_s, .scriptLanguage = language};
        return std::make_shared<ScriptStack>(std::make_shared<ProjectDesign>(request));
    }

    BuildResult check(Language language, const QByteArray& script)
    {
        writeFile(path(language), script);
        return await(stack(language)->check({.folder = folder}, {}));
    }
    // Finishes the script without checking it first, so finishing has to cope with broken scripts
    // by itself.
    StackFinish finish(Language language, const QByteArray& script)
    {
        writeFile(path(language), script);
        return await(stack(language)->finish({.folder = folder}, {}));
    }
    QString file(Language language) const { return stack(language)->plan({}).first().path; }
    QString path(Language language) const { return folder + u'/' + file(language); }
    // Hidden entries and folders count too, so caches that a tool leaves behind are noticed.
    QStringList files() const { return QDir(folder).entryList(QDir::AllEntries | QDir::Hidden | QDir::NoDotAndDotDot); }
};

/// As long as this object exists, only these programs are in the PATH.
struct OnlyTools
{
    // Saved when the object is created, before the constructor's body replaces the variable.
    const QByteArray path = qgetenv("PATH");
    QTemporaryDir folder;

    explicit OnlyTools(const QStringList& tools)
    {
        // The tools have to be looked up while the old PATH is still in place; after the change
        // below, they could no longer be found.
        for (const QString& tool : tools)
            QFile::link(QStandardPaths::findExecutable(tool), folder.filePath(tool));
        qputenv("PATH", folder.path().toUtf8());
    }
    ~OnlyTools() { qputenv("PATH", path); }
};
} // namespace

TEST_F(ScriptToolsTest, ChecksEachLanguageWithItsTool)
{
    // The error is part of the expected message, with the script named relative to its folder. For
    // C, even an unused variable fails the check, and the call of missing() shows that the check
    // links as well as compiles. The good programs using sqrt and zlibVersion pass just if the
    // math and zlib libraries are linked.
    const struct
    {
        Language language;
        const char* good;
        const char* broken;
        const char* error;
    } cases[] = {
        {Language::bash, "echo hello", "if true; then\necho", "3_d.sh: line 3: syntax error: unexpected end of file"},
        {Language::c, "int main(void) { return 0; }", "int main(void) { return 0 }", "3_d.c:1:26: error: expected "},
        {Language::c, "int main(void) { return 0; }", "int main(void) { int unused; }", "3_d.c:1:22: warning: unused"},
        {Language::c,
         "#include <math.h>\nint main(int count, char **arguments) { return arguments && sqrt(count) > 9; }",
         "int missing(void);\nint main(void) { return missing(); }", "undefined reference to `missing'"},
        {Language::c, "#include <zlib.h>\nint main(void) { return *zlibVersion() == 0; }", "int main() { return x; }",
         "undeclared"},
        {Language::cpp, "#include <string>\nint main() {}", "int main() { std::string s; }", "3_d.cpp:1:"},
        {Language::javascript, "console.log(`${1}`)", "console.log(1", "SyntaxError: missing )"},
        {Language::perl, "use strict; my $x = 1;", "use strict; $x = 1;", "package name (did you forget"},
        {Language::python, "import os", "def f():\nreturn", "File \"3_d.py\", line 2 | IndentationError: expected an"},
        {Language::ruby, "puts 1", "puts (", "3_d.rb:1: syntax error"},
    };
    for (const auto& [language, good, broken, error] : cases) {
        SCOPED_TRACE(broken);
        EXPECT_EQ(await(ScriptTools::missingTool(language, {})), u""_s);
        EXPECT_EQ(check(language, good).outcome, Outcome::passed);
        const BuildResult result = check(language, broken);
        EXPECT_EQ(result.outcome, Outcome::failed);
        EXPECT_THAT(result.errorLines().join(u'\n').toStdString(), HasSubstr(error));
        EXPECT_THAT(files(), ElementsAre(file(language))) << "the check left files next to the script";
        // The next language has another extension, so a script left here would show up in its list
        // of files.
        QFile::remove(path(language));
    }
}

TEST_F(ScriptToolsTest, ChecksPythonNamesWithoutRunningCode)
{
    // Creates the file "ran" if it is ever executed. It stands in ast.py, which would hide
    // Python's own ast module if the folder came first in the import path, in helper.py, which a
    // case imports, and at the end of each checked script.
    const QByteArray trap = "open('ran', 'w')\n";
    writeFile(folder + u"/ast.py"_s, trap);
    writeFile(folder + u"/helper.py"_s, trap);
    // Imports guarded by ImportError, and raw_input guarded by NameError or a version test, are
    // accepted. A version test doesn't excuse other unknown names, as "rows" shows. Scopes count:
    // the parameter "row" of one function is unknown in the next, while a name bound by := inside
    // a generator expression belongs to the module around it.
    const struct
    {
        const char* script;
        const char* error;
    } cases[] = {
        {"from __future__ import annotations\nimport helper, os.path, xml.dom\n", ""},
        {"try:\n    import no_such\nexcept ImportError:\n    pass\n", ""},
        {"import os\nfrom winreg import x\n",
         "File \"3_d.py\", line 2 | ModuleNotFoundError: No module named 'winreg'"},
        {"from . import helper\n", "File \"3_d.py\", line 1 | ModuleNotFoundError: No module named '.'"},
        {"def folder():\n    return Path('.')\nfolder()\n",
         "File \"3_d.py\", line 2 | NameError: name 'Path' is not defined"},
        {"def first(row):\n    return row\ndef last():\n    return row\n",
         "File \"3_d.py\", line 4 | NameError: name 'row' is not defined"},
        {"class Pile:\n    def top(self):\n        return self\n    kind = __module__ + __qualname__\n", ""},
        {"total = sum(n for n in [1] if (last := n))\ndef count():\n    global rows\n    rows = total + last\n"
         "class Row:\n    size = 1\n    def area(self, by=size): return __class__, by, rows, later()\n"
         "def later(): return __file__\n",
         ""},
        {"try:\n    read = raw_input\nexcept NameError:\n    read = input\n", ""},
        {"from os.path import *\njoin('a')\n", ""},
        {"import sys\nask = raw_input if sys.version_info[0] < 3 else input\n", ""},
        {"import sys\nif sys.version_info < (3, 8):\n    sys.exit(rows)\n",
         "File \"3_d.py\", line 3 | NameError: name 'rows' is not defined"},
    };
    for (const auto& [script, error] : cases)
        EXPECT_EQ(check(Language::python, script + trap).errorLines().join(u'\n').toStdString(), error);
    EXPECT_FALSE(QFile::exists(folder + u"/ran"_s));
}

TEST_F(ScriptToolsTest, FindsPythonScriptsThatImportThemselves)
{
    const CodeGenerationRequest request{.appName = u"Tides"_s, .scriptLanguage = Language::python};
    const auto errorOf = [&](const QByteArray& script) {
        writeFile(folder + u"/tides.py"_s, script);
        return await(ScriptTools::check(folder, request, {})).errorLines().join(u'\n').toStdString();
    };
    // Python finds the script itself before an installed package of the same name, so the handler
    // for ImportError doesn't excuse this import. The alias in the second script merely binds the
    // name "tides" and imports nothing called so.
    EXPECT_THAT(errorOf("import os\ntry:\n    from tides.table import Table\nexcept ImportError:\n    Table = None\n"),
                HasSubstr("line 3 | ImportError: import tides finds tides.py itself"));
    EXPECT_EQ(errorOf("from os import path as tides\nimport os.path\n"), "");
}

TEST_F(ScriptToolsTest, SkipsUnsafePerlChecks)
{
    // Perl runs these blocks while compiling, even with -c, so a mere syntax check would execute
    // them. They have to be recognized with "sub" in front and with a comment before the brace,
    // too.
    for (const QByteArray block : {"BEGIN", "sub BEGIN # first\n", "CHECK", "UNITCHECK"})
        EXPECT_EQ(check(Language::perl, block + " { open my $f, '>', 'ran' }").outcome, Outcome::notChecked);
    EXPECT_FALSE(QFile::exists(folder + u"/ran"_s));
    // The word inside a string is no block, so this script is still checked.
    EXPECT_EQ(check(Language::perl, "print 'BEGIN TRANSACTION';").outcome, Outcome::passed);
}

TEST_F(ScriptToolsTest, SkipsChecksIfToolsAreMissing)
{
    const OnlyTools tools({u"bash"_s});
    for (int i = 0; i < int(std::size(optionNames<Language>)); ++i) {
        const Language language = Language(i);
        // Bash is the one tool left in the PATH, so its check would really run.
        if (language == Language::bash)
            continue;
        SCOPED_TRACE(file(language).toStdString());
        const ToolCheck found = await(stack(language)->checkTools({}));
        // A missing tool prevents the validation but not the creation of a script, so it is
        // reported in just one of the two fields.
        EXPECT_EQ(found.missingForCreation, u""_s);
        EXPECT_THAT(found.missingForValidation.toStdString(), HasSubstr("isn't installed"));
        const BuildResult result = check(language, "x");
        EXPECT_EQ(result.outcome, Outcome::notChecked);
        EXPECT_EQ(result.output, found.missingForValidation);
        EXPECT_THAT(finish(language, "x").addedFiles, IsEmpty());
    }
    EXPECT_THAT(finish(Language::javascript, "x").warning.toStdString(), HasSubstr("Node.js is required"));
}

TEST_F(ScriptToolsTest, UsesGCCIfClangIsMissing)
{
    // GCC starts the assembler and the linker as separate programs, so they have to be in the PATH
    // as well.
    const OnlyTools tools({u"bash"_s, u"gcc"_s, u"as"_s, u"ld"_s});
    EXPECT_EQ(await(ScriptTools::missingTool(Language::c, {})), u""_s);
    EXPECT_EQ(check(Language::c, "int main(void) { return 0 }").outcome, Outcome::failed);
    // The parameter "arguments" is unused here, which must not stop the final build. The call of
    // sqrt with a value unknown until run time needs the math library.
    const char* const program = "#include <math.h>\nint main(int count, char **arguments) { return sqrt(count) > 9; }";
    EXPECT_THAT(finish(Language::c, program).addedFiles, ElementsAre(u"3_d"_s));
}

TEST_F(ScriptToolsTest, IgnoresOtherScriptsInTheFolder)
{
    writeFile(folder + u"/other.py"_s, "");
    // If the build took in other sources from the folder, this one would break it.
    writeFile(folder + u"/other.c"_s, "broken");
    finish(Language::python, "");
    EXPECT_TRUE(QFileInfo(path(Language::python)).isExecutable());
    EXPECT_FALSE(QFileInfo(folder + u"/other.py"_s).isExecutable());

    EXPECT_THAT(finish(Language::cpp, "int main() { return 7; }").addedFiles, ElementsAre(u"3_d"_s));
    // The exit status proves that the program was built from the source just written.
    EXPECT_EQ(await(runProcess({.program = folder + u"/3_d"_s})).status, 7);
    try {
        // This compiles but has no main function, so it fails at linking. Finishing reports that
        // by throwing, not through its result.
        finish(Language::c, "int other;");
        ADD_FAILURE() << "no error";
    } catch (const CodeGenerationError& error) {
        EXPECT_EQ(error.kind, CodeGenerationError::Kind::buildFailed);
        EXPECT_THAT(error.message().toStdString(), HasSubstr("Compilation failed: "));
    }
}

TEST_F(ScriptToolsTest, ReportsMissingPackagesWithoutFailing)
{
    // A named package means that the script may be fine elsewhere, so it counts as not checked. An
    // empty one means a real failure: files of the script's own, such as "./no_such", and modules
    // of another system, such as winreg, can't be installed. For "@no/such/sub" the package is
    // "@no/such", as scoped names have two parts.
    const struct
    {
        Language language;
        QByteArray script;
        const char* package;
    } cases[] = {
        {Language::c, "#include <no_such.h>\nint main(void) { return 0; }", "no_such.h"},
        {Language::c, "#include \"no_such.h\"\nint main(void) { return 0; }", ""},
        {Language::c, "#include <conio.h>\nint main(void) { return 0; }", ""},
        {Language::javascript, "const { get } = require('@no/such/sub');", "@no/such"},
        {Language::javascript, "import such from 'no-such';", "no-such"},
        {Language::javascript, "const such = require('./no_such');", ""},
        {Language::perl, "use No::Such;", "No::Such"},
        {Language::python, "import no_such", "no_such"},
        {Language::python, "import winreg", ""},
        {Language::python, "import os\n  pass", ""},
        {Language::ruby, "require 'json'\nrequire('no/such')", "no/such"},
        {Language::ruby, "require './no_such'", ""},
    };
    for (const auto& [language, script, package] : cases) {
        const BuildResult result = check(language, script);
        // Tests the first character, which is the terminating zero if no package is expected.
        EXPECT_EQ(result.outcome, *package ? Outcome::notChecked : Outcome::failed) << script.toStdString();
        EXPECT_THAT(result.output.toStdString(), HasSubstr(package));
        if (*package)
            EXPECT_THAT(finish(language, script).addedFiles, IsEmpty());
    }
}

TEST_F(ScriptToolsTest, IgnoresOptionalPackages)
{
    // None of these packages has to exist for the script to start: they are loaded inside a
    // handler, in a function that isn't called or under a condition, or they are declared in an
    // inline gemfile. Modules that come with the language, such as fs/promises and rexml/document,
    // must not be reported either.
    const struct
    {
        Language language;
        const char* script;
    } cases[] = {
        {Language::javascript, "const fs = require('fs/promises');\ntry { require('a') } catch {}\n"
                               "const load = () => require('b');\nif (process.argv[9]) require('c');\n"},
        {Language::ruby, "require 'thread'\nrequire 'rexml/document'\nrequire 'a' rescue nil\nbegin\n  require 'b'\n"
                         "rescue LoadError\nend\nputs 'require'\n"},
        {Language::ruby, "require 'bundler/inline'\ngemfile { gem 'no_such' }\nrequire 'no_such'\n"},
    };
    for (const auto& [language, script] : cases)
        EXPECT_EQ(check(language, script).errorLines().join(u'\n').toStdString(), "");
}

TEST_F(ScriptToolsTest, RespectsTheJavaScriptModuleType)
{
    // Makes Node.js treat .js files in this folder as ES modules, which have no built-in
    // "require". A script can import what it needs or define "require" itself through
    // createRequire.
    writeFile(folder + u"/package.json"_s, R"({"type": "module"})");
    EXPECT_THAT(check(Language::javascript, "const fs = require('fs');").errorLines().join(u'\n').toStdString(),
                HasSubstr("3_d.js:1: ReferenceError: require is not defined"));
    for (const char* const script : {"import fs from 'fs';", "import { createRequire } from 'module';\n"
                                                             "const require = createRequire(import.meta.url);\n"
                                                             "const fs = require('fs');"})
        EXPECT_EQ(check(Language::javascript, script).outcome, Outcome::passed) << script;
}

TEST_F(ScriptToolsTest, FindsFilesInErrorMessages)
{
    // The expected file is the bare name without its folder, even if the path contains a space. A
    // message that names a file but no line in it, like "a.c: No such file", yields an empty name.
    const struct
    {
        Language language;
        QString error;
        QString file;
    } cases[] = {
        {Language::applescript, u"/home/me/a.applescript:10: error: Expected end"_s, u"a.applescript"_s},
        {Language::bash, u"/home/me/a.sh: line 3: syntax error"_s, u"a.sh"_s},
        {Language::c, u"a.c:3:7: error: expected ';'"_s, u"a.c"_s},
        {Language::c, u"a.c: No such file"_s, u""_s},
        {Language::javascript, u"/home/my files/a.js:12"_s, u"a.js"_s},
        {Language::perl, u"syntax error at /home/me/a.pl line 4, near \"}\""_s, u"a.pl"_s},
        {Language::powershell, u"a.ps1:3: Missing closing '}'"_s, u"a.ps1"_s},
        {Language::python, u"File \"a.py\", line 2 | SyntaxError: invalid syntax"_s, u"a.py"_s},
        {Language::ruby, u"a.rb:1: syntax error, unexpected end-of-input"_s, u"a.rb"_s},
        {Language::swift, u"a.swift:1:5: error: cannot find 'x' in scope"_s, u"a.swift"_s},
    };
    for (const auto& [language, error, file] : cases)
        EXPECT_EQ(ScriptTools::fileOfError(error, language), file);
}
