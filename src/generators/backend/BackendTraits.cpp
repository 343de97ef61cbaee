#include "generators/backend/BackendTraits.h"

#include <algorithm>

using When = BackendFile::When;

namespace {
constexpr BackendFile nodeFiles[] = {
    {u"package.json", FileRole::manifest},
    {u".gitignore"},
    {u".env.example"},
    {u"src/server.js", FileRole::entry},
    {u"src/config/swagger.js", FileRole::other, When::withSwagger},
    {u"src/db/schema.sql", FileRole::schema, When::withSql},
    {u"src/db/database.js"},
    {u"src/db/records.js", FileRole::other, When::withEntities},
    {u"src/middleware/errorHandler.js"},
    {u"src/models/index.js"},
    {u"src/routes/index.js"},
    {u"src/utils/naming.js"},
    {u"src/utils/validation.js"},
    {u"src/auth/accounts.js", FileRole::other, When::withLogins},
    {u"src/auth/mail.js", FileRole::other, When::withLogins},
    {u"src/auth/sessions.js", FileRole::other, When::withLogins},
    {u"src/config/auth.js", FileRole::other, When::withLogins},
    {u"src/middleware/auth.js", FileRole::other, When::withLogins},
    {u"src/routes/auth.js", FileRole::other, When::withLogins},
    {u"src/routes/users.js", FileRole::other, When::withLogins},
    {u"src/scripts/seedAdmin.js", FileRole::other, When::withLogins},
};

constexpr EntityFile nodeEntityFiles[] = {
    {FileRole::model, u"src/models/%1.js", false, u"model.js"},
    {FileRole::route, u"src/routes/%1.js", true, u"route.js"},
};

constexpr BackendTraits backends[] = {
    {.framework = BackendFramework::nodeJS,
     .folder = u"node",
     .name = u"Node.js/Express",
     .port = 3000,
     .prerequisites = u"Node.js 18+, npm",
     .installCommands = u"npm install",
     .runCommand = u"npm start",
     .swaggerPath = u"/api-docs",
     .openApiPath = u"/api-docs/swagger.json",
     .tools = u"node npm",
     .codePatterns = u"const |let |var |function |class |import |export |require(|module.exports|//",
     .files = nodeFiles,
     .entityFiles = nodeEntityFiles},
};

constexpr DatabaseTraits databases[] = {
    {DatabaseType::sqlite, u"sqlite", u"snake_case"},
};
} // namespace

bool hasBackendTraits(const CodeGenerationRequest& request)
{
    return std::ranges::count(backends, request.backendFramework, &BackendTraits::framework) > 0 &&
           std::ranges::count(databases, request.databaseType, &DatabaseTraits::type) > 0;
}

const BackendTraits& traitsOf(BackendFramework framework)
{
    return *std::ranges::find(backends, framework, &BackendTraits::framework);
}

const DatabaseTraits& traitsOf(DatabaseType type)
{
    return *std::ranges::find(databases, type, &DatabaseTraits::type);
}

std::span<const DatabaseTraits> databaseTraits()
{
    return databases;
}
