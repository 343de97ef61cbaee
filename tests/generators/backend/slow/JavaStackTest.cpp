/*
 * Compiles generated Java projects without starting them. The fixture first puts its own build
 * commands at the front of PATH, which then holds for the whole process. The tests build templates
 * with awkward names, a project imported from an archive through the headless generator, and code
 * from canned model replies that has to be moved and repaired.
 */
#include "../BackendJob.h"
#include "../SpringArchive.h"
#include "codegen/headless/HeadlessCodeGenerator.h"

#include <gmock/gmock.h>

using namespace Qt::StringLiterals;
using testing::HasSubstr;

namespace {
/// Spring Boot and its build plugins aren't available here. java/mvn takes the place of `mvn` and of the wrapper that
/// `gradle` creates.
struct JavaStackTest : testing::Test
{
    static void SetUpTestSuite()
    {
        // Static, because the folder would otherwise be deleted with its commands when this
        // function returns.
        static const QTemporaryDir tools;
        // A link's relative target would be looked up from the link's own folder, so the path has
        // to be absolute.
        const QString compiler = QFileInfo(u"tests/generators/backend/slow/java/mvn"_s).absoluteFilePath();
        QFile::link(compiler, tools.filePath(u"mvn"_s));
        // Asked for `--version`, the script prints one and stops. Any other call links `gradlew`
        // in the current folder to the compiler script.
        writeFile(tools.filePath(u"gradle"_s),
                  "#!/bin/sh\n[ \"$1\" = --version ] && echo Gradle 8.4 && exit\nln -s '" + compiler.toUtf8() +
                      "' gradlew\n",
                  ownerOnly | QFile::ExeOwner);
        qputenv("PATH", tools.path().toUtf8() + ':' + qgetenv("PATH"));
    }
};
} // namespace

TEST_F(JavaStackTest, TemplatesCompileWithEveryDatabase)
{
    // Object, String, Long and Record also exist in java.lang, List and Map in java.util, and
    // Entity, Table, Id and Service are annotations of JPA or Spring. An import or an unqualified
    // name in a template can therefore mean the wrong class. `class` and `default` are keywords,
    // and Object refers to itself through `next`.
    const QList<EntityDefinition> awkward = EntityDefinition::parseFromText(
        u"DATA MODELS:\n- Object: class (text), default (int), _id (int), Maß (date), value (bool), all ([List]), next "
        u"(Object)\n"
        u"- String: list (List), repository (Entity)\n- List: items ([String]), record (Record)\n- Entity: id (int)\n"
        u"- Record: store (Class)\n- Class: values (Long)\n- Long: json (Map)\n- Map: a (Id)\n- Id: a (Service)\n"
        u"- Service: a (Table)\n- Table: a (Rest)\n- Rest: a (Größe)\n- Größe: a (int)\n"_s);
    // Each database is built once, with the two build tools and the two examples spread over the
    // rounds instead of in every combination.
    for (const auto& [database, tool, example] :
         {std::tuple(DatabaseType::h2, JavaBuildTool::maven, u"backend-entities"_s),
          {DatabaseType::sqlite, JavaBuildTool::gradle, u"backend-logins"_s},
          {DatabaseType::mysql, JavaBuildTool::maven, u"backend-logins"_s},
          {DatabaseType::postgres, JavaBuildTool::gradle, u"backend-entities"_s},
          {DatabaseType::mongodb, JavaBuildTool::maven, u"backend-logins"_s}}) {
        BackendJob job(example);
        job.request.appName = u"Bob's `Café` ${x} \"{y}\" \\u000a"_s;
        job.request.backendFramework = BackendFramework::java;
        job.request.databaseType = database;
        job.request.javaBuildTool = tool;
        job.request.includeSwagger = database != DatabaseType::mysql;
        job.request.approvedEntities << awkward;
        EXPECT_EQ(job.generate().buildValidated, true) << job.log();
        // No prompt may have been sent: with a data model, all code has to come from templates.
        EXPECT_THAT(job.model->prompts, testing::IsEmpty());
    }
}

TEST_F(JavaStackTest, CompilesWithAnImportedSpringProject)
{
    const SpringArchive archive(
        {{u"pom.xml"_s, SpringArchive::pom}, {SpringArchive::applicationPath, SpringArchive::application}});
    BackendJob job;
    qputenv("TMPDIR", archive.folder.path().toUtf8());
    // The variable holds for the whole process, so it must not stay set for the tests that follow.
    const auto restore = qScopeGuard([] { qunsetenv("TMPDIR"); });
    QJsonObject order = Json::parseObject(readFile(u"examples/backend-logins.json"_s));
    order[u"testId"_s] = u"shop"_s;
    order[u"backendFramework"_s] = u"java"_s;
    order[u"databaseType"_s] = u"mongodb"_s;
    order[u"springInitializerConfig"_s] = archive.path;
    EXPECT_TRUE(await(HeadlessCodeGenerator::run(Json::pretty(order), job.folder.path(), job.model, stacksFor, {})));
    EXPECT_THAT(job.text(u"shop/result.json"_s), HasSubstr(R"("buildSuccess": true)"));
    // The imported project's package is kept. Without an import, classes go to com.app, as the
    // next test shows.
    EXPECT_THAT(job.text(u"shop/src/main/java/org/acme/shop/controller/BookController.java"_s),
                HasSubstr("package org.acme.shop.controller;"));
}

TEST_F(JavaStackTest, CorrectsPackagesAndRepairsCode)
{
    BackendJob job;
    job.request.backendFramework = BackendFramework::java;
    job.request.databaseType = DatabaseType::mongodb;
    job.request.javaBuildTool = JavaBuildTool::gradle;
    job.request.approvedEntities.clear();
    // `Integr` in place of the placeholder doesn't compile, and `int` does. The package differs
    // from the expected com.app.service in both replies.
    const QString code = u"package com.example.services;\n\npublic class BookService {\n    %1 count;\n}\n"_s;
    const QString controller =
        u"package com.example.controllers;\n\nimport org.springframework.web.bind.annotation.*;\n\n"
        "@RestController\npublic class BookController {\n"
        "    @GetMapping(\"/api/books\")\n    public int count() {\n        return 1;\n    }\n}\n"_s;
    job.replies = {{u"List ALL files"_s, u"src/main/java/com/example/services/BookService.java\n"
                                         "src/main/java/com/example/controllers/BookController.java"_s},
                   {u"Fix this error"_s, code.arg(u"int")},
                   {u"Write a README"_s, u"# Bookshelf\n\nKeeps a catalogue of books and their authors."_s},
                   {u"must define the @Service"_s, code.arg(u"Integr")},
                   {u"BookController.java"_s, controller}};
    const GenerationStats stats = job.generate();
    EXPECT_EQ(stats.buildValidated, true) << job.log();
    // Correcting packages doesn't count as a fix. Only the step from `Integr` to `int` does.
    EXPECT_EQ(stats.errorsFixed, 1);
    EXPECT_THAT(job.model->prompts.filter(u"Write a README"_s).join(u'\n').toStdString(),
                testing::AllOf(HasSubstr("- Build Tool: Gradle\n"), testing::Not(HasSubstr("mvn"))));
    // The file has to move along with its package line: com/example/services becomes
    // com/app/service.
    EXPECT_THAT(job.text(u"src/main/java/com/app/service/BookService.java"_s),
                testing::StartsWith("package com.app.service;\n\npublic"));
}
