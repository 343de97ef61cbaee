#include "generators/backend/Backends.h"

#include "base/EnumTable.h"
#include "generators/backend/go/GoTraits.h"
#include "generators/backend/java/JavaTraits.h"
#include "generators/backend/node/NodeJSTraits.h"
#include "generators/backend/python/PythonTraits.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {
constexpr DatabaseTraits databases[] = {
    {DatabaseType::sqlite, u"sqlite", u"snake_case"},
    {DatabaseType::mysql, u"mysql", u"snake_case", u"DATABASE_URL",
     u"mysql://%1_user:mint_velvet42@localhost:3306/%1_db"},
    {DatabaseType::postgres, u"postgres", u"snake_case", u"DATABASE_URL",
     u"postgresql://%1_user:mint_velvet42@localhost:5432/%1_db"},
    {DatabaseType::mongodb, u"mongodb", u"camelCase", u"MONGODB_URI", u"mongodb://localhost:27017/%1_db", false},
};

constexpr DatabaseTraits h2 = {DatabaseType::h2, u"h2", u"snake_case"};
} // namespace

const BackendTraits& traitsOf(BackendFramework framework)
{
    constexpr auto backends = enumTable<BackendFramework, const BackendTraits*>({
        {BackendFramework::go, &goTraits},
        {BackendFramework::java, &javaWithMaven},
        {BackendFramework::nodeJS, &nodeJSTraits},
        {BackendFramework::python, &pythonTraits},
    });
    return *backends[int(framework)];
}

const BackendTraits& backendOf(const CodeGenerationRequest& request)
{
    const bool usesGradle = request.backendFramework == BackendFramework::java && !request.useMaven();
    return usesGradle ? javaWithGradle : traitsOf(request.backendFramework);
}

QString prerequisitesOf(const CodeGenerationRequest& request)
{
    QString prerequisites = backendOf(request).prerequisites.toString();
    if (const auto& imported = request.springInitializerConfig)
        prerequisites.replace(u"Java 17"_s, u"Java "_s + imported->javaVersion);
    if (request.backendFramework == BackendFramework::go && databaseOf(request).type == DatabaseType::sqlite)
        prerequisites += u", gcc or another C compiler"_s;
    return prerequisites;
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
