/*
 * Imports archives made by `SpringArchive` and checks both outcomes. A valid project is parsed,
 * passed to a `BackendJob` and generated, and its own files and settings must survive. An invalid
 * one must be refused with a specific message and leave nothing behind. To prove the latter,
 * `parse()` redirects temporary files to the folder `unpacked`, which `expectRefused()` then
 * expects to be empty.
 */
#include "BackendJob.h"
#include "codegen/spring/SpringInitializerParser.h"
#include "codegen/spring/SpringProject.h"
#include "generators/backend/java/JavaStack.h"
#include "SpringArchive.h"

#include <gmock/gmock.h>
#include <QDir>

using namespace Qt::StringLiterals;
using SpringInitializerParser::ParseError;
using SpringInitializerParser::parseZipFile;
using testing::AllOf;
using testing::HasSubstr;
using testing::Not;

namespace {
const QString properties = u"src/main/resources/application.properties"_s;

struct SpringImportTest : testing::Test
{
    QTemporaryDir unpacked;
    const QByteArray temp = QDir::tempPath().toUtf8();

    ~SpringImportTest() override { qputenv("TMPDIR", temp); }

    SpringInitializerConfig parse(const QString& path)
    {
        // Qt takes the folder for temporary files from this variable on Unix. The guard resets it
        // even if parsing throws; otherwise, the folders of later archives would be created in
        // `unpacked` and spoil the check for leftovers.
        qputenv("TMPDIR", unpacked.path().toUtf8());
        const auto restore = qScopeGuard([&] { qputenv("TMPDIR", temp); });
        return await(parseZipFile(path));
    }

    void expectRefused(const QString& path, const char* text)
    {
        try {
            parse(path);
            // Doesn't throw, so the check for leftover files still runs after an archive was
            // wrongly accepted.
            ADD_FAILURE() << "accepted, but expected this error: " << text;
        } catch (const ParseError& error) {
            EXPECT_THAT(error.message().toStdString(), HasSubstr(text));
        }
        EXPECT_TRUE(QDir(unpacked.path()).isEmpty()) << text;
    }
};

Stacks withoutTools(std::shared_ptr<const ProjectDesign> design)
{
    struct Unchecked : JavaStack
    {
        using JavaStack::JavaStack;
        // Asks for a program that doesn't exist, so the results don't depend on the Java tools of
        // the computer.
        QStringList tools() const override { return {u"no-such-tool"_s}; }
    };
    return {std::make_shared<Unchecked>(design)};
}
} // namespace

TEST_F(SpringImportTest, PreservesImportedFilesAndAddsDependencies)
{
    for (const auto& [buildFile, text] :
         {std::pair(u"pom.xml"_s, SpringArchive::pom), {u"build.gradle"_s, SpringArchive::gradle}}) {
        const bool isMaven = buildFile == u"pom.xml";
        // The application's own port must be kept, while the setting in the comment must not count
        // as set.
        const SpringArchive archive({{buildFile, text},
                                     {SpringArchive::applicationPath, SpringArchive::application},
                                     {u".gitignore"_s, "mine"},
                                     {properties, "server.port = 9090\n# spring.jpa.hibernate.ddl-auto=update"}});
        BackendJob job;
        job.request.appType = AppType::fullStack;
        job.request.backendFramework = BackendFramework::java;
        job.request.databaseType = DatabaseType::h2;
        // Deliberately the other build tool: the imported project decides, not the request.
        job.request.javaBuildTool = isMaven ? JavaBuildTool::gradle : JavaBuildTool::maven;
        job.request.springInitializerConfig = parse(archive.path);
        EXPECT_EQ(job.request.springInitializerConfig->summary(),
                  u"Package: org.acme.shop, Java 21, "_s + (isMaven ? u"Maven"_s : u"Gradle"_s));
        // The folder already has such a file. The imported one takes its place, and the earlier
        // one must be kept as `.gitignore.old`.
        writeFile(job.folder.filePath(u"backend/.gitignore"_s), "earlier");
        EXPECT_EQ(job.generate(withoutTools).filesFailed, 0);
        EXPECT_THAT(job.log(), HasSubstr(" files already imported from Spring Initializer"));

        const QDir backend(job.folder.filePath(u"backend"_s));
        EXPECT_EQ(backend.entryList({u"pom.xml"_s, u"build.gradle"_s}), QStringList{buildFile});
        // A second application class must not be generated next to the imported one.
        EXPECT_EQ(QDir(backend.filePath(u"src/main/java/org/acme/shop"_s)).entryList(QDir::Files),
                  QStringList{u"ShopApplication.java"_s});
        EXPECT_THAT(job.text(u"backend/.gitignore"_s), AllOf(testing::StartsWith("mine\n"), HasSubstr("\n.env\n")));
        EXPECT_EQ(job.text(u"backend/.gitignore.old"_s), "earlier");
        EXPECT_THAT(job.text(u"backend/src/main/java/org/acme/shop/model/Book.java"_s),
                    AllOf(HasSubstr("package org.acme.shop.model;"), HasSubstr("Double unitPrice;"),
                          HasSubstr("Author author;")));
        // The default port 8080 isn't added because the project sets 9090, but `ddl-auto` is,
        // since it was only in a comment.
        EXPECT_THAT(job.text(u"backend/"_s + properties),
                    AllOf(testing::StartsWith("server.port = 9090\n"), Not(HasSubstr("8080")),
                          HasSubstr("\nspring.jpa.hibernate.ddl-auto=none"), HasSubstr("jdbc:h2:")));
        // The web starter isn't added twice. H2 comes after the added JPA starter because the
        // archive has it for tests only, which isn't enough to run the application.
        EXPECT_EQ(
            SpringProject::read(backend.path()).dependencies.join(u' ').toStdString(),
            "org.springframework.boot:spring-boot-starter-web org.springframework.boot:spring-boot-starter-data-jpa "
            "com.h2database:h2 org.springdoc:springdoc-openapi-starter-webmvc-ui");
        // New dependencies go near the end of the file, so everything before the last 30
        // characters, which include the POM's closing tags, must be unchanged.
        EXPECT_THAT(job.text(u"backend/"_s + buildFile),
                    testing::StartsWith(text.first(text.size() - 30).toStdString()));
        EXPECT_THAT(job.text(u"README.md"_s), HasSubstr(isMaven ? "mvn spring-boot:run" : "./gradlew bootRun"));

        const std::string edited = job.text(u"backend/"_s + buildFile) + "\n";
        writeFile(backend.filePath(buildFile), QByteArray::fromStdString(edited));
        // Makes the second request one without new entities.
        job.request.earlierEntities = job.request.approvedEntities;
        job.generate(withoutTools);
        EXPECT_EQ(job.text(u"backend/"_s + buildFile), edited) << "later requests should keep the edited build file";
    }
}

TEST_F(SpringImportTest, RejectsInvalidProjectsWithoutLeavingFiles)
{
    const QString code = SpringArchive::applicationPath;
    const QMap<QString, QByteArray> project = {{u"pom.xml"_s, SpringArchive::pom}, {code, SpringArchive::application}};
    // Changes one text in an otherwise valid project, so the error can have no other cause.
    const auto with = [&](const QString& path, const char* from, const char* to) {
        QMap<QString, QByteArray> files = project;
        files[path].replace(from, to);
        return files;
    };
    // The upper 16 bits of `external_attr` hold the Unix file mode, and 0o120777 marks a symbolic
    // link. The 60 MB of zeros take little space in the archive, so the limit has to apply to the
    // unpacked size. The 20000 empty files have no content at all and are refused too, so their
    // number counts as well. `org.new` looks like a package, but `new` is a Java keyword.
    const struct
    {
        QMap<QString, QByteArray> files;
        QString more;
        const char* text;
    } cases[] = {
        {{}, {}, "Could not find project root directory in zip"},
        {{{code, SpringArchive::application}}, {}, "No pom.xml or build.gradle found in the zip file"},
        {project, u"archive.writestr('../out', 'x')"_s, "Failed to extract zip file: "},
        {project,
         u"link = zipfile.ZipInfo('demo/.key'); link.external_attr = 0o120777 << 16; archive.writestr(link, '/nowhere')"_s,
         ".key is a symbolic link"},
        {project, u"archive.writestr('demo/zeros', bytes(60 << 20))"_s, "larger than 50 MB"},
        {project, u"for name in range(20000): archive.writestr(f'demo/{name}', '')"_s, "larger than 50 MB"},
        {{{u"pom.xml"_s, SpringArchive::pom}},
         u"archive.writestr('demo/src/main/java/A.java', '\\n' * 1000000 + 'x @SpringBootApplication')"_s,
         "@SpringBootApplication"},
        {with(u"pom.xml"_s, "</project>", ""), {}, "Failed to parse project configuration: pom.xml"},
        {with(u"pom.xml"_s, "3.4.1", "2.7.0"), {}, "Spring Boot 3"},
        {with(code, "org.acme.shop", "../../etc"), {}, "t the name of a Java package"},
        {with(code, "org.acme.shop", "org.new"), {}, "t the name of a Java package"},
        {with(code, "@Spring", "// @Spring"), {}, "@SpringBootApplication"},
    };
    // The temporary archive lives until the end of the whole expression, so its file still exists
    // while it's parsed.
    for (const auto& [files, more, text] : cases)
        expectRefused(SpringArchive(files, more).path, text);

    const QTemporaryDir outside;
    // The first entry is a link to a folder outside, and the second would be written through it.
    const SpringArchive tunnel(
        project, u"link = zipfile.ZipInfo('demo/out'); link.external_attr = 0o120777 << 16; "
                 u"archive.writestr(link, '%1'); archive.writestr('demo/out/a', 'x')"_s.arg(outside.path()));
    writeFile(outside.filePath(u"kept"_s), "mine");
    expectRefused(tunnel.path, "Failed to extract zip file: ");
    // Nothing was written through the link, and removing the unpacked files didn't follow it
    // either.
    EXPECT_EQ(QDir(outside.path()).entryList(QDir::Files), QStringList{u"kept"_s});

    const SpringArchive archive(project);
    // The first 200 bytes still begin like a zip file, but the directory at the end of the archive
    // is gone. This must give a different error than a file that was never an archive, as below.
    writeFile(archive.path, readFile(archive.path).first(200));
    expectRefused(archive.path, "Failed to extract zip file: ");
    writeFile(archive.path, "a text");
    expectRefused(archive.path, "The selected file is not a valid zip archive");
}
