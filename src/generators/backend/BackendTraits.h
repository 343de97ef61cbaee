#pragma once

#include "codegen/files/plan/PlannedFile.h"
#include "codegen/request/CodeGenerationRequest.h"

#include <span>

/// A file of a service that doesn't belong to an entity.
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
    bool isLowerCase; ///< whether the name in the path is in lowercase
    QStringView templateName;
};

/// Everything about the backends of one language that is plain data.
struct BackendTraits
{
    BackendFramework framework;
    QStringView folder; ///< the folder of its resources, below generators/backend
    QStringView name;   ///< as a README calls the language or framework
    int port;
    QStringView prerequisites;   ///< separated by ", "
    QStringView installCommands; ///< one per line, as people type them
    QStringView installLabel;    ///< what the log calls the installation
    QStringView runCommand;
    QStringView reloadCommand = {}; ///< for development, if the README names one
    QStringView swaggerPath;
    QStringView openApiPath;
    QStringView redocPath = {};
    QStringView tools; ///< all of them are required, separated by spaces; the first is asked for its version
    QStringView versionArgument = u"--version";
    QStringView codePatterns;                      ///< separated by "|"
    std::pair<QStringView, QStringView> lock = {}; ///< the manifest, and the file that the installation derives from it
    bool changesManifest = false;                  ///< the installation changes the manifest, too
    QStringView sourceSuffix = {};                 ///< of files that the compiler picks up automatically
    QStringView reservedWords = {};                ///< can't be names of modules or attributes, separated by spaces
    bool hasSnakeCaseKeys = false;                 ///< whether records have snake_case keys in JSON
    std::span<const BackendFile> files;
    std::span<const EntityFile> entityFiles;

    /// Whether the name is one of the `reservedWords` or, in Java, a keyword.
    bool reserves(const QString& name) const;
};
