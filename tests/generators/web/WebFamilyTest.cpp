/*
 * Checks what web projects contain for React, Vue, Svelte, Angular and plain HTML, without running
 * any build tools. Typically a test builds a WebProject from a framework's family and a request,
 * often with entities parsed from a short text, and looks for telling fragments in the file list,
 * the template output or the prompt guidance. Labels, reply checks and error parsing are tested
 * directly on strings. Where a lambda rebuilds the project, it reads the request by reference, so
 * changes to the request take effect on the next call.
 */
#include "../backend/BackendJob.h"
#include "generators/web/WebEntityValues.h"
#include "generators/web/WebFamilies.h"
#include "generators/web/WebProject.h"
#include "generators/web/WebValidation.h"

#include <gmock/gmock.h>

using namespace Qt::StringLiterals;
using enum WebFramework;
using testing::AllOf;
using testing::EndsWith;
using testing::HasSubstr;
using testing::Not;

namespace {
// Takes the sample request with its two entities, Author and Book, and leaves webFramework in it
// as it is: the family passed to the project decides the framework.
WebProject bookshelf(WebFramework framework, bool hasDashboard = true, bool hasEntities = true)
{
    CodeGenerationRequest request = BackendJob(u"web-app-react"_s).request;
    request.includeDashboard = hasDashboard;
    if (!hasEntities)
        request.approvedEntities = {};
    return {webFamily(framework), {request}};
}
} // namespace

TEST(WebFamilyTest, PlansFilesForDashboardAndEntities)
{
    // Where there are entities, the total is a fixed number of files plus a number for each of the
    // two entities. For Svelte with entities but no dashboard, that's 20 + 2 * 13 = 46.
    const struct
    {
        WebFramework framework;
        bool hasDashboard, hasEntities;
        qsizetype files;
    } cases[] = {
        {vue, false, false, 31},           {vue, true, true, 35 + 2 * 9},       {svelte, false, false, 19},
        {svelte, true, false, 20},         {svelte, false, true, 20 + 2 * 13}, // its start page leads to the first list
        {angular, true, true, 23 + 2 * 5}, {angular, false, false, 22 + 2},    // its start page is the 404 page
        {plainHTML, false, false, 19},     {plainHTML, true, true, 20 + 2 * 4},
    };
    for (const auto& [framework, hasDashboard, hasEntities, files] : cases)
        EXPECT_EQ(bookshelf(framework, hasDashboard, hasEntities).buildFileListWithAuth().size(), files);
}

TEST(WebFamilyTest, AddsFrameworkRulesToFileGuidance)
{
    const std::tuple<WebFramework, const char*, const char*> cases[] = {
        {vue, "src/api/client.ts", "- Default to '/api' if not set"},
        {vue, "src/composables/useBook.ts", "- useCreateBook(): Mutation to create new book"},
        {vue, "src/components/ui/BaseModal.vue", "- Teleport to body\n- Animate with Transition\n- Sizes"},
        {vue, "src/components/layout/PageLayout.vue", "wrapper component using Vue 3"},
        {vue, "src/components/BookForm.vue", "- author: select input (required)"},
        {vue, "src/views/BookDetailView.vue", "Use useBook(id) composable"},
        {vue, "src/router/index.ts", "- Book: list, detail, form views"},
        {svelte, "src/lib/stores/bookStore.ts", "- createBooksQuery(): Query to fetch all books"},
        {svelte, "src/lib/components/BookTable.svelte", "- Accept data as prop"},
        {svelte, "src/routes/+page.svelte", "Generate a Dashboard page for SvelteKit."},
        {svelte, "src/routes/book/+page.svelte", "Generate a list page for Book"},
        {svelte, "src/routes/book/[id]/edit/+page.svelte", "Generate an edit form page for Book"},
        {angular, "src/app/core/services/book.service.ts", "ENDPOINT: /api/book\nINTERFACE: IBook"},
        {angular, "src/app/features/book/book-form.component.ts", "- author: select (required)"},
        {angular, "src/app/App.component.ts", "Generate the main AppComponent"},
        {angular, "src/app/app.routes.ts", "- Book: list, detail, form components"},
        {plainHTML, "css/print.css", "Do NOT duplicate Tailwind"},
        {plainHTML, "js/pages/dashboard.js", "- Author\n- Book\n\nFEATURES:"},
        {plainHTML, "js/pages/bookForm.mjs", "- author: select (required)"},
        {plainHTML, "js/auth/authApi.js", "POST /auth/login"},
        {plainHTML, "js/App.js", "- /book/:id/edit : Edit Book"},
        {svelte, "src/+layout.ts", "Generate the root layout"},
    };
    for (const auto& [framework, path, words] : cases) {
        const WebProject project = bookshelf(framework);
        // The framework's rules must come last, after whatever is specific to the file.
        EXPECT_THAT(project.getFileGuidance({QString::fromUtf8(path)}).toStdString(),
                    AllOf(HasSubstr(words), EndsWith("\n\n" + project.getFrameworkGuidance().toStdString())));
    }
    EXPECT_THAT(bookshelf(vue).getFileGuidance({u"src/App.vue"_s}).toStdString(), HasSubstr("Use VueTemplates."));
    EXPECT_THAT(bookshelf(svelte).getFileListPrompt().toStdString(), HasSubstr("ENTITIES: Author, Book"));
}

TEST(WebFamilyTest, FormatsYearsAndAmounts)
{
    CodeGenerationRequest request;
    // All three fields are numbers, so only their names can tell them apart. A year must not go
    // through toLocaleString, which would show 2024 as 2,024 in English; the two amounts use it
    // with different options.
    request.approvedEntities = EntityDefinition::parseFromText(
        u"DATA MODELS:\n- Film: releaseYear (number), amountPaid (number), amountKg (number)"_s);
    for (const auto& [framework, path, shown] :
         {std::tuple{react, u"src/components/FilmTable.tsx"_s, "{String(item.releaseYear ?? '-')}"},
          std::tuple{react, u"src/components/FilmTable.tsx"_s, "{item.amountPaid?.toLocaleString(undefined, { min"},
          std::tuple{react, u"src/components/FilmTable.tsx"_s, "{item.amountKg?.toLocaleString(undefined, { use"},
          std::tuple{angular, u"src/app/features/film/film-list.component.ts"_s, "{{ item['releaseYear'] }}"},
          std::tuple{plainHTML, u"js/pages/filmList.js"_s, "label: 'Release year', format: formatValue"}}) {
        const WebProject project(webFamily(framework), {request});
        EXPECT_THAT(project.getStaticFileContent({path}).value().toStdString(), HasSubstr(shown));
    }
}

TEST(WebFamilyTest, SupportsNonASCIIURLs)
{
    CodeGenerationRequest request;
    // In lower case the name is öl, and ö is C3 B6 in UTF-8. The Vue route is expected to have
    // these bytes percent-encoded, while the Angular route keeps the letter.
    request.approvedEntities = EntityDefinition::parseFromText(u"DATA MODELS:\n- Öl: name (text)"_s);
    for (const auto& [framework, path, address] : {std::tuple{vue, u"src/router/index.ts"_s, "path: '/%C3%B6l/:id'"},
                                                   std::tuple{angular, u"src/app/app.routes.ts"_s, "path: 'öl/:id'"}}) {
        const WebProject project(webFamily(framework), {request});
        EXPECT_THAT(project.getStaticFileContent({path}).value().toStdString(), HasSubstr(address));
    }
}

TEST(WebFamilyTest, TurnsNamesIntoReadableLabels)
{
    // Words are split at capitals and underscores, and before a final on or by, as in borrowedon.
    // The end of photo must not be split off that way. Runs of capitals such as URL stay, and co2
    // remains one word although 100 stands alone in pricePer100Grams.
    for (const auto& [name, label] : {std::pair{u"borrowedOn"_s, u"Borrowed on"_s},
                                      {u"borrowed_on"_s, u"Borrowed on"_s},
                                      {u"borrowedon"_s, u"Borrowed on"_s},
                                      {u"paidby"_s, u"Paid by"_s},
                                      {u"ISBN"_s, u"ISBN"_s},
                                      {u"coverURL"_s, u"Cover URL"_s},
                                      {u"pricePer100Grams"_s, u"Price per 100 grams"_s},
                                      {u"co2Emissions"_s, u"Co2 emissions"_s},
                                      {u"İsim"_s, u"İsim"_s},
                                      {u"photo"_s, u"Photo"_s}})
        EXPECT_EQ(DisplayName(name, {}).label, label);
    // An explicit label replaces the one derived from the name. Characters that could end a
    // string, open a tag or start an expression in the generated code are swapped for lookalikes:
    // { becomes (, for instance, so that ${ can't occur. The words differ from the label only in
    // their first letter.
    const DisplayName own(FieldDefinition{.name = u"serialNumber"_s, .label = u"Meter's \"no.\" <{$`\\ @home"_s});
    EXPECT_EQ(own.label, u"Meter’s ”no.” ‹($’/ ＠home"_s);
    EXPECT_EQ(own.words, u"meter’s ”no.” ‹($’/ ＠home"_s);
    // Men's Shoes keeps its second capital and its straight apostrophe, unlike the label above.
    for (const auto& [plural, label] : {std::pair{u"CleaningDuties"_s, u"Cleaning duties"_s},
                                        {u"team_members"_s, u"Team members"_s},
                                        {u"Men's Shoes"_s, u"Men's Shoes"_s},
                                        {u"DVDs"_s, u"DVDs"_s}})
        EXPECT_EQ(EntityDefinition{.pluralName = plural}.pluralLabel(), label);
}

TEST(WebFamilyTest, NamesRecordsByDistinctiveFields)
{
    // Each inner list is a group of fields used together. A field called name comes first even if
    // it's optional; first and last name, or make and model, share a group. Notes and passwort are
    // left out, and a price comes last or, on its own, yields no group, while an optional remark
    // still serves if there is nothing else.
    for (const auto& [fields, names] :
         {std::pair{u"firstName (text), lastName (text), email (text)"_s, "[['firstName', 'lastName'], ['email']]"},
          {u"notes (text), make (text), year (number), model (text)"_s, "[['make', 'model'], ['year']]"},
          {u"street (text), title (text), name (text, optional)"_s, "[['name'], ['street', 'title']]"},
          // After "split the name into first and last name"
          {u"firstName (text, optional), lastName (text, optional), phone (text, optional)"_s,
           "[['firstName', 'lastName'], ['phone']]"},
          {u"name (text, optional), phone (text), firstName (text, optional), lastName (text, optional)"_s,
           "[['name'], ['firstName', 'lastName'], ['phone']]"},
          {u"name (text), passwort (text), phone (text)"_s, "[['name'], ['phone']]"},
          {u"title (text, optional), surname (text)"_s, "[['surname'], ['title']]"},
          {u"remark (text, optional)"_s, "[['remark']]"},
          {u"notes (text, optional), day (date)"_s, "[['day']]"},
          {u"price (number), tableNo (number), color (text, optional)"_s, "[['tableNo'], ['color'], ['price']]"},
          {u"price (number)"_s, "[]"}}) {
        CodeGenerationRequest request;
        request.approvedEntities = EntityDefinition::parseFromText(u"DATA MODELS:\n- Thing: "_s + fields);
        EXPECT_THAT(WebProject(webFamily(vue), {request}).getStaticFileContent({u"src/api/names.ts"_s})->toStdString(),
                    HasSubstr("'/thing', " + std::string(names) + ", '']"));
    }
}

TEST(WebFamilyTest, IncludesQuantitiesInItemNames)
{
    const QString dish = u"\n- Dish: name (text)"_s;
    // An item of an order is named by what it is and how much of it, so dish and count share a
    // group; prices, notes and the order itself are left out. A reference to a dish leads even if
    // it's declared last, as in the second row, while the third row keeps its declared order.
    for (const auto& [model, names] :
         {std::pair{u"order (Order), dish (Dish), count (number)"_s + dish, "[['dish', 'count'], []], 'Dish'"},
          {u"order (Order), count (number), unit (text), dish (Dish)"_s + dish,
           "[['dish', 'count', 'unit'], []], 'Dish'"},
          {u"menge (number), einheit (text), zutat (text), order (Order)"_s, "[['menge', 'einheit', 'zutat'], []], ''"},
          {u"part (text), unitPrice (number), count (number), order (Order)"_s, "[['part', 'count'], []], ''"},
          {u"name (text), notes (text), until (date), price (number), order (Order)"_s, "[['name', 'until'], []], ''"},
          // Other entities refer to it, and have to distinguish its records
          {u"name (text), count (number), order (Order)\n- Complaint: orderItem (OrderItem)"_s,
           "[['name'], ['count']], ''"}}) {
        CodeGenerationRequest request;
        request.approvedEntities = EntityDefinition::parseFromText(
            u"DATA MODELS:\n- Order: code (text), items ([OrderItem])\n- OrderItem: "_s + model);
        EXPECT_THAT(WebProject(webFamily(vue), {request}).getStaticFileContent({u"src/api/names.ts"_s})->toStdString(),
                    HasSubstr("'/orderitem', " + std::string(names) + "]"));
    }
}

TEST(WebFamilyTest, NamesCardsAfterTheirTitle)
{
    CodeGenerationRequest request = BackendJob(u"task-board-html"_s).request;
    // Status, priority and the project stay out of a card's name. When Project lists its tasks,
    // Task counts as an item and gets a second, empty group. In the last two rows there's no such
    // list, and a text such as client becomes a group of its own.
    for (const auto& [model, names] :
         {std::pair{u"tasks ([Task])\n- Task: summary (text), status (text), project (Project)"_s, "[['summary'], []]"},
          {u"tasks ([Task])\n- Task: title (text), status (text), priority (text), project (Project)"_s,
           "[['title'], []]"},
          {u"place (text)\n- Task: status (text), project (Project), title (text, optional)"_s, "[['title']]"},
          {u"place (text)\n- Task: status (text), client (text), title (text, optional)"_s,
           "[['title'], ['client']]"}}) {
        request.approvedEntities = EntityDefinition::parseFromText(u"DATA MODELS:\n- Project: name (text), "_s + model);
        EXPECT_THAT(
            WebProject(webFamily(plainHTML), {request}).getStaticFileContent({u"js/api/names.js"_s})->toStdString(),
            HasSubstr("'/task', groups: " + std::string(names) + ", namesake: ''"));
    }
}

TEST(WebFamilyTest, BoardsNeedAStatus)
{
    CodeGenerationRequest request = BackendJob(u"task-board-html"_s).request;
    const auto hasBoard = [&] {
        return WebProject(webFamily(plainHTML), {request})
            .getStaticFileContent({u"js/app.js"_s})
            ->contains(u"/board"_s);
    };
    EXPECT_TRUE(hasBoard());
    // A board needs a field called status that's still in use: a different name, a label marked as
    // old and a boolean type each rule it out.
    for (const FieldDefinition& field : {FieldDefinition{u"state"_s},
                                         {.name = u"status"_s, .label = u"Status (old)"_s},
                                         {u"status"_s, {FieldType::Kind::boolean}}}) {
        request.approvedEntities = {{u"Task"_s, u"Tasks"_s, {field}}};
        EXPECT_FALSE(hasBoard()) << field.name.toStdString();
    }
}

TEST(WebFamilyTest, ChartsOmitReplacedFields)
{
    CodeGenerationRequest request;
    request.approvedEntities = EntityDefinition::parseFromText(u"DATA MODELS:\n- Repair: status (text)"_s);
    const auto dashboard = [&] {
        const WebProject project(webFamily(vue), {request});
        return project.getStaticFileContent({u"src/views/DashboardView.vue"_s}).value().toStdString();
    };
    EXPECT_THAT(dashboard(), HasSubstr("Status Distribution"));
    // Appending (old) to the label marks a field as replaced. Status becomes Status (old), and its
    // chart must vanish although the field remains.
    for (FieldDefinition& field : request.approvedEntities.first().fields)
        field.label = field.shownLabel() + u" (old)"_s;
    EXPECT_THAT(dashboard(), Not(HasSubstr("Distribution")));
}

TEST(WebFamilyTest, ShowsOnlyColumnsThatFit)
{
    CodeGenerationRequest request;
    const auto columns = [&](const QString& fields) {
        request.approvedEntities = EntityDefinition::parseFromText(u"DATA MODELS:\n- Visit: "_s + fields);
        const QString table =
            WebProject(webFamily(vue), {request}).getStaticFileContent({u"src/components/VisitTable.vue"_s}).value();
        QStringList found;
        // The pattern finds only labels of a single word, so the field names used below must stay
        // single words.
        for (const auto& cell : QRegularExpression(u"<td data-label=\"(\\w+)\""_s).globalMatch(table))
            found << cell.captured(1);
        return found.join(u' ');
    };
    // The password gets no column and doesn't count. The other fields fill eight columns, from a
    // to g plus visit, so h no longer fits.
    EXPECT_EQ(columns(u"a (text), password (text), b (long text), c (int), d (int), e (int), f (int), g (int), "
                      "visit (Visit), h (int)"_s),
              u"A B C D E F G Visit"_s);
}

TEST(WebFamilyTest, ValidatesRepliesByFileType)
{
    // The rejected replies are chat, chat in front of a code block, or code of the wrong kind. For
    // instance, an Angular service without a decorator is refused though it's valid TypeScript,
    // and a colon alone doesn't make a reply CSS.
    const std::tuple<WebFramework, const char*, const char*, bool> cases[] = {
        {vue, "A.vue", "<template><p /></template>", true},
        {vue, "A.vue", "<p>Here you are</p>", false},
        {vue, "A.vue", "Here:\n```vue\n<template />", false},
        {svelte, "A.svelte", "{#each items as item}{/each}", true},
        {svelte, "A.svelte", "<p>Here you are</p>", false},
        {angular, "a.component.ts", "@Component({}) class A {}", true},
        {angular, "a.service.ts", "export class A {}", false},
        {plainHTML, "a.js", "Sorry.", false},
        {plainHTML, "a.html", "<section>Hello</section>", false},
        {plainHTML, "a.html", "<p>\n<div>Hello</div>", true},
        {plainHTML, "a.css", "p {\n color: red }", true},
        {plainHTML, "a.css", "Here: it is", false},
        {svelte, "a.ts", "Sorry.", false},
    };
    for (const auto& [framework, path, reply, isValid] : cases) {
        // The reply goes before the path here, the other way round than in the table. Both are
        // strings, so the compiler wouldn't notice a swap.
        EXPECT_EQ(
            WebValidation::isValidCodeResponse(webFamily(framework), QString::fromUtf8(reply), QString::fromUtf8(path)),
            isValid)
            << reply;
    }
}

TEST(WebFamilyTest, FindsErrorsInToolOutput)
{
    // The number selects one of the framework's check steps, which have their own error patterns.
    // Some errors span several lines: Svelte puts the location before the message, Angular adds
    // indented lines after it, and either must come back as one entry.
    const std::tuple<WebFramework, int, QString, QString> cases[] = {
        {vue, 0, u"src/App.vue(12,5): error TS2322: Type"_s, u"Found 2 errors."_s},
        {vue, 1, u"[@vue/compiler-sfc] Unexpected token"_s, u"✓ 12 modules transformed."_s},
        {svelte, 1, u"/app/src/routes/+page.svelte:12:3\nError: Cannot find name 'x'. (ts)"_s,
         u"Warning: vite.config.ts"_s},
        {angular, 0, u"Error occurs in the template of component A.\n  src/a.ts:3\n  b\n  c"_s, u"Building..."_s},
        {angular, 0, u"✘ [ERROR] TS2304: Cannot find name 'x'."_s, u"Application bundle generation failed."_s},
        {svelte, 2, u"Error in src/routes/+layout.svelte"_s, u"src/routes/+page.svelte 1.2 kB"_s},
    };
    for (const auto& [framework, step, error, harmless] : cases) {
        // The harmless line comes first in the output, so it must neither be reported nor be
        // joined to the error that follows.
        EXPECT_EQ(WebValidation::parseErrors(webFamily(framework).checkSteps[step].errors, harmless + u'\n' + error),
                  QStringList{error});
    }
}

TEST(WebFamilyTest, AngularFormsOmitAutomaticFields)
{
    CodeGenerationRequest request = BackendJob(u"full-stack-angular"_s).request;
    request.approvedEntities =
        EntityDefinition::parseFromText(u"DATA MODELS:\n- BlogPost: authorId (number), deletedAt (date)"_s);
    // If the date were required, the form would have to show it, as the last check of this test
    // demands.
    request.approvedEntities.first().fields.last().isRequired = false;
    const auto form = [&] {
        const WebProject project(webFamily(angular), {request});
        // The file name alone is enough to find the template; it's BlogPost in kebab case.
        return project.getStaticFileContent({u"blog-post-form.component.ts"_s}).value().toStdString();
    };
    // With logins, authorId is taken from the current user. As deletedAt is hidden too, no input
    // is left at all.
    EXPECT_THAT(form(), AllOf(HasSubstr("authorId: this.authService.user?.id"), Not(HasSubstr("formControlName"))));
    request.includeAuth = false;
    EXPECT_THAT(form(), AllOf(HasSubstr(R"(formControlName="authorId")"), Not(HasSubstr("AuthService")),
                              Not(HasSubstr("deletedAt"))));
    request.approvedEntities.first().fields.last().isRequired = true;
    EXPECT_THAT(form(), HasSubstr(R"(formControlName="deletedAt")")) << "the backend would reject every record";
}

TEST(WebFamilyTest, AngularOutputStaysInsideTheDistFolder)
{
    CodeGenerationRequest request = BackendJob(u"full-stack-angular"_s).request;
    // Slashes, colons and spaces become hyphens and letters lower case, so ../A: b turns into
    // ..-a--b, a plain folder name. A bare .. contains none of these, yet would make the project
    // folder itself the output folder, so it becomes a hyphen.
    for (const auto& [name, folder] : {std::pair{u"../A: b"_s, R"("dist/..-a--b")"}, {u".."_s, R"("dist/-")"}}) {
        request.appName = name;
        const WebProject project(webFamily(angular), {request});
        EXPECT_THAT(project.getStaticFileContent({u"angular.json"_s}).value().toStdString(), HasSubstr(folder));
    }
}

TEST(WebFamilyTest, PlainFormsLimitTextLength)
{
    CodeGenerationRequest request = BackendJob(u"task-board-html"_s).request;
    // The field name email adds the email check to the length limit. The list of boards is
    // expected at /board-records, as /board is the address of the task board.
    request.approvedEntities = {
        {u"Board"_s, u"Boards"_s, {{.name = u"email"_s, .maxLength = 200}, {.name = u"notes"_s, .isLongText = true}}}};
    const WebProject project(webFamily(plainHTML), {request});
    EXPECT_THAT(project.getStaticFileContent({u"js/pages/boardForm.js"_s}).value().toStdString(),
                AllOf(HasSubstr("email: [required, email, maxLength(200)]"), HasSubstr("'Notes', type: 'textarea'"),
                      HasSubstr("pathToList('/board-records')")));
}

TEST(WebFamilyTest, ReactSchemasLimitTextLength)
{
    CodeGenerationRequest request;
    // Fields are required by default, so title gets min(1) as well as its maximum, while body gets
    // only a maximum and optional().
    request.approvedEntities = {
        {u"Note"_s,
         u"Notes"_s,
         {{.name = u"title"_s, .maxLength = 80}, {.name = u"body"_s, .isRequired = false, .maxLength = 500}}}};
    const WebProject project(webFamily(react), {request});
    const PlannedFile schema{u"src/schemas/noteSchema.ts"_s};
    EXPECT_THAT(project.getStaticFileContent(schema).value().toStdString(),
                HasSubstr("  title: z.string().min(1, 'Title is required').max(80, 'Title is too long'),\n"
                          "  body: z.string().max(500, 'Body is too long').optional(),\n"));
    // The same limits have to appear in the guidance, so that a schema written by the model agrees
    // with the template's.
    EXPECT_THAT(project.getFileGuidance(schema).toStdString(),
                HasSubstr("z.string() (required, max 80 chars)\n- body: z.string() (max 500 chars)"));
}
