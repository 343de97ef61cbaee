#include "codegen/design/CompleteDataModel.h"
#include "codegen/design/entities/EarlierModel.h"
#include "codegen/design/entities/ModelDesignSupport.h"

#include "ModelSummary.h"
#include "ScriptedGeneration.h"
#include "support/Await.h"

using namespace Qt::StringLiterals;

namespace {
QList<EntityDefinition> outline(const QString& lines)
{
    return EntityDefinition::parseFromText(u"DATA MODELS:\n"_s + lines);
}
} // namespace

TEST(CompleteDataModelTest, PreservesEntitiesTheReplyOmits)
{
    const QString all =
        u"Film/Films: title string, bestYear? number; Member/Members: name (Nickname) string; Loan/Loans: film Film, member Member"_s;
    const QString rated = u"{\"name\": \"film\", \"fields\": [{\"name\": \"rating\", \"type\": \"number\"}]}"_s;
    const QString ratedAll = QString(all).replace(u"bestYear? number"_s, u"bestYear? number, rating? number"_s);
    const struct
    {
        const char* what;
        QStringList replies;
        QString expected;
    } cases[] = {
        {"the whole model",
         {u"DATA MODELS:\n- Film: title (text), best_year (int)\n- Member: name (text)\n- Loan: film (Film), member (Member)"_s},
         all},
        {"a remark alone, twice", {u"The existing entities stay as they are."_s}, all},
        {"an empty list, twice", {u"{\"entities\": []}"_s}, all},
        {"the difference, twice", {u"{\"entities\": [%1]}"_s.arg(rated)}, ratedAll},
        {"what is new, then what was missing alone",
         {u"{\"entities\": [%1, {\"name\": \"Studio\", \"fields\": [{\"name\": \"town\"}]}]}"_s.arg(rated),
          uR"({"entities": [{"name": "Member", "fields": [{"name": "name"}]}, {"name": "Film", "fields": [{"name": "title"}]}]})"_s},
         ratedAll + u"; Studio/Studios: town string"_s},
        {"a list alone, then the entity that chooses from it",
         {uR"({"entities": [{"name": "Studio", "fields": [{"name": "town"}]}]})"_s,
          uR"({"entities": [{"name": "Film", "fields": [{"name": "title"}, {"name": "bestYear"},
                {"name": "studio", "type": "Studio"}]},
              {"name": "Member", "fields": [{"name": "name", "type": "Studio"}]},
              {"name": "Loan", "fields": [{"name": "film"}, {"name": "member"}]}]})"_s},
         QString(all)
                 .replace(u"number"_s, u"number, studio? Studio"_s)
                 .replace(u"name (Nickname) string"_s,
                          u"nameChoice (Nickname)? Studio, name (Nickname (old))? string"_s) +
             u"; Studio/Studios: town string"_s},
        {"a field that was first renamed",
         {uR"({"entities": [{"name": "Film", "fields": [{"name": "vintage", "type": "number"}]}]})"_s,
          uR"({"entities": [{"name": "Film", "fields": [{"name": "bestYear", "label": "Vintage"}]}]})"_s},
         QString(all).replace(u"bestYear"_s, u"bestYear (Vintage)"_s)},
        {"a new entity that refers to an unmentioned one",
         {u"{\"entities\": [{\"name\": \"Fee\", \"fields\": [{\"name\": \"payer\", \"type\": \"Member\"}]}]}"_s},
         all + u"; Fee/Fees: payer Member"_s},
        {"a removed entity and the reference to it",
         {u"{\"entities\": [%1]}"_s.arg(rated), u"{\"entities\": [%1], \"removed\": [\"Member\"]}"_s.arg(rated)},
         u"Film/Films: title string, bestYear? number, rating? number; Loan/Loans: film Film"_s},
        {"a removed entity that isn't in a list",
         {u"{\"entities\": []}"_s, u"{\"entities\": [], \"removed\": \"Member\"}"_s},
         u"Film/Films: title string, bestYear? number; Loan/Loans: film Film"_s},
        {"a removed field",
         {u"{\"entities\": [%1]}"_s.arg(rated), u"{\"entities\": [], \"removed\": [\"Film.best_year\"]}"_s},
         QString(ratedAll).remove(u" bestYear? number,"_s)},
        {"new labels for two things, and an old one for a third",
         {uR"({"entities": [{"name": "Member", "label": "Friend", "fields": [
                {"name": "name", "label": "Name", "type": "string"}]},
              {"name": "Film", "fields": [{"name": "title", "label": "Film no.", "type": "string"}]}]})"_s},
         QString(all)
             .replace(u"Member/Members: name (Nickname)"_s, u"Member (Friend)/Friends: name"_s)
             .replace(u"title"_s, u"title (Film no.)"_s)},
        {"only a new label, escaped",
         {uR"({"entities": [{"name": "Member", "label": "Fr\u0069end"}]})"_s},
         QString(all).replace(u"Member/Members"_s, u"Member (Friend)/Friends"_s)},
        {"a field without its type, and whether it must be given",
         {uR"({"entities": [{"name": "Film", "fields": [{"name": "bestYear", "label": "Vintage"}]}]})"_s},
         QString(all).replace(u"bestYear"_s, u"bestYear (Vintage)"_s)},
        {"texts as a choice and a checkbox",
         {uR"({"entities": [{"name": "Film", "fields": [{"name": "title", "type": "Member"}]},
              {"name": "Member", "fields": [{"name": "name", "label": "Da?", "type": "boolean"}]}]})"_s},
         QString(all)
             .replace(u"title string"_s, u"titleChoice (Title)? Member, title (Title (old))? string"_s)
             .replace(u"name (Nickname) string"_s, u"nameChoice (Da?)? boolean, name (Da? (old))? string"_s)},
        {"a text next to the choice that replaces it",
         {uR"({"entities": [{"name": "Member", "fields": [{"name": "name", "label": "Nickname"},
                {"name": "alias", "label": "Nickname", "type": "Film"}]}]})"_s,
          uR"({"entities": [{"name": "Member", "fields": [{"name": "name", "label": "Nickname"}]}]})"_s},
         QString(all).replace(u"name (Nickname) string"_s, u"name (Nickname (old))? string, alias (Nickname)? Film"_s)},
        {"one that becomes several",
         {uR"({"entities": [{"name": "Loan", "fields": [{"name": "film", "type": "[Film]"}]}]})"_s},
         QString(all).replace(u"film Film"_s, u"filmChoice (Film)? [Film], film (Film (old))? Film"_s)},
        {"a text replaced by a choice",
         {u"{}"_s, uR"({"entities": [{"name": "Film", "fields": [{"name": "title", "type": "Member"}]}],
                       "removed": ["Film.title"]})"_s},
         QString(all).replace(u"title string"_s, u"titleChoice (Title)? Member"_s)},
        {"a removed field without its entity",
         {u"{\"entities\": [%1]}"_s.arg(rated), u"{\"entities\": [], \"removed\": [\"best_year\"]}"_s},
         QString(ratedAll).remove(u" bestYear? number,"_s)},
        {"a removed field with the name of another entity",
         {u"{}"_s, uR"({"entities": [{"name": "Loan", "fields": [{"name": "owner", "type": "Member"}]}],
                       "removed": ["member"]})"_s},
         QString(all).replace(u"member Member"_s, u"owner? Member"_s)},
        {"an entity that should go and is still referred to",
         {u"{\"entities\": []}"_s,
          u"{\"entities\": [{\"name\": \"Loan\", \"fields\": [{\"name\": \"member\", \"type\": \"Member\"}]}], \"removed\": [\"Member\", {}]}"_s},
         all},
        {"an entity that was first renamed",
         {uR"({"entities": [{"name": "PlotHolder", "fields": [{"name": "name", "type": "string"}]},
              {"name": "Loan", "fields": [{"name": "member", "type": "PlotHolder"}]},
              {"name": "Fee", "fields": [{"name": "payer", "type": "PlotHolder"}]}]})"_s,
          uR"({"entities": [{"name": "Member", "pluralName": "Plot holders", "fields": [{"name": "name", "type": "string"}]},
              {"name": "Loan", "fields": [{"name": "member", "type": "Member"}]},
              {"name": "Fee", "fields": [{"name": "payer", "type": "Member"}]}]})"_s},
         QString(all).replace(u"/Members"_s, u"/Plot holders"_s) + u"; Fee/Fees: payer Member"_s},
    };
    CodeGenerationRequest request{.appName = u"Club"_s, .problemSolving = u"Films get a rating"_s};
    request.earlierEntities = outline(
        u"- Film: title (text), bestYear (number, optional)\n- Member: name (text)\n- Loan: film (Film), member (Member)"_s);
    request.earlierEntities[1].fields[0].label = u"Nickname"_s;
    for (const auto& [what, replies, expected] : cases) {
        const auto model = says({replies.last()});
        const auto run = std::make_shared<GenerationRun>(
            GenerationRun{std::make_shared<ProjectDesign>(request), model, std::make_shared<ScriptedDelegate>()});
        const auto entities = await(completeDataModel(run, model, request, replies.first()));
        EXPECT_EQ(summary(entities).toStdString(), expected.toStdString()) << what;
        EXPECT_EQ(model->prompts.size(), what == cases[0].what ? 0 : 1) << what;
    }
}

TEST(CompleteDataModelTest, AcceptsTheFirstReplyAsIs)
{
    const CodeGenerationRequest request{.appName = u"Club"_s};
    const auto model = says({u"{}"_s});
    const auto run = std::make_shared<GenerationRun>(
        GenerationRun{std::make_shared<ProjectDesign>(request), model, std::make_shared<ScriptedDelegate>()});
    EXPECT_TRUE(await(completeDataModel(run, model, request, u"{\"entities\": []}"_s)).isEmpty());
    EXPECT_TRUE(model->prompts.isEmpty());
}

TEST(CompleteDataModelTest, PreservesListElementTypes)
{
    const auto earlier = outline(u"- Film: cast ([Member])\n- Member: name (text)"_s);
    const QString reply =
        u"{\"entities\": [{\"name\": \"Film\", \"fields\": [{\"name\": \"cast\", \"type\": \"array\"}]}]}"_s;
    EXPECT_EQ(EntityDefinition::parseFromJSON(reply, false, earlier).value(0).fields, earlier[0].fields);
}

TEST(CompleteDataModelTest, FieldsAddedLaterAreOptional)
{
    const auto earlier = outline(u"- Lesson: day (date), note (text, optional), length (number)\n"
                                 u"- Team: captain (Player)\n- Player: team (Team), name (text)"_s);
    const auto now = outline(u"- Lesson: day (date), note (text), length (text), room (Room), rain (boolean), "
                             u"level (text), pupils ([Player])\n- Room: name (text)\n- Team: captain (Player)\n"
                             u"- Player: name (text)"_s);
    EXPECT_EQ(summary(EarlierModel::withOptionalAdditions(earlier, now)).toStdString(),
              "Lesson/Lessons: day date, note? string, length? string, room? Room, rain? boolean, level? string, "
              "pupils [Player]; Room/Rooms: name string; Team/Teams: captain? Player; Player/Players: name string")
        << "a team needed no captain as long as the captain needed a team";
    EXPECT_EQ(EarlierModel::withOptionalAdditions(earlier, earlier), earlier);
}

TEST(CompleteDataModelTest, PreservesOldFieldsWhenTypesChange)
{
    const auto earlier = outline(u"- Loan: due (date), isBack (boolean), count (number)"_s);
    const auto texts = outline(u"- Loan: due (text), isBack (text), count (text)"_s);
    const auto stored = ModelDesignSupport::toJson(EarlierModel::completed(earlier, texts, {}));
    EXPECT_EQ(summary(EntityDefinition::listFrom(stored)).toStdString(),
              "Loan/Loans: dueChoice (Due)? string, due (Due (old))? date, isBackChoice (Is back)? string, "
              "isBack (Is back (old))? boolean, count string");

    auto markedByAnEarlierVersion = outline(u"- Loan: dueChoice (text), due (date)"_s);
    markedByAnEarlierVersion[0].fields[1].label = u"Due (31.12.)"_s;
    const auto marked = EarlierModel::completed(markedByAnEarlierVersion, markedByAnEarlierVersion, {});
    EXPECT_EQ(marked[0].fields[1].label, u"Due (old)");

    const auto withLabel = [](QList<EntityDefinition> entities, qsizetype field, const QString& label) {
        entities[0].fields[field].label = label;
        return entities;
    };
    const auto species = outline(u"- Cat: species (text), age (number)"_s);
    const auto choice = withLabel(
        outline(u"- Cat: species (text), age (number), kind (Species)\n- Species: name (text)"_s), 2, u"Species"_s);
    const auto replaced = EarlierModel::completed(species, choice, {});
    for (const auto& cats : {replaced, EarlierModel::completed(replaced, choice, {})}) // the label may be lost later
        EXPECT_EQ(summary(cats).toStdString(),
                  "Cat/Cats: species (Species (old))? string, age number, kind (Species) Species; "
                  "Species/Specieses: name string");
    EXPECT_TRUE(EarlierModel::isFormer(replaced[0].fields[0], replaced[0].fields));
    EXPECT_FALSE(EarlierModel::isFormer(replaced[0].fields[2], replaced[0].fields));
    const auto renamed = EarlierModel::completed(replaced, withLabel(replaced, 2, u"Breed"_s), {});
    EXPECT_EQ(renamed[0].fields[0].label, u"Breed (old)");
    const auto textAgain =
        EarlierModel::completed(replaced, withLabel(species, 0, u"Species (old)"_s), {u"Cat.kind"_s, u"Species"_s});
    EXPECT_EQ(textAgain[0].fields[0].label, u"Species");

    const auto oneGardener = outline(u"- Plot: gardener (Gardener), owner (Gardener)\n- Gardener: name (text)"_s);
    const auto several = outline(u"- Plot: gardener (Gardener), owner (Gardener), gardeners ([Gardener])\n"
                                 u"- Gardener: name (text)"_s);
    EXPECT_EQ(summary(EarlierModel::completed(oneGardener, several, {})).toStdString(),
              "Plot/Plots: gardener (Gardener (old))? Gardener, owner Gardener, gardeners [Gardener]; "
              "Gardener/Gardeners: name string");
}
