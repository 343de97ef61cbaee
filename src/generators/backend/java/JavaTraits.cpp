/*
 * Describes the generated Spring Boot service as compile-time data, once for each build tool. The
 * tables list the fixed files with their conditions and the files per entity, and javaWithMaven
 * joins them with commands, paths and reserved words. javaWithGradle starts as a copy of it and
 * overrides a few fields, so an edit to any other field of the Maven traits reaches both.
 */
#include "generators/backend/java/JavaTraits.h"

using When = BackendFile::When;

namespace {
// The conditions select one manifest per build tool: pom.xml for Maven, build.gradle for Gradle.
// Both traits share this table, so a file for just one tool needs its condition here.
constexpr BackendFile files[] = {
    {u"pom.xml", FileRole::manifest, When::withMaven},
    {u"build.gradle", FileRole::manifest, When::withGradle},
    {u"settings.gradle", FileRole::other, When::withGradle},
    {u".gitignore"},
    {u"data/.gitkeep", FileRole::other, When::withSQLite},
    {u"src/main/resources/application.properties"},
    {u"src/main/resources/db/schema.sql", FileRole::schema, When::withSql},
    {u"PACKAGE/Application.java", FileRole::entry},
    {u"PACKAGE/config/ApiDescription.java", FileRole::other, When::withSwagger},
    {u"PACKAGE/config/BodyLimit.java"},
    {u"PACKAGE/config/CorsConfig.java"},
    {u"PACKAGE/dto/ApiResponse.java"},
    {u"PACKAGE/dto/RequestValues.java", FileRole::other, When::withEntities},
    {u"PACKAGE/exception/ApiException.java"},
    {u"PACKAGE/exception/GlobalExceptionHandler.java"},
    {u"PACKAGE/exception/ResourceNotFoundException.java"},
    {u"PACKAGE/storage/RecordRepository.java", FileRole::other, When::withEntities},
    {u"PACKAGE/storage/RecordService.java", FileRole::other, When::withEntities},
    {u"PACKAGE/storage/RecordStore.java", FileRole::other, When::withEntities},
    {u"PACKAGE/storage/Schema.java", FileRole::other, When::withSql},
    {u"PACKAGE/storage/StoredDate.java", FileRole::other, When::withSQLite},
    {u"PACKAGE/storage/StoredRecord.java", FileRole::other, When::withEntities},
    {u"PACKAGE/security/AccountEndpoints.java", FileRole::other, When::withLogins},
    {u"PACKAGE/security/Accounts.java", FileRole::other, When::withLogins},
    {u"PACKAGE/security/LoginConfig.java", FileRole::other, When::withLogins},
    {u"PACKAGE/security/LoginSessions.java", FileRole::other, When::withLogins},
    {u"PACKAGE/security/PasswordResets.java", FileRole::other, When::withLogins},
};

// For an entity Book, the third row gives PACKAGE/service/BookService.java. JavaStack maps plural
// folders such as /services/ to these singular names, so a renamed folder has to change there too.
constexpr EntityFile entityFiles[] = {
    {FileRole::model, u"PACKAGE/model/%1.java", false, u"Model.java"},
    {FileRole::repository, u"PACKAGE/repository/%1Repository.java", false, u"Repository.java"},
    {FileRole::service, u"PACKAGE/service/%1Service.java", false, u"Service.java"},
    {FileRole::route, u"PACKAGE/controller/%1Controller.java", false, u"Controller.java"},
};
} // namespace

constexpr BackendTraits javaWithMaven = {
    .framework = BackendFramework::java,
    .folder = u"java",
    .name = u"Java/Spring Boot",
    .port = 8080,
    .prerequisites = u"Java 17+, Maven",
    .installCommands = u"mvn clean install",
    .installLabel = u"mvn install",
    .runCommand = u"mvn spring-boot:run",
    .swaggerPath = u"/swagger-ui.html",
    .openApiPath = u"/v3/api-docs",
    .tools = u"java mvn",
    .codePatterns = u"package |import |public |@|//|/*",
    .sourceSuffix = u".java",
    // In addition to the keywords: the classes that an entity's files use.
    .reservedWords =
        u"ArrayList Boolean Column Document Double Entity Field JoinColumn JoinTable List ListCrud "
        u"ListCrudRepository LocalDateTime Long ManyToMany ManyToOne Map Object OneToMany OrderBy OrderColumn Override "
        u"Record RecordService RecordStore RequestValues Rest Service StoredRecord String Table Use",
    .files = files,
    .entityFiles = entityFiles};

// The lambda runs at compile time, so the result doesn't depend on the order in which other files
// initialize their globals.
constexpr BackendTraits javaWithGradle = [] {
    BackendTraits java = javaWithMaven;
    // JavaStack::checkTools() reads the minimum version from the part after the comma, so the text
    // has to end with that version.
    java.prerequisites = u"Java 17+, Gradle 8.4+";
    // The first line creates the wrapper only if it's missing; the second one needs it.
    java.installCommands = u"[ -f gradlew ] || gradle wrapper\n./gradlew build";
    java.runCommand = u"./gradlew bootRun";
    java.tools = u"java gradle";
    return java;
}();
