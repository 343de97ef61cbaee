/*
 * Generates SwiftUI apps and checks their Xcode projects and Swift files without Xcode. contentsOf
 * has a separate parser in Node read a project file and describe it, and the first test compares
 * this with the Swift files that are really in the folder. The sources of all apps are collected
 * and parsed by a single call of syntaxErrors at the end of a test. The last test parses the
 * expected results of the repair cases in the same way.
 */
#include "generators/mobile/swiftui/XcodeProject.h"

#include "generators/HardNames.h"
#include "generators/mobile/SwiftUIJob.h"
#include "generators/mobile/SwiftUIRepairCases.h"
#include "Grammars.h"

#include <QDirIterator>
#include <QJsonDocument>

namespace {
/// What an independent parser of project files finds in this one.
std::string contentsOf(const QString& path)
{
    const QString folder = u"tests/generators/mobile/slow/xcode"_s;
    // Errors are merged into the output, so a parser that can't start shows up as a difference
    // from the expected text.
    return await(runProcess({.program = u"node"_s,
                             .arguments = {folder + u"/read.js"_s, path},
                             .environment = {{u"NODE_PATH"_s, NpmPackages(folder).modules()}}},
                            {.mergesErrors = true}))
        .output.toStdString();
}
} // namespace

TEST(XcodeProjectTest, AddsValidSourceFilesWithUnusualNames)
{
    // Each pair has the name of an app and the expected name of its folder and project. A leading
    // digit gets a prefix, spaces and hyphens disappear, and a name without letters or digits
    // becomes MyApp.
    const std::pair<QString, QString> names[] = {{u"Café"_s, u"Café"_s},         {u"2048"_s, u"App2048"_s},
                                                 {u"Products"_s, u"Products"_s}, {u"My Cool-App 2"_s, u"MyCoolApp2"_s},
                                                 {u"!!!"_s, u"MyApp"_s},         {u"Mobile"_s, u"Mobile"_s}};
    QStringList texts;
    for (const auto& [appName, name] : names) {
        SCOPED_TRACE(name.toStdString());
        SwiftUIJob job;
        job.replies.clear();
        job.request.appName = appName;
        // "default" is a keyword of Swift, and an entity's name with special characters is also
        // used as the type of a field.
        job.request.approvedEntities = EntityDefinition::listFrom(QJsonDocument::fromJson(R"([
            {"name": "MobileApp", "fields": [{"name": "default", "type": "boolean"}, {"name": "size", "type": "Größe"}]},
            {"name": "Größe", "fields": [{"name": "dueDate", "type": "date", "required": false}]}])")
                                                                      .array());
        job.request.approvedEntities << EntityDefinition{u"Review"_s, {}, {}};
        job.request.approvedScreens = {{u"ContentView"_s, u"All */ of\nthem"_s, {u"Größe"_s}, {u"Home"_s}},
                                       {u"Home"_s, {}},
                                       {u"ProgressScreen"_s, {}}};
        // This case also covers the smallest app, with one screen and no entities. It has 4 source
        // files instead of 9.
        if (name == u"MyApp") {
            job.request.approvedEntities.clear();
            job.request.approvedScreens.resize(1);
        }
        job.generate();

        const QDir folder(job.folder.filePath(name));
        QStringList sources = folder.entryList({u"*.swift"_s});
        // The expected text below lists the files in this order.
        sources.sort();
        EXPECT_EQ(sources.size(), name == u"MyApp" ? 4 : 9);
        const QString path = job.folder.filePath(XcodeProject::projectFile(name));
        // A new project has 22 objects and two sources. Each additional source adds two objects.
        EXPECT_EQ(contentsOf(path), u"%1 objects, missing: 0\n%2\n%3"_s.arg(22 + 2 * (sources.size() - 2))
                                        .arg(name, sources.join(u' ').append(u'\n').repeated(4))
                                        .toStdString());
        const QString project = QString::fromUtf8(readFile(path));
        // Adding sources that the project already contains must leave it unchanged, so the
        // function can be called repeatedly.
        EXPECT_EQ(XcodeProject::withSources(project, name, sources), project);
        // The pattern finds a value with a character outside of printable ASCII before any quote:
        // it matches path = Größe.swift; but not path = "Größe.swift";.
        EXPECT_FALSE(project.contains(QRegularExpression(uR"((path|ame) = [^";]*[^ -~])"_s))) << "it needs quotes";
        // The grammar doesn't support this macro.
        for (const QString& source : std::as_const(sources))
            texts << QString::fromUtf8(readFile(folder.filePath(source))).section(u"#Preview"_s, 0, 0);
    }
    EXPECT_EQ(syntaxErrors(u"swift"_s, texts), "");
}

TEST(XcodeProjectTest, SupportsNamesInEveryAlphabet)
{
    SwiftUIJob job;
    job.replies.clear();
    HardNames::giveTo(job.request);
    job.generate();
    QStringList texts;
    // This search includes subfolders, so the test doesn't need to know the folder's name that
    // results from the app's name.
    for (QDirIterator files(job.folder.path(), {u"*.swift"_s}, QDir::Files, QDirIterator::Subdirectories);
         files.hasNext();)
        texts << QString::fromUtf8(readFile(files.next())).section(u"#Preview"_s, 0, 0);
    // The exact number makes sure that no file is missing, for example because two names became
    // the same file.
    EXPECT_EQ(texts.size(), 18);
    EXPECT_EQ(syntaxErrors(u"swift"_s, texts), "");
}

TEST(XcodeProjectTest, RepairsProduceValidCode)
{
    QStringList texts;
    for (const RepairCase& text : SwiftUIRepairCases::ofChain)
        texts << QString::fromStdString(text.after);
    // The message that belongs to each repair isn't needed here, only the code that should result.
    for (const auto& [message, text] : SwiftUIRepairCases::ofErrors)
        texts << QString::fromStdString(text.after);
    EXPECT_EQ(syntaxErrors(u"swift"_s, texts), "");
}
