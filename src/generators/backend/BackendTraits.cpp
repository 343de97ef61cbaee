#include "generators/backend/BackendTraits.h"

#include "codegen/names/JavaKeywords.h"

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

constexpr EntityFile nodeEntityFiles[] = {
    {FileRole::model, u"src/models/%1.js", false, u"model.js"},
    {FileRole::route, u"src/routes/%1.js", true, u"route.js"},
};

constexpr BackendFile pythonFiles[] = {
    {u"requirements.txt", FileRole::manifest},
    {u".gitignore"},
    {u".env.example"},
    {u"main.py", FileRole::entry},
    {u"app/__init__.py"},
    {u"app/answers.py"},
    {u"app/config.py"},
    {u"app/database.py"},
    {u"app/db/schema.sql", FileRole::schema, When::withSql},
    {u"app/records.py", FileRole::other, When::withEntities},
    {u"app/storage.py", FileRole::other, When::withEntities},
    {u"app/validation.py", FileRole::other, When::withEntities},
    {u"app/models/__init__.py"},
    {u"app/routes/__init__.py"},
    {u"app/schemas/__init__.py"},
    {u"app/auth/__init__.py", FileRole::other, When::withLogins},
    {u"app/auth/accounts.py", FileRole::other, When::withLogins},
    {u"app/auth/config.py", FileRole::other, When::withLogins},
    {u"app/auth/dependencies.py", FileRole::other, When::withLogins},
    {u"app/auth/mail.py", FileRole::other, When::withLogins},
    {u"app/auth/schemas.py", FileRole::other, When::withLogins},
    {u"app/auth/sessions.py", FileRole::other, When::withLogins},
    {u"app/auth/utils.py", FileRole::other, When::withLogins},
    {u"app/routes/auth.py", FileRole::other, When::withLogins},
    {u"app/routes/users.py", FileRole::other, When::withLogins},
    {u"app/scripts/__init__.py", FileRole::other, When::withLogins},
    {u"app/scripts/seed_admin.py", FileRole::other, When::withLogins},
};

constexpr EntityFile pythonEntityFiles[] = {
    {FileRole::model, u"app/models/%1.py", true, u"model.py"},
    {FileRole::payload, u"app/schemas/%1.py", true, u"schema.py"},
    {FileRole::route, u"app/routes/%1.py", true, u"route.py"},
};

constexpr BackendFile goFiles[] = {
    {u"go.mod", FileRole::manifest},
    {u".gitignore"},
    {u".env.example"},
    {u"cmd/api/main.go", FileRole::entry},
    {u"docs/docs.go", FileRole::other, When::withSwagger},
    {u"internal/api/answers.go"},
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

constexpr EntityFile goEntityFiles[] = {
    {FileRole::model, u"internal/models/%1.go", true, u"model.go"},
    {FileRole::route, u"internal/handlers/%1.go", true, u"handler.go"},
};

constexpr BackendFile javaFiles[] = {
    {u"pom.xml", FileRole::manifest, When::withMaven},
    {u"build.gradle", FileRole::manifest, When::withGradle},
    {u"settings.gradle", FileRole::other, When::withGradle},
    {u".gitignore"},
    {u"data/.gitkeep", FileRole::other, When::withSQLite},
    {u"src/main/resources/application.properties"},
    {u"src/main/resources/schema.sql", FileRole::schema, When::withSql},
    {u"PACKAGE/Application.java", FileRole::entry},
    {u"PACKAGE/config/CorsConfig.java"},
    {u"PACKAGE/dto/ApiResponse.java"},
    {u"PACKAGE/dto/RequestValues.java", FileRole::other, When::withEntities},
    {u"PACKAGE/exception/ApiException.java"},
    {u"PACKAGE/exception/GlobalExceptionHandler.java"},
    {u"PACKAGE/exception/ResourceNotFoundException.java"},
    {u"PACKAGE/storage/RecordService.java", FileRole::other, When::withEntities},
    {u"PACKAGE/storage/RecordStore.java", FileRole::other, When::withEntities},
    {u"PACKAGE/storage/StoredRecord.java", FileRole::other, When::withEntities},
    {u"PACKAGE/security/AccountEndpoints.java", FileRole::other, When::withLogins},
    {u"PACKAGE/security/Accounts.java", FileRole::other, When::withLogins},
    {u"PACKAGE/security/LoginConfig.java", FileRole::other, When::withLogins},
    {u"PACKAGE/security/LoginSessions.java", FileRole::other, When::withLogins},
    {u"PACKAGE/security/PasswordResets.java", FileRole::other, When::withLogins},
};

constexpr EntityFile javaEntityFiles[] = {
    {FileRole::model, u"PACKAGE/model/%1.java", false, u"Model.java"},
    {FileRole::repository, u"PACKAGE/repository/%1Repository.java", false, u"Repository.java"},
    {FileRole::service, u"PACKAGE/service/%1Service.java", false, u"Service.java"},
    {FileRole::route, u"PACKAGE/controller/%1Controller.java", false, u"Controller.java"},
};

constexpr BackendTraits javaWithMaven = {
    .framework = BackendFramework::java,
    .folder = u"java",
    .name = u"Java/Spring Boot",
    .port = 8080,
    .prerequisites = u"Java 17+, Maven",
    .installCommands = u"mvn clean install",
    .runCommand = u"mvn spring-boot:run",
    .swaggerPath = u"/swagger-ui.html",
    .openApiPath = u"/v3/api-docs",
    .tools = u"java mvn",
    .codePatterns = u"package |import |public |@|//|/*",
    // Beside the keywords: the classes that the files of an entity name.
    .reservedWords = u"ArrayList Boolean Column Document Double Entity Field JoinColumn JoinTable List ListCrud "
                     u"ListCrudRepository LocalDateTime Long ManyToMany ManyToOne Map Object OrderColumn Override "
                     u"Record RecordService RecordStore RequestValues Rest Service StoredRecord String Table Use",
    .files = javaFiles,
    .entityFiles = javaEntityFiles};

constexpr BackendTraits javaWithGradle = [] {
    BackendTraits java = javaWithMaven;
    java.prerequisites = u"Java 17+, Gradle";
    java.installCommands = u"[ -f gradlew ] || gradle wrapper\n./gradlew build";
    java.runCommand = u"./gradlew bootRun";
    java.tools = u"java gradle";
    return java;
}();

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
    {.framework = BackendFramework::python,
     .folder = u"python",
     .name = u"Python/FastAPI",
     .port = 8000,
     .prerequisites = u"Python 3.10+, pip",
     .installCommands = u"python3 -m venv venv\nsource venv/bin/activate  # Linux/macOS\n"
                        u"# venv\\Scripts\\activate  # Windows\npip install -r requirements.txt",
     .runCommand = u"python main.py", // uvicorn's own command listens on one address, and "localhost" is two
     .reloadCommand = u"uvicorn main:app --reload",
     .swaggerPath = u"/docs",
     .openApiPath = u"/openapi.json",
     .redocPath = u"/redoc",
     .tools = u"python3",
     .codePatterns = u"#!/usr/bin/env python|#!/usr/bin/python|import |from |def |class |#|\"\"\"",
     .reservedWords = u"and as assert async await break class continue def del elif else except finally for from "
                      u"global if import in is lambda nonlocal not or pass raise return try while with yield",
     .hasSnakeCaseKeys = true,
     .files = pythonFiles,
     .entityFiles = pythonEntityFiles},
    {.framework = BackendFramework::go,
     .folder = u"go",
     .name = u"Go/Gin",
     .port = 8080,
     .prerequisites = u"Go 1.21+",
     .installCommands = u"go mod tidy",
     .runCommand = u"go run ./cmd/api",
     .swaggerPath = u"/swagger/index.html",
     .openApiPath = u"/swagger/doc.json",
     .tools = u"go",
     .versionArgument = u"version",
     .codePatterns = u"package |import |func |type |module |//",
     .files = goFiles,
     .entityFiles = goEntityFiles},
    javaWithMaven,
};

constexpr DatabaseTraits databases[] = {
    {DatabaseType::sqlite, u"sqlite", u"snake_case"},
    {DatabaseType::mysql, u"mysql", u"snake_case", u"DATABASE_URL",
     u"mysql+pymysql://myapp_user:mint_velvet42@localhost:3306/myapp_db"},
    {DatabaseType::postgres, u"postgres", u"snake_case", u"DATABASE_URL",
     u"postgresql://myapp_user:mint_velvet42@localhost:5432/myapp_db"},
    {DatabaseType::mongodb, u"mongodb", u"camelCase", u"MONGODB_URI", u"mongodb://localhost:27017/myapp_db", false},
};

constexpr DatabaseTraits h2 = {DatabaseType::h2, u"h2", u"snake_case"};
} // namespace

bool BackendTraits::reserves(const QString& name) const
{
    return reservedWords.split(u' ').contains(name) ||
           (framework == BackendFramework::java && javaKeywords().contains(name));
}

const BackendTraits& traitsOf(BackendFramework framework)
{
    return *std::ranges::find(backends, framework, &BackendTraits::framework);
}

const BackendTraits& backendOf(const CodeGenerationRequest& request)
{
    const bool usesGradle = request.backendFramework == BackendFramework::java && !request.useMaven();
    return usesGradle ? javaWithGradle : traitsOf(request.backendFramework);
}

const DatabaseTraits& databaseOf(const CodeGenerationRequest& request)
{
    const bool usesH2 = request.backendFramework == BackendFramework::java && request.databaseType == DatabaseType::h2;
    return usesH2 ? h2 : traitsOf(request.databaseType);
}

const DatabaseTraits& traitsOf(DatabaseType type)
{
    return *std::ranges::find(databases, type == DatabaseType::h2 ? DatabaseType::sqlite : type, &DatabaseTraits::type);
}

std::span<const DatabaseTraits> databaseTraits()
{
    return databases;
}
