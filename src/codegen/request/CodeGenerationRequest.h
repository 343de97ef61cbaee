#pragma once

#include "codegen/design/entities/EntityDefinition.h"
#include "codegen/design/screens/ScreenDefinition.h"
#include "codegen/request/GenerationOptions.h"
#include "codegen/spring/SpringInitializerConfig.h"

#include <QList>
#include <QString>

/// What is to be made, as the wizard or a job file fills it. The fields that only other kinds of project need join it
/// with them.
struct CodeGenerationRequest
{
    QString appName;
    QString problemSolving;   ///< what the user wants it for
    QString competitors = {}; ///< products that it should be like
    AppType appType = AppType::script;
    MobileFramework mobileFramework = MobileFramework::flutter;
    WebFramework webFramework = WebFramework::react;
    WebTemplate webTemplate = WebTemplate::adminCrud;
    BackendFramework backendFramework = BackendFramework::nodeJS;
    JavaBuildTool javaBuildTool = JavaBuildTool::maven; ///< unless a project is imported: ask `useMaven`
    std::optional<SpringInitializerConfig> springInitializerConfig = {};
    DatabaseType databaseType = DatabaseType::sqlite;
    bool includeSwagger = true; ///< a backend serves the documentation of its API
    bool includeAuth = false;   ///< people log in
    QString adminEmail = {};    ///< of the first account
    QString adminUsername = QStringLiteral("admin");
    QString adminPassword = {};   ///< for no file, prompt or log
    bool includeDashboard = true; ///< a frontend begins with counts and charts
    ScriptLanguage scriptLanguage = ScriptLanguage::bash;
    QList<TargetOS> targetOperatingSystems = {}; ///< without repetition
    QString outputPath;
    QString bundleId = {};                         ///< of a mobile app: "org.acme.shop"
    QList<EntityDefinition> approvedEntities = {}; ///< empty: nobody has settled what is stored
    QList<ScreenDefinition> approvedScreens = {};
    QStringList earlierOrders = {}; ///< what the project at `outputPath` was wanted for before
    /// What the project at `outputPath` stores already, for a new data model to keep the names of.
    QList<EntityDefinition> earlierEntities = {};
    /// What it has stored for orders before that and no longer shows: entities, and others with only such fields.
    QList<EntityDefinition> hiddenEntities = {};
    QList<ScreenDefinition> earlierScreens = {}; ///< of the mobile app there
    QStringList earlierFileList = {}; ///< what models wanted the project there to hold, where they were asked
    QStringList unfinishedFiles = {}; ///< paths of those there that the last order should have changed or made

    bool operator==(const CodeGenerationRequest&) const = default;

    /// An imported project decides both.
    bool useMaven() const;
    QString javaBasePackage() const;

    /// Fills an empty `bundleId`: with that of the app at `outputPath`, whose records belong to it, else from the name.
    void generateBundleId();
    /// The `bundleId` without its last label; the example organisation when it has no other.
    QString bundleOrg() const;
};
