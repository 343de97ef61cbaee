#pragma once

#include "codegen/design/entities/EntityDefinition.h"
#include "codegen/design/screens/ScreenDefinition.h"
#include "codegen/request/GenerationOptions.h"
#include "codegen/spring/SpringInitializerConfig.h"

#include <QList>
#include <QString>

/// What to generate, as the wizard or a job file says. Each kind of project uses only some of the fields.
struct CodeGenerationRequest
{
    QString appName;
    QString problemSolving;   ///< what the user needs the project for
    QString competitors = {}; ///< products that the project should be like
    AppType appType = AppType::script;
    MobileFramework mobileFramework = MobileFramework::flutter;
    WebFramework webFramework = WebFramework::react;
    WebTemplate webTemplate = WebTemplate::adminCrud;
    BackendFramework backendFramework = BackendFramework::nodeJS;
    JavaBuildTool javaBuildTool = JavaBuildTool::maven; ///< not for an imported project, so ask `useMaven`
    std::optional<SpringInitializerConfig> springInitializerConfig = {};
    DatabaseType databaseType = DatabaseType::sqlite;
    bool includeSwagger = true; ///< a backend serves the documentation of its API
    bool includeAuth = false;   ///< the project has accounts
    QString adminEmail = {};    ///< email address of the first account
    QString adminUsername = QStringLiteral("admin");
    QString adminPassword = {};   ///< must not appear in any file, prompt, or log
    bool includeDashboard = true; ///< a frontend starts with counts and charts
    ScriptLanguage scriptLanguage = ScriptLanguage::bash;
    QList<TargetOS> targetOperatingSystems = {}; ///< without duplicates
    QString outputPath;
    QString bundleId = {};                         ///< "org.acme.shop" for a mobile app
    QList<EntityDefinition> approvedEntities = {}; ///< empty if nobody has approved a data model yet
    QList<ScreenDefinition> approvedScreens = {};
    bool changesSettings = false;     ///< the job changes settings, which may be all that the user wanted
    QStringList earlierRequests = {}; ///< the user's earlier requests for the project at `outputPath`
    /// What the project at `outputPath` already stores. A new data model has to keep these names.
    QList<EntityDefinition> earlierEntities = {};
    /// What the project stores from earlier requests, but no longer shows. An entity may be here with only some of its
    /// fields.
    QList<EntityDefinition> hiddenEntities = {};
    QList<ScreenDefinition> earlierScreens = {}; ///< of the mobile app at `outputPath`
    QStringList earlierFileList = {};            ///< files that models wanted in that project, if they were asked
    QStringList unfinishedFiles = {};            ///< paths that the last request should have changed or created

    bool operator==(const CodeGenerationRequest&) const = default;

    /// Both functions return the imported project's values, if there is one.
    bool useMaven() const;
    QString javaBasePackage() const;

    /// Fills in an empty `bundleId`: from the app at `outputPath`, whose records depend on it, otherwise from the name.
    void generateBundleId();
    /// The `bundleId` without its last part, or the example organization if nothing is left.
    QString bundleOrg() const;
};
