/*
 * Describes the generated Go service as compile-time data. One table holds the fixed files with
 * their roles and the conditions for including them, a second one the files per entity, and
 * goTraits joins both with the commands, port and paths of the service. Only goTraits is visible
 * to other code, through the extern declaration in its header.
 */
#include "generators/backend/go/GoTraits.h"

using When = BackendFile::When;

namespace {
// Rows with only a path keep the default role and condition, while a row with a condition has to
// name its role first.
constexpr BackendFile files[] = {
    {u"go.mod", FileRole::manifest},
    {u".gitignore"},
    {u".env.example"},
    {u"cmd/api/main.go", FileRole::entry},
    {u"docs/docs.go", FileRole::other, When::withSwagger},
    {u"internal/api/api.go"},
    {u"internal/config/config.go"},
    {u"internal/db/address.go", FileRole::other, When::withServer},
    {u"internal/db/database.go"},
    {u"internal/db/schema.sql", FileRole::schema, When::withSql},
    {u"internal/db/statements.go", FileRole::other, When::withSql},
    {u"internal/router/router.go"},
    {u"internal/store/model.go", FileRole::other, When::withEntities},
    {u"internal/store/records.go", FileRole::other, When::withEntities},
    {u"internal/store/validation.go", FileRole::other, When::withEntities},
    {u"internal/auth/accounts.go", FileRole::other, When::withLogins},
    {u"internal/auth/mail.go", FileRole::other, When::withLogins},
    {u"internal/auth/routes.go", FileRole::other, When::withLogins},
    {u"internal/auth/sessions.go", FileRole::other, When::withLogins},
};

constexpr EntityFile entityFiles[] = {
    {FileRole::model, u"internal/models/%1.go", true, u"model.go"},
    {FileRole::route, u"internal/handlers/%1.go", true, u"handler.go"},
};
} // namespace

// `go mod tidy` can rewrite go.mod as well as go.sum, so both are listed under lock and
// changesManifest is set.
constexpr BackendTraits goTraits = {
    .framework = BackendFramework::go,
    .folder = u"go",
    .name = u"Go/Gin",
    .port = 8080,
    .prerequisites = u"Go 1.21+",
    .installCommands = u"go mod tidy",
    .installLabel = u"go mod tidy",
    .runCommand = u"go run ./cmd/api",
    .swaggerPath = u"/swagger/index.html",
    .openApiPath = u"/swagger/doc.json",
    .tools = u"go",
    .versionArgument = u"version",
    .codePatterns = u"package |import |func |type |module |//",
    .lock = {u"go.mod", u"go.sum"},
    .changesManifest = true,
    .sourceSuffix = u".go",
    .files = files,
    .entityFiles = entityFiles,
};
