/*
 * Describes the Node.js backend as constant data: the files of a project, the files for an entity,
 * and the commands, paths, and port that go with them. Both tables feed `nodeJSTraits` at the end.
 * Their roles also matter outside this data, for example in the reply checks of NodeJSStack.
 */
#include "generators/backend/node/NodeJSTraits.h"

using When = BackendFile::When;

namespace {
// An entry with only a path keeps the defaults of BackendFile for its role and condition. Paths
// are also used as keys elsewhere: `pieceValues` asks for src/db/tables.js by name, so renaming
// that entry alone would turn off the fixed handlers.
constexpr BackendFile files[] = {
    {u"package.json", FileRole::manifest},
    {u".gitignore"},
    {u".env.example"},
    {u"src/server.js", FileRole::entry},
    {u"src/config/swagger.js", FileRole::other, When::withSwagger},
    {u"src/db/schema.sql", FileRole::schema, When::withSql},
    {u"src/db/address.js", FileRole::other, When::withServer},
    {u"src/db/database.js"},
    {u"src/db/records.js"},
    {u"src/db/tables.js", FileRole::other, When::withoutDataModel},
    {u"src/middleware/errorHandler.js"},
    {u"src/models/index.js"},
    {u"src/routes/index.js"},
    {u"src/utils/naming.js"},
    {u"src/utils/validation.js"},
    {u"src/models/AuthUser.js", FileRole::other, When::withMongoLogins},
    {u"src/auth/accounts.js", FileRole::other, When::withLogins},
    {u"src/auth/mail.js", FileRole::other, When::withLogins},
    {u"src/auth/sessions.js", FileRole::other, When::withLogins},
    {u"src/config/auth.js", FileRole::other, When::withLogins},
    {u"src/middleware/auth.js", FileRole::other, When::withLogins},
    {u"src/routes/auth.js", FileRole::other, When::withLogins},
    {u"src/routes/users.js", FileRole::other, When::withLogins},
    {u"src/scripts/seedAdmin.js", FileRole::other, When::withLogins},
};

// The role `route` makes NodeJSStack insist on `module.exports`. The login routes above have the
// role `other`, so that rule doesn't apply to them.
constexpr EntityFile entityFiles[] = {
    {FileRole::model, u"src/models/%1.js", false, u"model.js"},
    {FileRole::route, u"src/routes/%1.js", true, u"route.js"},
};
} // namespace

constexpr BackendTraits nodeJSTraits = {
    .framework = BackendFramework::nodeJS,
    .folder = u"node",
    .name = u"Node.js/Express",
    .port = 3000,
    .prerequisites = u"Node.js 18+, npm",
    .installCommands = u"npm install",
    .installLabel = u"npm install",
    .runCommand = u"npm start",
    .swaggerPath = u"/api-docs",
    .openApiPath = u"/api-docs/swagger.json",
    .tools = u"node npm",
    .codePatterns = u"const |let |var |function |class |import |export |require(|module.exports|//",
    .lock = {u"package.json", u"package-lock.json"},
    .files = files,
    .entityFiles = entityFiles,
};
