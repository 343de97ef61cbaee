/*
 * Chooses where the README of a project with a backend comes from. source gathers the values in
 * one JSON object, adds the frontend from getWebConfig and two filled templates, and fills the
 * README's own template with the result. With known entities, that text is the README. Without
 * them, source also fills in a prompt for the model and passes both on.
 */
#include "generators/backend/ReadmeSupport.h"

#include "base/EnumTable.h"
#include "codegen/design/entities/DataModel.h"
#include "codegen/design/HiddenRecords.h"
#include "generators/backend/BackendTemplates.h"
#include "generators/backend/BackendValues.h"

using namespace Qt::StringLiterals;
using BackendTemplates::fill;

namespace {
constexpr struct Frontend
{
    WebFramework framework;
    QStringView name;
    QStringView technology;
    QStringView forms; ///< the files of the website's own forms
    QStringView spare; ///< folders with files that may be unused until the user adds pages
    // Rows may leave out the last three members. The defaults suit the three frontends that run on
    // Vite, whose server listens on port 5173.
    QStringView runCommand = u"npm run dev";
    int port = 5173;
    bool usesNpm = true;
} frontends[] = {
    {WebFramework::angular, u"Angular", u"Angular + TypeScript", u"`src/app/features/*/*-form.component.ts`",
     u"`src/app/core`", u"npm start", 4200},
    {WebFramework::plainHTML, u"HTML/CSS/JavaScript", u"HTML + CSS + JavaScript", u"`js/pages/*Form.js`", u"`js/auth`",
     u"python3 serve.py", 5173, false},
    {WebFramework::react, u"React", u"React + TypeScript + Vite", u"`src/pages/*FormPage.tsx`",
     u"`src/components` or `src/schemas`"},
    {WebFramework::svelte, u"Svelte", u"Svelte + TypeScript + Vite", u"`src/routes/*/RecordForm.svelte`",
     u"`src/lib/components`"},
    {WebFramework::vue, u"Vue.js", u"Vue.js + TypeScript + Vite", u"`src/views/*FormView.vue`",
     u"`src/components` or `src/schemas`"},
};
// getWebConfig finds a row by the number of its enum value, so rows in another order would
// describe the wrong frontend.
static_assert(isInEnumOrder(frontends, &Frontend::framework));
} // namespace

QJsonObject ReadmeSupport::getWebConfig(const CodeGenerationRequest& request)
{
    const auto& frontend = frontends[int(request.webFramework)];
    return {{u"name"_s, frontend.name.toString()},
            {u"displayName"_s, displayName(request.webFramework).toString()},
            {u"technology"_s, frontend.technology.toString()},
            {u"forms"_s, frontend.forms.toString()},
            {u"spare"_s, frontend.spare.toString()},
            {u"runCommand"_s, frontend.runCommand.toString()},
            {u"url"_s, u"http://localhost:%1"_s.arg(frontend.port)},
            {u"usesNpm"_s, frontend.usesNpm},
            {u"hasLogins"_s, request.includeAuth}};
}

FileSource ReadmeSupport::source(const ProjectDesign& design, const ProjectPart& backend)
{
    const CodeGenerationRequest& request = design.request;
    const bool isFullStack = request.appType == AppType::fullStack;
    const QList<PlannedFile> written = backend.writtenFiles();
    QJsonObject values = BackendValues::withFiles(BackendValues::of(design), design, written);
    values[u"frontend"_s] = getWebConfig(request);
    values[u"scope"_s] = HiddenRecords::withNotice(DataModel::scope(design.entities, request), design);
    // Each fill sees only what values holds so far, so configuration and structure have to be set
    // before the README's own template is filled.
    values[u"configuration"_s] = fill(request, u"configuration.md"_s, values);
    values[u"structure"_s] = fill(request, u"structure.txt"_s, values);
    const QString ownText = fill(isFullStack ? u"readme/full-stack.md"_s : u"readme/backend.md"_s, values);
    if (!design.entities.isEmpty())
        return FixedText{ownText};

    values[u"writtenFiles"_s] = BackendValues::pathsOf(written);
    // This comes before the question of Java, so a full-stack project with a Java backend gets the
    // full-stack prompt.
    if (isFullStack)
        return Ladder{{fill(u"prompts/readme-full-stack.txt"_s, values)}, ownText};
    const bool isJava = request.backendFramework == BackendFramework::java;
    return Ladder{{fill(isJava ? u"java/prompts/readme.txt"_s : u"prompts/readme.txt"_s, values)}, ownText};
}
