/*
 * Fills temporary folders with small files and checks what analyzeProject reports about them and
 * how buildReadmePrompt words it. The tests cover the layout of the prompt, the choice of project
 * type, language and samples, and the limits on what is read. Those limits concern long files,
 * binary data, links, pipes and cancelled scans.
 */
#include "quickactions/readme/ProjectInfo.h"

#include "quickactions/Project.h"
#include "quickactions/readme/ReadmePrompt.h"

#include <gmock/gmock.h>
#include <sys/stat.h>

using namespace Qt::StringLiterals;

TEST(ProjectInfoTest, DescribesTheProjectInThePrompt)
{
    // The .rs files in target and .git must be ignored: the prompt counts two .rs files, the ones
    // in src, and lists only src and web as directories. ReadMe.md shows that the README is found
    // whatever its case.
    const Project project{{"Cargo.toml", "[package]"}, {"ReadMe.md", "Old"},       {"src/main.rs", "fn main() {}"},
                          {"src/lib.rs", "mod a;"},    {"web/package.json", "{}"}, {"target/main.rs", "built"},
                          {".git/main.rs", "hidden"}};
    EXPECT_THAT(buildReadmePrompt(analyzeProject(project.path())).toStdString(),
                testing::HasSubstr("\nProject Type: Rust Project\nPrimary Language: Rust\n\n"
                                   "Top-level directories: src, web\n\n"
                                   "Key files found: Cargo.toml, web/package.json\n\n"
                                   "File types in project:\n"
                                   "- .rs: 2 files\n- .json: 1 files\n- .md: 1 files\n- .toml: 1 files\n\n"
                                   "Configuration file contents:\n\n--- cargo.toml ---\n[package]\n\n"
                                   "=== SOURCE CODE SAMPLES (use these to understand what the app does) ===\n\n"
                                   "--- Existing README (for context, improve upon this) ---\nOld\n\n"
                                   "--- src/lib.rs ---\nmod a;\n\n--- src/main.rs ---\nfn main() {}\n\n"
                                   "Generate a comprehensive"));
    // A missing folder is not an error. The headings stay with empty lists, and the sections for
    // configuration and samples disappear.
    EXPECT_THAT(buildReadmePrompt(analyzeProject(project.filePath(u"gone"_s))).toStdString(),
                testing::HasSubstr("Project Type: Unknown\nPrimary Language: Unknown\n\nTop-level directories: \n\n"
                                   "Key files found: \n\nFile types in project:\n\nGenerate a comprehensive"));
}

TEST(ProjectInfoTest, DetectsTypeLanguageAndEntryPoints)
{
    // In the first row a.js and b.jsx outnumber c.ts, so the language is JavaScript although the
    // type says TypeScript. Scripts give way to other sources: two .sh files lose to one tree.c.
    // The extensionless file named go does not count as Go.
    const struct
    {
        // Samples are listed by path, not by rank. Of the seven Python files in the cli.py row
        // five are expected: cli.py and the more deeply nested a/b/app.py are left out.
        QString files, type, language, samples;
    } cases[] = {
        {u"package.json a.js b.jsx c.ts"_s, u"TypeScript/Node.js Project"_s, u"JavaScript"_s, u"a.js b.jsx"_s},
        {u"package.json ios/A.xcodeproj/p App.swift"_s, u"iOS/macOS Swift Application"_s, u"Swift"_s, u"App.swift"_s},
        {u"pom.xml Main.kt"_s, u"Kotlin/Android Project"_s, u"Kotlin"_s, u"Main.kt"_s},
        {u"Gemfile a.rb b.go"_s, u"Ruby Project"_s, u"Go"_s, u"b.go"_s},
        {u"lib/a.py lib/b.py lib/c.py lib/d.py notes.txt go z.py x/y/a.PY"_s, u"Software Project"_s, u"Python"_s,
         u"lib/a.py lib/b.py lib/c.py lib/d.py z.py"_s},
        {u"main.cpp app.d/notes other.cpp"_s, u"Software Project"_s, u"C++"_s, u"main.cpp"_s},
        {u"cli.py a/b/app.py b/app.py c/app.py d/app.py e/app.py domain.py"_s, u"Software Project"_s, u"Python"_s,
         u"b/app.py c/app.py d/app.py domain.py e/app.py"_s},
        {u"backup.sh lib/names.sh notes.md"_s, u"Software Project"_s, u"Shell"_s, u"backup.sh lib/names.sh"_s},
        {u"lib/trap.ex lib/trap/snail.ex run.sh"_s, u"Software Project"_s, u"Elixir"_s,
         u"lib/trap.ex lib/trap/snail.ex"_s},
        {u"a.sh b.sh tree.c"_s, u"Software Project"_s, u"C"_s, u"tree.c"_s},
        {u"index.html"_s, u"Software Project"_s, u"Unknown"_s, u"index.html"_s},
    };
    for (const auto& [files, type, language, samples] : cases) {
        // A new folder for each row, since files of an earlier row would change the counts.
        const Project project;
        for (const QString& file : files.split(u' '))
            writeFile(project.filePath(file), "text");
        const ProjectInfo info = analyzeProject(project.path());
        EXPECT_EQ(info.projectType, type);
        EXPECT_EQ(info.primaryLanguage, language);
        EXPECT_EQ(info.sourceCodeSamples.keys().join(u' '), samples);
    }
}

TEST(ProjectInfoTest, ReadsOnlyExcerptsOfTextFiles)
{
    // Lies outside the project and is reachable only through the two links made below, so none of
    // its content may turn up in the result.
    const Project elsewhere{{"main.py", "secret"}};
    // The euro sign takes three bytes in UTF-8, so package.json has 150,000 bytes, and the
    // expected excerpt is 2000 characters rather than bytes. The explicit length keeps the zero
    // byte in setup.py, and the lone \xe9 makes go.mod invalid UTF-8.
    const Project project{{"package.json", u"€"_s.repeated(50'000).toUtf8()},
                          {"setup.py", QByteArray("a\0b", 3)},
                          {"go.mod", "caf\xe9 au lait"}};
    QFile::link(elsewhere.filePath(u"main.py"_s), project.filePath(u"README.md"_s));
    QFile::link(elsewhere.path(), project.filePath(u"linked"_s));
    ::mkfifo(QFile::encodeName(project.filePath(u"pom.xml"_s)), 0600); // reading it would block forever

    const ProjectInfo info = analyzeProject(project.path());
    // Comparing the whole map also proves that go.mod and pom.xml were left out.
    EXPECT_EQ(info.configContents, (QMap<QString, QString>{{u"package.json"_s, u"€"_s.repeated(2000)}}));
    EXPECT_TRUE(info.sourceCodeSamples.isEmpty());
    EXPECT_FALSE(info.existingReadme);

    std::stop_source cancelled;
    // Stopping before the scan starts makes the outcome independent of timing: an empty result,
    // not an exception.
    cancelled.request_stop();
    EXPECT_TRUE(analyzeProject(project.path(), cancelled.get_token()).fileExtensions.isEmpty());
}
