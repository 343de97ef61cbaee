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
    request.earlierEntities = outline(
        u"- Film: title (text), year (int), rating (text), length (int), seenAt (date), film (text)\n- PlotHolder: name (text)"_s);
    request.hiddenEntities = outline(u"- Loan: day (date)\n- Fee: amount (int)"_s);
    ProjectDesign design{.request = request};
    design.entities = outline(
        u"- Film: title (text), rating (int), length (text), seenAtChoice (text), seenAt (date), film (text)\n- Fee: amount (int)"_s);
    design.entities[0].fields[0].label = u"original title"_s;
    design.entities[0].fields[4].label = u"Seen at (old)"_s;
    design.entities[0].label = design.entities[0].fields[5].label = u"movie"_s;
    EXPECT_EQ(summary(HiddenRecords::of(design)),
              u"Loan/Loans: day date; Film/Films: year number; PlotHolder/PlotHolders: name string"_s);
    EXPECT_EQ(
        HiddenRecords::notice(design),
        u"No longer shown: loans, plot holders, and year of films. Their records are still stored. To get "
        u"them back, ask for them by name. These fields no longer contain text: rating of films. Old values "
        u"that don't fit are still stored but no longer shown. The API still uses the old names: film (movie) and "
        u"title (original title). That way, devices and programs keep working. In the API, fields with a new type "
        u"have a new name: seenAtChoice (formerly seenAt). Devices and programs can still use the old names."_s);
    EXPECT_TRUE(HiddenRecords::restartNotice(design).endsWith(u"you'll be using the old version."_s));

    request.backendFramework = BackendFramework::python;
    EXPECT_TRUE(HiddenRecords::notice({.request = request, .entities = design.entities})
                    .contains(u"seen_at_choice (formerly seen_at)"_s));

    request.appType = AppType::fullStack;
    EXPECT_TRUE(HiddenRecords::restartNotice({.request = request, .entities = design.entities})
                    .endsWith(u"restart it now. Until you do, the website won't save new fields."_s));
    request.appType = AppType::backendOnly;

    design.entities = request.earlierEntities;
    design.entities << EntityDefinition::authUser();
    EXPECT_EQ(HiddenRecords::notice(design),
              u"Your last request didn't change anything that the app stores. No longer shown: loans and fees. "
              u"Their records are still stored. To get them back, ask for them by name."_s);
    EXPECT_EQ(HiddenRecords::restartNotice(design), u"If you changed a setting in the job, restart the backend."_s);
    request.changesOnlySettings = true;
    EXPECT_TRUE(
        HiddenRecords::notice({.request = request, .entities = design.entities}).startsWith(u"No longer shown"_s));
    request.changesOnlySettings = false;
    request.unfinishedFiles = {u"/app/README.md"_s};
    EXPECT_FALSE(HiddenRecords::notice({.request = request, .entities = design.entities}).contains(u"didn't change"_s))
        << "the last request was interrupted after it changed the data model";

    request.appType = AppType::mobileApp;
    request.earlierScreens = {
        {.name = u"HomeScreen"_s}, {.name = u"OldFilmsScreen"_s}, {.name = u"LoansScreen"_s, .title = u"Lent"_s}};
    ProjectDesign app{.request = request, .entities = request.earlierEntities};
    app.entities[0].fields[0].type = {FieldType::Kind::entity, u"PlotHolder"_s};
    app.screens = {request.earlierScreens.first()};
    EXPECT_EQ(HiddenRecords::notice(app),
              u"Removed screens: old films screen and Lent. No longer shown: loans and "
              u"fees. Their records are still stored. To get them back, ask for them by name."_s)
        << "phones show this text as the name of the linked record";

    request.appType = AppType::webApp;
    EXPECT_TRUE(
        HiddenRecords::notice({.request = {.appType = AppType::webApp, .earlierEntities = request.earlierEntities},
                               .entities = request.earlierEntities})
            .contains(u"You can't change how the pages look by asking."_s));
    EXPECT_FALSE(HiddenRecords::notice({.request = request, .entities = app.entities}).contains(u"screens"_s))
        << "the app still exists";
    request.appType = AppType::script;
    EXPECT_EQ(HiddenRecords::notice({.request = request}), QString());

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
    design.entities = EarlierModel::withOptionalAdditions(design.request.earlierEntities, design.proposedEntities);
    EXPECT_EQ(
        HiddenRecords::notice(design),
        u"Your last request didn't change anything that the app stores. These fields are still optional, because older "
        u"records may not have a value: year of films."_s);
}
