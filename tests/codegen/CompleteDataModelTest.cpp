/*
 * Checks how a reply that may cover only part of a data model is merged with the entities of an
 * earlier request. The tests fill earlierEntities from a short outline, hand the request and a
 * reply to completeDataModel and compare a one-line summary, in which a label stands in
 * parentheses, a question mark means optional and square brackets mean a list. Some tests change
 * their request between calls, so the order of those checks matters. The last two tests call the
 * parser and EarlierModel directly.
 */
#include "codegen/design/CompleteDataModel.h"

#include "codegen/design/entities/EarlierModel.h"
#include "codegen/design/entities/ModelDesignSupport.h"
#include "ModelSummary.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

namespace {
// Puts the heading in front, so that callers write only the entity lines. An empty string stands
// for a model without entities.
QList<EntityDefinition> outline(const QString& lines)
{
    return EntityDefinition::parseFromText(u"DATA MODELS:\n"_s + lines);
}
} // namespace

TEST(CompleteDataModelTest, PreservesWhatTheReplyDoesNotMention)
{
    // The summary of the unchanged model. Cases copy it with QString(all) before they derive their
    // own text, because replace and remove work in place. The replacement is case-sensitive:
    // "member" changes the field of Loan but not the type Member beside it.
    const QString all =
        u"Film/Films: title string, bestYear? number; Member/Members: name (Nickname) string; Loan/Loans: film Film, member Member"_s;
    // What a reply leaves out stays, and "removed" drops things only if nothing contradicts it.
    // Member survives its removal when the same reply still has a field of that type, and the bare
    // entry "member" removes nothing because it could mean the entity or the field. Removing
    // Member and Film takes both fields of Loan along, and Loan disappears with its last field.
    const struct
    {
        const char* what;
        QString reply;
        // A stored field that gets another type becomes two fields. Asking for title as Member
        // gives "titleNew (Title) Member" and leaves "title (Title (old))? string", optional from
        // now on, so that the stored texts remain. If the reply also removes Film.title, only
        // titleNew is left.
        QString expected;
    } cases[] = {
        {"the whole model",
         u"DATA MODELS:\n- Film: title (text), best_year (int)\n- Member: name (text)\n- Loan: film (Film), member (Member)"_s,
         all},
        {"a remark", u"The existing entities stay as they are."_s, all},
        {"an empty list", u"{\"entities\": []}"_s, all},
        {"a new field and a new entity",
         uR"({"entities": [{"name": "film", "fields": [{"name": "rating", "type": "number"}]},
              {"name": "Studio", "fields": [{"name": "town"}]}]})"_s,
         QString(all).replace(u"bestYear? number"_s, u"bestYear? number, rating? number"_s) +
             u"; Studio/Studios: town string"_s},
        {"new labels, one of them for an entity without its fields",
         uR"({"entities": [{"name": "Member", "label": "Fr\u0069end"},
              {"name": "Film", "fields": [{"name": "title", "label": "Film no.", "type": "string"},
                {"name": "bestYear", "label": "Vintage"}]}]})"_s,
         QString(all)
             .replace(u"Member/Members"_s, u"Member (Friend)/Friends"_s)
             .replace(u"title"_s, u"title (Film no.)"_s)
             .replace(u"bestYear"_s, u"bestYear (Vintage)"_s)},
        {"another name in place of a new label",
         uR"({"entities": [{"name": "Film", "fields": [{"name": "title"}]}, {"name": "Friend", "pluralName": "Friends", "fields": [{"name": "name"}]},
              {"name": "Loan", "fields": [{"name": "film"}, {"name": "friend", "type": "Friend"}]}], "removed": ["Member"]})"_s,
         QString(all)
             .replace(u"Member/Members"_s, u"Member (Friend)/Friends"_s)
             .replace(u"member"_s, u"member (Friend)"_s)},
        {"a new entity with the fields of one that's only referred to",
         uR"({"entities": [{"name": "Film", "fields": [{"name": "title"}]}, {"name": "Actor", "fields": [{"name": "name"}]},
              {"name": "Loan", "fields": [{"name": "member", "type": "Member"}]}]})"_s,
         all + u"; Actor/Actors: name string"_s},
        {"a removed field", uR"({"entities": [], "removed": ["Film.bestYear"]})"_s,
         QString(all).remove(u", bestYear? number"_s)},
        {"a removed field without its entity's name",
         uR"({"entities": [{"name": "Film", "fields": [{"name": "title", "type": "string"}]}], "removed": ["bestYear"]})"_s,
         QString(all).remove(u", bestYear? number"_s)},
        {"a removed entity, and with it the references to it", uR"({"entities": [], "removed": "Member"})"_s,
         u"Film/Films: title string, bestYear? number; Loan/Loans: film Film"_s},
        {"a removed entity, by its plural", uR"({"removed": ["Loans"]})"_s, QString(all).section(u"; Loan"_s, 0, 0)},
        {"a removed field, in another spelling", uR"({"removed": ["Films.best_year"]})"_s,
         QString(all).remove(u", bestYear? number"_s)},
        {"the last fields of another entity", uR"({"removed": ["Member", "Film"]})"_s, u""_s},
        {"a removed entity that a field still refers to",
         uR"({"entities": [{"name": "Loan", "fields": [{"name": "member", "type": "Member"}]}], "removed": ["Member", {}]})"_s,
         all},
        {"a field with the name of an entity", uR"({"removed": ["member"]})"_s, all},
        {"other types",
         uR"({"entities": [{"name": "Film", "fields": [{"name": "title", "type": "Member"}, {"name": "bestYear", "type": "text"}]},
              {"name": "Member", "fields": [{"name": "name", "label": "Da?", "type": "boolean"}]},
              {"name": "Loan", "fields": [{"name": "film", "type": "[Film]"}]}]})"_s,
         u"Film/Films: titleNew (Title) Member, title (Title (old))? string, bestYearNew (Best year)? string, "
         "bestYear (Best year (old))? number; Member/Members: nameNew (Da?) boolean, name (Nickname (old))? string; "
         "Loan/Loans: filmNew (Film) [Film], film (Film (old))? Film, member Member"_s},
        {"another type for a removed field",
         uR"({"entities": [{"name": "Film", "fields": [{"name": "title", "type": "Member"}]}], "removed": ["Film.title"]})"_s,
         QString(all).replace(u"title string"_s, u"titleNew (Title) Member"_s)},
        {"a field under the name that people see, with another type",
         uR"({"entities": [{"name": "Member", "fields": [{"name": "alias", "label": "Nickname", "type": "Film"}]}]})"_s,
         QString(all).replace(u"name (Nickname) string"_s,
                              u"nameNew (Nickname) Film, name (Nickname (old))? string"_s)},
    };
    CodeGenerationRequest request{.appName = u"Club"_s, .problemSolving = u"Films get a rating"_s};
    request.earlierEntities = outline(
        u"- Film: title (text), bestYear (number, optional)\n- Member: name (text)\n- Loan: film (Film), member (Member)"_s);
    // Index 1 is Member and its field 0 is name. The case with the field "alias" depends on this
    // label: alias is labelled Nickname too, so it counts as name with another type and not as an
    // additional field.
    request.earlierEntities[1].fields[0].label = u"Nickname"_s;
    for (const auto& [what, reply, expected] : cases)
        EXPECT_EQ(summary(completeDataModel(request, reply)).toStdString(), expected.toStdString()) << what;
    // Without earlier entities there is nothing to preserve, so an empty list stays empty.
    EXPECT_TRUE(completeDataModel({.appName = u"Club"_s}, u"{\"entities\": []}"_s).isEmpty());
}

TEST(CompleteDataModelTest, RecognizesWhatTheReplyCallsByItsLabel)
{
    CodeGenerationRequest request;
    request.earlierEntities = outline(u"- Member: phone (text), größe (text)\n- Loan: member (Member)"_s);
    request.earlierEntities[0].label = u"Rower"_s;
    request.earlierEntities[0].fields[0].label = u"Mobile no."_s;
    // "Rower" leads to Member, "mobileNo" to phone by way of "Mobile no.", and "groesse" to größe.
    // The stored names stay as they are, and Loan moves to the front because the reply lists it
    // first.
    EXPECT_EQ(summary(completeDataModel(request, uR"({"entities": [
        {"name": "Loan", "fields": [{"name": "member", "type": "Rower"}]},
        {"name": "Rower", "fields": [{"name": "mobileNo", "type": "string"},
            {"name": "groesse", "label": "Größe", "type": "string"}]}]})"_s)),
              u"Loan/Loans: member Member; Member (Rower)/Members: phone (Mobile no.) string, größe string"_s);
    // The reply names phone itself and labels it Home, so mobileNo can't mean that field any more
    // and is added. It's optional, as existing members have no value for it. The type [Rower] in
    // the new entity still turns into [Member].
    EXPECT_EQ(
        summary(completeDataModel(request, uR"({"entities": [
        {"name": "Member", "fields": [{"name": "phone", "label": "Home"}, {"name": "mobileNo", "type": "string"}]},
        {"name": "Outing", "fields": [{"name": "crew", "type": "[Rower]"}]}]})"_s)),
        u"Member (Rower)/Members: phone (Home) string, größe string, mobileNo? string; Loan/Loans: member Member; "
        u"Outing/Outings: crew [Member]"_s)
        << "the earlier field has another label now";
    // The label ends with a dot of its own, so only the first dot separates the entity from the
    // field.
    EXPECT_EQ(summary(completeDataModel(request, uR"({"removed": ["Rower.Mobile no."]})"_s)),
              u"Member (Rower)/Members: größe string; Loan/Loans: member Member"_s);
    // Loan.member goes together with Member, which leaves Loan without fields, so nothing remains.
    EXPECT_EQ(summary(completeDataModel(request, uR"({"removed": ["Rower"]})"_s)), QString());

    // The entity now has a chosen plural besides its first one. A reply that sends the first one
    // again must not undo the choice.
    request.earlierEntities[0].pluralName = u"Rowers"_s;
    request.earlierEntities[0].firstPlural = u"Members"_s;
    EXPECT_EQ(
        completeDataModel(request, uR"({"entities": [{"name": "Member", "pluralName": "Members"}]})"_s)[0].pluralName,
        u"Rowers"_s)
        << "the answer only repeats the first name";

    request.earlierEntities = outline(u"- Song: title (text)\n- Concert: songs ([Song])"_s);
    // Nothing in the reply mentions Song any more, and Piece has the same field, so Piece is taken
    // as a new label for Song even without a "removed" entry. The list follows: pieces becomes the
    // label of songs, which still holds [Song].
    EXPECT_EQ(summary(completeDataModel(request, uR"({"entities": [
        {"name": "Piece", "pluralName": "Pieces", "fields": [{"name": "title", "type": "string"}]},
        {"name": "Concert", "fields": [{"name": "pieces", "type": "[Piece]"}]}]})"_s)),
              u"Song (Piece)/Pieces: title string; Concert/Concerts: songs (Pieces) [Song]"_s);
}

TEST(CompleteDataModelTest, StoredFieldsNeverChangeTheirTypes)
{
    CodeGenerationRequest request;
    request.earlierEntities = outline(u"- Loan: due (date), day (text)"_s);
    // These aren't part of the visible model, but their types are still taken. Asking for price as
    // a number has to lead to priceNew, because price is stored as text.
    request.hiddenEntities = outline(u"- Loan: price (text)\n- Fee: amount (text)"_s);
    // Stores each result as JSON and reads it back as the next earlier model, so every call builds
    // on the ones before it. The hidden entities stay the same throughout.
    const auto change = [&](const QString& lines) {
        const auto now = completeDataModel(request, u"DATA MODELS:\n"_s + lines);
        request.earlierEntities = EntityDefinition::listFrom(ModelDesignSupport::toJson(now));
        return summary(now);
    };
    const QString reply = u"- Loan: due (text), day (text), price (int)\n- Fee: amount (int)"_s;
    const QString changed = u"Loan/Loans: dueNew (Due) string, due (Due (old))? date, day string, priceNew (Price)? "
                            "number; Fee/Fees: amountNew (Amount) number"_s;
    EXPECT_EQ(change(reply), changed) << "hidden fields are still stored";
    // Now "due (text)" is found as dueNew, which carries the label Due and already has this type.
    // Without that match, each repeated reply would add another field.
    EXPECT_EQ(change(reply), changed) << "should add nothing the second time";
    // A further change adds the suffix once more, and dueNew takes its turn as the old, optional
    // field.
    EXPECT_TRUE(change(u"- Loan: dueNew (int)"_s).contains(u"dueNewNew (Due) number, dueNew (Due (old))? string"_s));
    // The first field, due, has held dates all along, so it becomes the current one again instead
    // of a fourth field being added.
    EXPECT_TRUE(change(u"- Loan: dueNewNew (date)"_s)
                    .startsWith(u"Loan/Loans: due (Due) date, dueNewNew (Due (old))? number"_s))
        << "the values with this type are back";
}

TEST(CompleteDataModelTest, BoardsKeepTheStatusOfCardsAsText)
{
    const QString text = u"- Task: title (text), status (text)"_s;
    const QString reference = u"- Task: title (text), status (Status)\n- Status: name (text)"_s;
    const QString asText = u"Task/Tasks: title string, status string"_s;
    const QString asReference = u"Task/Tasks: title string, status Status; Status/Statuses: name string"_s;
    // The framework, the earlier outline, the reply and the expected summary. On a board, the
    // reference to Status turns into text, and the entity Status is dropped unless something else
    // needs it, as Goal does in the third case.
    const std::tuple<WebFramework, QString, QString, QString> cases[] = {
        {WebFramework::plainHTML, {}, reference, asText},
        {WebFramework::plainHTML, text, reference, asText},
        {WebFramework::plainHTML, text, reference + u"\n- Goal: status (Status)"_s,
         asText + u"; Status/Statuses: name string; Goal/Goals: status Status"_s},
        {WebFramework::plainHTML, reference, reference, asReference}, // a stored field never changes its type
        {WebFramework::react, {}, reference, asReference},            // has no board
    };
    for (const auto& [framework, earlier, reply, expected] : cases) {
        // A new request for each case, so that no earlier model carries over.
        CodeGenerationRequest request;
        request.webFramework = framework;
        request.webTemplate = WebTemplate::taskKanban;
        request.earlierEntities = outline(earlier);
        EXPECT_EQ(summary(completeDataModel(request, u"DATA MODELS:\n"_s + reply)).toStdString(),
                  expected.toStdString());
    }
}

TEST(CompleteDataModelTest, PreservesListElementTypes)
{
    // The reply below says only "array", so Member as the type of the elements can come from
    // nowhere but this model.
    const auto earlier = outline(u"- Film: cast ([Member])\n- Member: name (text)"_s);
    const QString reply =
        u"{\"entities\": [{\"name\": \"Film\", \"fields\": [{\"name\": \"cast\", \"type\": \"array\"}]}]}"_s;
    // value(0) gives an empty entity if nothing was parsed, so the comparison fails instead of
    // reading past the end of the list.
    EXPECT_EQ(EntityDefinition::parseFromJSON(reply, false, earlier).value(0).fields, earlier[0].fields);
}

TEST(CompleteDataModelTest, FieldsAddedLaterAreOptional)
{
    const auto earlier = outline(u"- Lesson: day (date), note (text, optional), length (number)\n"
                                 u"- Team: captain (Player)\n- Player: team (Team), name (text)"_s);
    // Compared with the earlier model, Lesson gains four plain fields and a list, Room is new,
    // note is no longer marked as optional, and Player loses its team.
    const auto now = outline(u"- Lesson: day (date), note (text), length (number), room (Room), rain (boolean), "
                             u"level (text), pupils ([Player])\n- Room: name (text)\n- Team: captain (Player)\n"
                             u"- Player: name (text)"_s);
    // Stored lessons have no value for room, rain or level, so these become optional, while the
    // list pupils needs no mark. Fields of the new entity Room stay required, since there are no
    // stored rooms yet. The earlier mark on note wins over the new outline.
    EXPECT_EQ(summary(EarlierModel::withOptionalAdditions(earlier, now)).toStdString(),
              "Lesson/Lessons: day date, note? string, length number, room? Room, rain? boolean, level? string, "
              "pupils [Player]; Room/Rooms: name string; Team/Teams: captain? Player; Player/Players: name string")
        << "a team needed no captain as long as the captain needed a team";
    // With Player.team still there, captain stays required, and a model without additions comes
    // back unchanged.
    EXPECT_EQ(EarlierModel::withOptionalAdditions(earlier, earlier), earlier);
}
