#pragma once

#include "codegen/files/plan/PlannedFile.h"
#include "codegen/request/CodeGenerationRequest.h"

#include <span>

/// A file that every service of a language has, apart from those of its entities.
struct BackendFile
{
    enum class When {
        always,
        withSwagger,
        withSql,
        withServer,
        withEntities,
        withoutDataModel,
        withLogins,
        withMongoLogins,
        withMaven,
        withGradle,
        withSQLite
    };

    QStringView path; ///< a leading "PACKAGE" stands for the folder of Java's base package
    FileRole role = FileRole::other;
    When when = When::always;
};

/// A file that a service has for each entity.
struct EntityFile
{
    FileRole role;
    QStringView path; ///< %1 is the entity's name
    bool isLowerCase;
    QStringView templateName;
};

/// All that is plain data about the backends of one language.
struct BackendTraits
{
    BackendFramework framework;
    QStringView folder; ///< of its resources, below generators/backend
    QStringView name;   ///< in a README
    int port;
    QStringView prerequisites;   ///< parted by ", "
    QStringView installCommands; ///< one a line, as people type them
    QStringView installLabel;    ///< what the log calls the installation
    QStringView runCommand;
    QStringView reloadCommand = {}; ///< for development, where the README names one
    QStringView swaggerPath;
    QStringView openApiPath;
    QStringView redocPath = {};
    QStringView tools; ///< that must all be there, parted by blanks; the first is asked for its version
    QStringView versionArgument = u"--version";
    QStringView codePatterns;                      ///< parted by "|"
    std::pair<QStringView, QStringView> lock = {}; ///< the manifest, and the file that the installation derives from it
    QStringView sourceSuffix = {};                 ///< of files that the compiler takes unasked
    QStringView reservedWords = {};                ///< that no module or attribute can be called, parted by blanks
    bool hasSnakeCaseKeys = false;                 ///< in the JSON of its records
    std::span<const BackendFile> files;
    std::span<const EntityFile> entityFiles;

    /// Whether it is one of the `reservedWords`, or in Java a keyword.
    bool reserves(const QString& name) const;
};

struct DatabaseTraits
{
    DatabaseType type;
    QStringView folder; ///< of its templates within those of a language, the name of its schema's, and its flag in them
    QStringView naming; ///< of its columns
    QStringView setting = {};    ///< that holds the address of its server; empty without one
    QStringView exampleUrl = {}; ///< as the README's set-up makes it
    bool isSql = true;
};

const BackendTraits& traitsOf(BackendFramework framework);
/// With the commands of the request's build tool.
const BackendTraits& backendOf(const CodeGenerationRequest& request);
/// What must be installed, as people read it: "Go 1.21+". An imported project says which Java it needs.
QString prerequisitesOf(const CodeGenerationRequest& request);
/// H2 runs only inside Java: for other languages SQLite stands in.
const DatabaseTraits& databaseOf(const CodeGenerationRequest& request);
/// The databases of all languages, among which H2 counts as SQLite.
const DatabaseTraits& traitsOf(DatabaseType type);
std::span<const DatabaseTraits> databaseTraits();
