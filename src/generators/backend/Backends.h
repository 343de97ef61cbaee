#pragma once

#include "generators/backend/BackendTraits.h"

struct DatabaseTraits
{
    DatabaseType type;
    QStringView folder; ///< of its templates within those of a language, the name of its schema's, and its flag in them
    QStringView naming; ///< of its columns
    QStringView setting = {};    ///< that holds the address of its server; empty without one
    QStringView exampleUrl = {}; ///< as the README's set-up makes it; %1 is the `databasePrefix`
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
