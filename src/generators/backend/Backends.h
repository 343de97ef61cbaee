#pragma once

#include "generators/backend/BackendTraits.h"

struct DatabaseTraits
{
    DatabaseType type;
    QStringView folder;          ///< of its templates; also the name of its schema, and of its flag in templates
    QStringView naming;          ///< of its columns
    QStringView setting = {};    ///< the setting for its server's address; empty if it has none
    QStringView exampleUrl = {}; ///< as set up in the README; %1 is the `databasePrefix`
    bool isSql = true;
};

const BackendTraits& traitsOf(BackendFramework framework);
/// Has the commands of the request's build tool.
const BackendTraits& backendOf(const CodeGenerationRequest& request);
/// What has to be installed, as people read it: "Go 1.21+". An imported project decides which Java it needs.
QString prerequisitesOf(const CodeGenerationRequest& request);
/// H2 runs only inside Java, so other languages get SQLite instead.
const DatabaseTraits& databaseOf(const CodeGenerationRequest& request);
/// The databases of all languages, where H2 counts as SQLite.
const DatabaseTraits& traitsOf(DatabaseType type);
std::span<const DatabaseTraits> databaseTraits();
