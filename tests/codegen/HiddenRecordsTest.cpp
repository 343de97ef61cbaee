/*
 * Checks what users are told when a new design drops, renames or retypes something that the app
 * already stores. HiddenRecords compares the entities of a design with the earlier and hidden ones
 * in its request; the tests change one of these at a time and check the resulting notice. The
 * first test reuses `request` and `design` throughout, so its steps depend on the changes made
 * above them and can't be reordered freely.
 */
#include "codegen/design/HiddenRecords.h"

#include "codegen/design/entities/EarlierModel.h"
#include "ModelSummary.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

TEST(HiddenRecordsTest, ReportsDataHiddenBySchemaChanges)
{
    const auto outline = [](const QString& lines) {
        return EntityDefinition::parseFromText(u"DATA MODELS:\n"_s + lines);
    };
    CodeGenerationRequest request{.appType = AppType::backendOnly};
    // Compared with the design below, `year` and PlotHolder disappear, while `seenAt` gives way to
    // a field of another type.
    request.earlierEntities = outline(
        u"- Film: title (text), year (int), rating (text), length (int), seenAt (date), film (text)\n- PlotHolder: name (text)"_s);
    // Hidden before this request. Fee returns in the new design and is therefore no longer hidden,
    // whereas Loan still is.
    request.hiddenEntities = outline(u"- Loan: day (date)\n- Fee: amount (int)"_s);
    ProjectDesign design{.request = request};
    design.entities = outline(
        u"- Film: title (text), rating (text), length (int), seenAtNew (text), seenAt (date), film (text)\n- Fee: amount (int)"_s);
    // The indexes follow the outline above: 0 is `title`, 4 is the old `seenAt` and 5 is `film`.
    // Inserting a field there shifts them.
    design.entities[0].fields[0].label = u"original title"_s;
    design.entities[0].fields[4].label = u"Seen at (old)"_s;
    // The entity and its field share both name and label, so the notice should mention `film
    // (movie)` only once.
    design.entities[0].label = design.entities[0].fields[5].label = u"movie"_s;
    EXPECT_EQ(summary(HiddenRecords::of(design)),
              u"Film/Films: year number; PlotHolder/PlotHolders: name string; Loan/Loans: day date"_s);
    // Loan is missing here although its records are hidden: it was already gone before, and the
    // notice is about what this request changed.
    EXPECT_EQ(
        HiddenRecords::notice(design),
        u"No longer shown: Plot holders and Year of Films. Their records are still stored. To get them back, "
        u"ask for them by name. The earlier values of fields with a new type are now in fields of their own: Seen at "
        u"(old) of Films. The API still uses the old names: film (movie), title (original title), and seenAt (Seen at "
        u"(old)). That way, devices and programs keep working."_s);
    EXPECT_TRUE(HiddenRecords::restartNotice(design).endsWith(u"you'll be using the old version."_s));

    // Names in the API depend on the framework: with Python, `seenAt` is reported as `seen_at`.
    request.backendFramework = BackendFramework::python;
    EXPECT_TRUE(HiddenRecords::notice({.request = request, .entities = design.entities})
                    .contains(u"seen_at (Seen at (old))"_s));

    request.appType = AppType::fullStack;
    EXPECT_TRUE(HiddenRecords::restartNotice({.request = request, .entities = design.entities})
                    .endsWith(u"restart it now. Until you do, the website won't save new fields."_s));
    request.appType = AppType::backendOnly;

    design.entities = request.earlierEntities;
    // The user entity for logins isn't in the earlier model, yet it mustn't count as a change the
    // user asked for.
    design.entities << EntityDefinition::authUser();
    EXPECT_EQ(HiddenRecords::notice(design), u"Your last request didn't change anything that the app stores."_s);
    EXPECT_EQ(HiddenRecords::restartNotice(design), u"If you changed a setting in the job, restart the backend."_s);
    // With changed settings, saying that nothing changed would be misleading, so there is no
    // notice.
    request.changesSettings = true;
    EXPECT_EQ(HiddenRecords::notice({.request = request, .entities = design.entities}), QString());
    request.changesSettings = false;
    request.unfinishedFiles = {u"/app/README.md"_s};
    EXPECT_FALSE(HiddenRecords::notice({.request = request, .entities = design.entities}).contains(u"didn't change"_s))
        << "the last request was interrupted after it changed the data model";

    request.appType = AppType::mobileApp;
    // Only LoansScreen has a title, which the notice prefers. OldFilmsScreen is described by its
    // name, split into words.
    request.earlierScreens = {
        {.name = u"HomeScreen"_s}, {.name = u"OldFilmsScreen"_s}, {.name = u"LoansScreen"_s, .title = u"Lent"_s}};
    ProjectDesign app{.request = request, .entities = request.earlierEntities};
    app.screens = {request.earlierScreens.first()};
    EXPECT_EQ(HiddenRecords::notice(app), u"Removed screens: old films screen and Lent."_s);

    request.appType = AppType::webApp;
    EXPECT_TRUE(
        HiddenRecords::notice({.request = {.appType = AppType::webApp, .earlierEntities = request.earlierEntities},
                               .entities = request.earlierEntities})
            .contains(u"You can't change how the pages look by asking."_s));
    // The request still holds the earlier mobile screens and the design has none. For a web app,
    // that must not be reported as removed screens.
    EXPECT_FALSE(HiddenRecords::notice({.request = request, .entities = app.entities}).contains(u"screens"_s))
        << "the app still exists";
    request.appType = AppType::script;
    EXPECT_EQ(HiddenRecords::notice({.request = request}), QString());

    // Without earlier entities there is nothing to compare with, so a first generation gets no
    // notice.
    const ProjectDesign first{.request = {.appType = AppType::backendOnly}, .entities = design.entities};
    EXPECT_EQ(HiddenRecords::notice(first), QString());
}

TEST(HiddenRecordsTest, NamesFieldsThatCannotBecomeRequired)
{
    const auto films = [](bool isYearRequired) {
        return QList<EntityDefinition>{
            {u"Film"_s, u"Films"_s, {{.name = u"title"_s}, {.name = u"year"_s, .isRequired = isYearRequired}}}};
    };
    ProjectDesign design{.request = {.appType = AppType::fullStack, .earlierEntities = films(false)}};
    design.proposedEntities = films(true);
    // Existing records may lack a year, so the merged model keeps the field optional although the
    // proposal requires it. The notice finds such fields by comparing `proposedEntities` with
    // `entities`; without the proposal, the user's wish would be lost silently.
    design.entities = EarlierModel::withOptionalAdditions(design.request.earlierEntities, design.proposedEntities);
    EXPECT_EQ(
        HiddenRecords::notice(design),
        u"Your last request didn't change anything that the app stores. These fields are still optional, because older "
        u"records may not have a value: Year of Films."_s);
}
