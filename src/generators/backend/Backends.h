#pragma once

#include "generators/backend/BackendTraits.h"

struct DatabaseTraits
{
    DatabaseType type;
    QStringView folder;       ///< the folder of its templates, and the name of its schema and of its flag in templates
    QStringView naming;       ///< how its columns are named
    QStringView setting = {}; ///< the setting for the server's address; empty if there's no server
    QStringView exampleUrl = {}; ///< as set up in the README; %1 is the `databasePrefix`
    bool isSql = true;
};

const BackendTraits& traitsOf(BackendFramework framework);
/// The backend's traits, with the commands of the request's build tool.
const BackendTraits& backendOf(const CodeGenerationRequest& request);
/// What has to be installed, as people read it: "Go 1.21+". An imported project decides which Java it needs.
QString prerequisitesOf(const CodeGenerationRequest& request);
/// The request's database. H2 runs only inside Java, so other languages get SQLite instead.
const DatabaseTraits& databaseOf(const CodeGenerationRequest& request);
/// The traits of a database in any language. H2 is treated as SQLite.
const DatabaseTraits& traitsOf(DatabaseType type);
std::span<const DatabaseTraits> databaseTraits();
