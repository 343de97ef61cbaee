/*
 * Describes a single-page project as data: which files to plan, and which template or resource
 * each path comes from. The strings in the struct fill in what differs between frameworks, such as
 * folder names and suffixes. Planned paths and route patterns are written separately but have to
 * agree, so whoever renames a file in `dataFiles` or `authFiles` must change its route as well.
 */
#include "generators/web/SinglePageApp.h"

#include "generators/web/SharedTables.h"

using namespace Qt::StringLiterals;
using enum WebCondition;

WebPlanGroup SinglePageApp::projectFiles()
{
    return {{u"index.html"_s, u"package.json"_s, u"vite.config.ts"_s, u"tsconfig.json"_s, u"tsconfig.node.json"_s,
             u"tailwind.config.js"_s, u"postcss.config.js"_s, u".env"_s, u".gitignore"_s}};
}

QList<WebPlanGroup> SinglePageApp::dataFiles() const
{
    // Only %1 is filled here. {Name} and {lower} stay in the paths as placeholders for each
    // entity.
    return {
        {{u"src/types/{Name}.ts"_s}},
        {{u"src/api/client.ts"_s, u"src/api/names.ts"_s, u"src/api/pages.ts"_s}},
        {{u"src/api/{lower}Api.ts"_s}},
        {{u"src/schemas/{lower}Schema.ts"_s}},
        {{u"src/%1/use{Name}.ts"_s.arg(hooks)}},
    };
}

QStringList SinglePageApp::authFiles() const
{
    // With "tsx", "pages", and "Page", this gives src/components/auth/LoginForm.tsx and
    // src/pages/LoginPage.tsx, among others.
    return QStringList{u"src/api/authApi.ts"_s, u"src/types/auth.ts"_s, u"src/stores/authStore.ts"_s,
                       u"src/%1/useAuth.ts"_s.arg(hooks)} +
           SharedTables::authComponents(u"src/components/auth/%1."_s + ending) +
           SharedTables::paths(u"src/"_s + pages + u"/%1"_s + page + u'.' + ending,
                               u"Login ForgotPassword ResetPassword Settings"_s);
}

QList<WebRoute> SinglePageApp::generalRoutes()
{
    // The group `file` supplies the %1 of the source: /api/names.ts leads to shared/api/names.ts.
    return {
        {R"(/(?<file>tsconfig\.node\.json|(tailwind|postcss)\.config\.js|index\.html)$)", "shared/%1"},
        {R"(/\.(?<file>env|gitignore)$)", "shared/dot-%1"},
        {R"(/(?<file>config/api|api/(names|pages))\.ts$)", "shared/%1.ts"},
        {R"(/components/lists\.ts$)", "shared/lists.ts"},
        {R"(/components/unsavedForm\.ts$)", "shared/unsavedForm.ts"},
        {R"(/types/(?<entity>[^/]+)\.ts$)", "shared/types/Entity.ts"},
        {R"(/api/(?<entity>[^/]+)Api\.ts$)", "shared/api/entityApi.ts"},
        {R"(/(?<file>types/auth|api/authApi)\.ts$)", "shared/%1.ts", withAuth},
    };
}

QList<WebRoute> SinglePageApp::entityAndAuthRoutes() const
{
    // Named placeholders are used instead of `arg`, because a %1 in the text has to survive for
    // the group `file`. {pages} and {Page} are different placeholders, as `replace` is
    // case-sensitive.
    const auto worded = [this](QString text) {
        return text.replace(u"{ending}"_s, ending)
            .replace(u"{hooks}"_s, hooks)
            .replace(u"{pages}"_s, pages)
            .replace(u"{Page}"_s, page);
    };
    // Both arguments are passed in one call to `arg`, which doesn't search inserted text again. So
    // the %1 within `source` is kept: react/src/components/Entity%1.tsx. Two chained calls could
    // fill it by mistake.
    const auto row = [&](const QString& pattern, const QString& source, WebCondition when = always) {
        return WebRoute(worded(pattern), u"%1/src/%2"_s.arg(folder, worded(source)), when);
    };
    // The pattern for entity hooks matches useAuth.ts too, so the row for useAuth.ts stands before
    // it. `(?!auth/)` keeps components/auth/LoginForm from being taken for the form of an entity
    // "Login".
    return {
        {R"(/schemas/(?<entity>[^/]+)Schema\.ts$)", schemaTemplate},
        row(uR"(/{hooks}/useAuth\.ts$)"_s, u"{hooks}/useAuth.ts"_s),
        row(uR"(/{hooks}/use(?<entity>[^/]+)\.ts$)"_s, u"{hooks}/useEntity.ts"_s),
        row(uR"(/components/(?!auth/)(.*/)?(?<entity>[^/]+)(?<file>Table|Form)\.{ending}$)"_s,
            u"components/Entity%1.{ending}"_s),
        row(uR"(/{pages}/(?<entity>[^/]+)(?<file>List|Detail|Form){Page}\.{ending}$)"_s,
            u"{pages}/Entity%1{Page}.{ending}"_s),
        row(uR"(/stores/authStore\.ts$)"_s, u"stores/authStore.ts"_s, withAuth),
        row(uR"(/(?<file>ProtectedRoute|RoleGuard|LoginForm|LogoutButton|UserManagement)\.{ending}$)"_s,
            u"components/auth/%1.{ending}"_s, withAuth),
        row(uR"(/(?<file>Login|ForgotPassword|ResetPassword|Settings){Page}\.{ending}$)"_s,
            u"{pages}/%1{Page}.{ending}"_s, withAuth),
    };
}
