/*
 * Checks how entities are read from stored JSON and from replies in many notations, and how their
 * relations are recognized. listFrom takes a JSON array, parseFromText and parseFromJSON take one
 * format each, and DataModel::parseEntitiesFromRequirements accepts a whole reply in either
 * format. Tests in the first half compare summaries of what was read. Later ones pass the entities
 * on to otherSideOf and withoutMirroredLists, or send them through JSON or a prompt and read them
 * again.
 */
#include "codegen/design/entities/EntityDefinition.h"

#include "base/Json.h"
#include "codegen/design/entities/DataModel.h"
#include "codegen/design/entities/ModelDesignSupport.h"
#include "ModelSummary.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

namespace {
// Goes straight to listFrom, without the search for a model inside a reply, so a failure here
// concerns the names, types and labels themselves.
QString read(const QByteArray& json)
{
    return summary(EntityDefinition::listFrom(Json::parse(json).toArray()));
}
} // namespace

TEST(EntityDefinitionTest, ReadsEntitiesFromJSON)
{
    // A type that is empty or unknown is inferred from the field's name: isOpen becomes boolean,
    // and weight with the type "measure" becomes a number. A field called ID is dropped. Books
    // refers to an entity further down, so references can be settled only when the names of all
    // entities are known.
    const struct
    {
        // Names that differ only in case count as duplicates, so größe is dropped after Größe, and
        // the entity x after X. A leading digit moves to the end, as in fa2, and 42 is left out
        // because it has no letter.
        QByteArray json;
        // A label appears only if the name wouldn't give the same one: "Due date" follows from
        // dueDate, but "Neue Preise" has a second capital that neuePreise can't tell. In the last
        // case, the single 5 among the fields is enough to drop the whole entity Stray.
        QString expected;
    } cases[] = {
        {R"([{"name": "task", "fields": [{"name": "ID", "type": "number"}, {"name": "title", "type": "string"},
             {"name": "isOpen", "type": "", "required": false}, {"name": "weight", "type": "measure"},
             {"name": "notes", "type": "uuid", "required": 0}]}])",
         u"Task/Tasks: title string, isOpen? boolean, weight number, notes? string"_s},
        {R"([{"name": "Person", "pluralName": " People ", "fields": [{"name": "born", "type": "date"},
             {"name": "friends", "type": "[Person]"}, {"name": "boss", "type": "entity:Person"}]}])",
         u"Person/People: born date, friends [Person], boss Person"_s},
        // References that are recognized by their name, because the type doesn't say it
        {R"([{"name": "Author", "fields": [{"name": "books", "type": "list"}, {"name": "tags", "type": "list"}]},
             {"name": "Book", "fields": [{"name": "author", "type": "reference"}, {"name": "coAuthors", "type": "array"},
             {"name": "mainAuthor", "type": "id"}, {"name": "emailAuthor", "type": "id"}]}])",
         u"Author/Authors: books [Book], tags string; "
         u"Book/Books: author Author, coAuthors [Author], mainAuthor Author, emailAuthor string"_s},
        {R"([{"name": "Author", "fields": [{"name": "tags", "type": "list"}]}])", u"Author/Authors: tags string"_s},
        // Text stays text, whatever it's called
        {R"([{"name": "Quote", "fields": [{"name": "quote", "type": "string"}, {"name": "amount", "type": "String"}]},
             {"name": "Address", "fields": [{"name": "emailAddress", "type": "text"}, {"name": "dueDate", "type": "string"}]}])",
         u"Quote/Quotes: quote string, amount string; Address/Addresses: emailAddress string, dueDate string"_s},
        // References that are recognized by their type, but only if whole words match
        {R"([{"name": "Shop", "fields": [{"name": "order", "type": "Order Item"}, {"name": "border", "type": "string"},
             {"name": "last_order", "type": "string"}, {"name": "sold", "type": "Orders"},
             {"name": "boss", "type": "Nobody"}, {"name": "labels", "type": "[Label]"}]},
             {"name": "Order", "fields": [{"name": "a", "type": "string"}]},
             {"name": "order item", "fields": [{"name": "a", "type": "string"}]}])",
         u"Shop/Shops: order OrderItem, border string, last_order string, sold [Order], boss string, labels string; "
         u"Order/Orders: a string; OrderItem/OrderItems: a string"_s},
        // A writing system without capital letters
        {R"([{"name": "注文", "fields": [{"name": "客", "type": "顧客"}]}, {"name": "顧客", "fields": [{"name": "名", "type": "string"}]}])",
         u"注文/注文s: 客 顧客; 顧客/顧客s: 名 string"_s},
        // Names become valid identifiers
        {R"([{"name": "../../x", "fields": [{"name": "x\"; DROP TABLE", "type": "string"}, {"name": "2fa", "type": "bool"},
             {"name": "Größe", "type": "int"}, {"name": "größe", "type": "date"}, {"name": "42", "type": "int"},
             {"name": "__proto__", "type": "string"}]},
             {"name": "x", "fields": [{"name": "a", "type": "string"}]}])",
         u"X/Xes: xDROPTABLE string, fa2 boolean, Größe number, proto string"_s},
        // Labels that can't be told from the name
        {R"([{"name": "Shop", "fields": [{"name": "plz", "label": "PLZ", "type": "string"},
             {"name": "iphone", "label": "iPhone", "type": "string"}, {"name": "dueDate", "label": "Due date", "type": "date"},
             {"name": "neuePreise", "label": "Neue Preise", "type": "string"}, {"name": "isim", "label": "İsim", "type": "string"}]}])",
         u"Shop/Shops: plz (PLZ) string, iphone (iPhone) string, dueDate date, neuePreise (Neue Preise) string, isim (İsim) string"_s},
        // Entities that are left out
        {R"([{"fields": [{"name": "a", "type": "string"}]}, {"name": "Empty", "fields": []}, {"name": "None"},
             {"name": "Stray", "fields": [{"name": "a", "type": "string"}, 5]}])",
         u""_s},
    };
    for (const auto& [json, expected] : cases)
        EXPECT_EQ(read(json), expected) << json.constData();
}

TEST(EntityDefinitionTest, InfersTypesFromFieldNames)
{
    // The words for text contain parts that would mislead a plain substring search: "count" in
    // country and account, "is" in island, "date" in candidate. Only whole words of a name may
    // decide.
    const std::pair<QString, QString> cases[] = {
        {u"date"_s, u"createdAt due_date birthday eventTimestamp"_s},
        {u"boolean"_s, u"isActive has_count done"_s},
        {u"number"_s, u"unitPrice totalWeight age"_s},
        {u"string"_s, u"country isbn format seat island phoneNumber size priority account candidate"_s}};
    for (const auto& [type, names] : cases) {
        // The type comes from the name alone here, without a model that could turn it into a
        // reference.
        for (const QString& name : names.split(u' '))
            EXPECT_EQ(FieldType::inferFromFieldName(name).text(), type) << name.toStdString();
    }
}

TEST(EntityDefinitionTest, ReadsJSONAndPlainText)
{
    // Only the section under the heading counts, so Early before it and Total after it are
    // ignored, and a line such as "API Endpoints" ends it even without a colon. Nested fields may
    // lack their bullet, and "image of a plant" is a description rather than a field. JSON that
    // breaks off gives no entities at all, not even the finished Cut.
    const std::pair<QString, QString> cases[] = {
        {u"Here:\n```JSON\n{\"entities\": [{\"name\": \"a\", \"fields\": [{\"name\": \"b\", \"type\": \"int\"}]}]}\n```\nDone."_s,
         u"A/As: b number"_s},
        {u"- Early: a (string)\n## Data Models\n- **task**: notes (text, optional), [title] ([string]), id (number)\n"
         u"  - owner (Team Member)\n  - helpers ([TeamMember], optional)\n  boss: TeamMember\n  tags (array)\n"
         u"- Team Member:\n  - name (string)\n\nALGORITHMS:\n- Total: sum (number)\nVALIDATION RULES:\n- Name: x (text)"_s,
         u"Task/Tasks: notes? string, title string, owner TeamMember, helpers? [TeamMember], boss TeamMember, tags "
         u"string; "
         u"TeamMember/TeamMembers: name string"_s},
        {u"## Data model\n\n## Task\n- title: string\n\n## Tag\n- color: string\n\n## API\n- Total: sum (int)"_s,
         u"Task/Tasks: title string; Tag/Tags: color string"_s},
        {u"DATA MODELS:\n- Photo: image of a plant\n  - title (string)\n- Bike: color (string)"_s,
         u"Photo/Photos: title string; Bike/Bikes: color string"_s},
        {u"DATA MODELS:\n- A: b (int)\nAPI Endpoints\n- C: d (int)\nMore data models\ne (int)"_s, u"A/As: b number"_s},
        {u"DATA MODELS:\n- お店:\n  - 名前 (string)\n  - 期限 (ISO date)\n- दवा: नाम (string), दुकान (お店)"_s,
         u"お店/お店s: 名前 string, 期限 date; दवा/दवाs: नाम string, दुकान お店"_s},
        {u"DATA MODELS:\n- **Ausgabe** [pluralName: Ausgaben]:\n  - Zweck (string)\n- Öğrenci (pluralName: \"Öğrenciler\"): ad (string)"_s,
         u"Ausgabe/Ausgaben: Zweck string; Öğrenci/Öğrenciler: ad string"_s},
        {u"} I can't help with that. {"_s, {}},
        {u"{\"entities\": [{\"name\": \"Cut\", \"fields\": [{\"name\": \"a\", \"type\": \"int\"}]}, {\"na"_s, {}},
    };
    for (const auto& [reply, expected] : cases)
        EXPECT_EQ(summary(DataModel::parseEntitiesFromRequirements(reply)), expected) << reply.toStdString();
}

TEST(EntityDefinitionTest, ToleratesFormattingMistakes)
{
    // The one result that all the replies below must lead to. Some of them list an id, which never
    // shows up here, and each has its own way to say that price is optional.
    const QString expected =
        u"Plant/Plants: species string, price? number; Watering/Waterings: plant Plant, status string"_s;
    // The JSON replies have trailing commas, comments, bare keys, single quotes, a missing comma,
    // or "attributes" and "properties" in place of "fields". If there are two models, the final
    // one replaces the draft, and the braces in "/api/plant/{id}" after it do no harm. In the text
    // replies, the comma in "decimal(5,2)" must not split a field, and the sentence under
    // "Relationships:" must not become one.
    const QString replies[] = {
        uR"({"entities": [
  {"name": "Plant", "fields": [{"name": "species", "type": "string"}, {"name": "price", "type": "number", "required": false},]},
  {"name": "Watering", "fields": [{"name": "plant", "type": "Plant"}, {"name": "status", "type": "string"}]},
]})"_s,
        uR"(```json
{
  "entities": [ // two of them
    {"name": "Plant", "attributes": [{"name": "species", "type": "string"}, {"name": "price", "type": "number", "optional": true}]},
    /* "state" isn't enough */
    {name: 'Watering', properties: {'plant': 'Plant' 'status': {'type': 'string'}}}
  ]
}
```)"_s,
        uR"(A draft: {"entities": [{"name": "Draft", "fields": [{"name": "a", "type": "int"}]}]}
The final version:
[{"name": "Plant", "fields": [{"name": "species", "type": "string"}, {"name": "price", "type": "number", "required": false}]},
 {"name": "Watering", "fields": [{"name": "plant", "type": "Plant"}, {"name": "status", "type": "string"}]}]
Shall I plan GET /api/plant/{id} next?)"_s,
        uR"(## Data Model

### Plant
- `id` (number, primary key)
- **species** (string): what it is
- price (number, in euros, optional)

### Watering
| Field | Type | Notes |
|---|---|---|
| plant | Plant | the one that got water |
| status | string | |

## Algorithms
### Total
- sum (number))"_s,
        uR"(**DATA MODELS:**

1. **Plant**
   - species: String - the plant's species
   - price: number (in euros), optional
2. **Watering**
   Fields:
   - plant: Plant (reference)
   - status ("due" | "done")
   Relationships:
   - A Plant has many Waterings (one-to-many)

**Algorithms:**
- Total: sum (number))"_s,
        uR"(DATA MODELS:
* Plant: A plant in the garden
    * species (string, max. 100 characters)
    * price (in euros, number; optional)
* Watering(plant: Plant, status: string)
VALIDATION RULES:
- Name: x (text))"_s,
        uR"(**DATA MODELS:**

**1. Plant**
- **species** (string, required): the Latin name
- **price** (number, optional): what it cost

**2. Watering**
- **plant** (Plant, required): which one
- **status** (string): due or done)"_s,
        uR"(DATA MODELS:
Entity: Plant
  - species: { type: String, required: true }
  - price: Optional[float]

Entity: Watering
  - plant: { type: ObjectId, ref: 'Plant' }
  - status: string)"_s,
        uR"(## Data models
```typescript
export interface Plant {
  id: number;
  species: string;
  price?: number;
}

interface Watering {
  plant: Plant;
  status: string;
}
```)"_s,
        uR"(- DATA MODELS:
- Plant: id (number), species (string), price (decimal(5,2), optional)
- Watering: plant (reference to Plant), status (string: "due" or "done"))"_s,
    };
    // The reply is printed on failure, because the cases have no names and share the same expected
    // text.
    for (const QString& reply : replies)
        EXPECT_EQ(summary(DataModel::parseEntitiesFromRequirements(reply)).toStdString(), expected.toStdString())
            << reply.toStdString();
}

TEST(EntityDefinitionTest, ReadsCommonFieldNotations)
{
    // Where no type is given, a hint takes its place: the default false or "yes/no" means boolean,
    // while a range, a currency or a unit means number. "date | null" makes a field optional but
    // "not null" doesn't. A list of plain strings becomes a single string, whereas a list of an
    // entity stays a list.
    const std::pair<QString, QString> cases[] = {
        {u"done (boolean, default: false)"_s, u"done boolean"_s},
        {u"done: boolean = false"_s, u"done boolean"_s},
        {u"done (default: false)"_s, u"done boolean"_s},
        {u"done (yes/no)"_s, u"done boolean"_s},
        {u"tags (string[])"_s, u"tags string"_s},
        {u"tags (list of strings, optional)"_s, u"tags? string"_s},
        {u"priority (enum: low, high)"_s, u"priority string"_s},
        {u"priority (low | medium | high)"_s, u"priority string"_s},
        {u"rating (1-5)"_s, u"rating number"_s},
        {u"rating (number, 1 to 5, optional)"_s, u"rating? number"_s},
        {u"price ($)"_s, u"price number"_s},
        {u"distance (km)"_s, u"distance number"_s},
        {u"dueDate (date | null)"_s, u"dueDate? date"_s},
        {u"dueDate (date, not null)"_s, u"dueDate date"_s},
        {u"seen (ISO 8601 date string)"_s, u"seen date"_s},
        {u"owner (Person?)"_s, u"owner? Person"_s},
        {u"owner (belongs to Person)"_s, u"owner Person"_s},
        {u"members (many Person)"_s, u"members [Person]"_s},
        {u"members (List<Person>)"_s, u"members [Person]"_s},
        {u"notes (long text)"_s, u"notes string"_s},
        {u"color (hex string)"_s, u"color string"_s},
        {u"cover photo (image)"_s, u"coverPhoto string"_s},
        {u"access code (password)"_s, u"accessCode string"_s},
    };
    // Person has to exist in each outline, otherwise "belongs to Person" would have nothing to
    // refer to.
    const QString person = u"\n- Person: name (string)"_s;
    for (const auto& [field, expected] : cases) {
        // Tries each notation on one line and as nested bullets. The field "last" shows where the
        // notation ends: in "priority (enum: low, high), last (string)" only the second comma
        // separates fields.
        for (const QString& text : {u"- Task: %1, last (string)"_s, u"- Task:\n  - %1\n  - last (string)"_s}) {
            const auto entities =
                DataModel::parseEntitiesFromRequirements(u"DATA MODELS:\n"_s + text.arg(field) + person);
            EXPECT_EQ(summary(entities), u"Task/Tasks: %1, last string; Person/Persons: name string"_s.arg(expected))
                << text.arg(field).toStdString();
        }
    }
}

TEST(EntityDefinitionTest, AddsFieldsNeededByKanbanBoards)
{
    // Reads the outline for the task board template. The flag says whether the app has logins,
    // which affects which entity can provide the cards.
    const auto forBoard = [](const QString& outline, bool withLogins = false) {
        return summary(DataModel::parseEntitiesFromRequirements(u"DATA MODELS:\n"_s + outline, WebTemplate::taskKanban,
                                                                withLogins));
    };
    // SubTask is chosen over the first entity because of its name. It gets the missing status but
    // no title, since name already serves as one.
    EXPECT_EQ(forBoard(u"- Team: a (int)\n- SubTask: name (text)"_s),
              u"Team/Teams: a number; SubTask/SubTasks: name string, status string"_s);
    // The capitalized Status counts as the status, so only a title is added.
    EXPECT_EQ(forBoard(u"- Card: Status (text)"_s), u"Card/Cards: Status string, title string"_s);
    const QString cards = u"- User: nick (text)\n- Card: title (text)"_s;
    // No entity is named after a task here, so the first one gets the status. With logins, in the
    // next check, User is passed over and Card gets it.
    EXPECT_EQ(forBoard(cards), u"User/Users: nick string, status string; Card/Cards: title string"_s);
    EXPECT_EQ(forBoard(cards, true), u"User/Users: nick string; Card/Cards: title string, status string"_s);
    // Without entities, none is made up for the board.
    EXPECT_EQ(forBoard({}), QString());
}

TEST(EntityDefinitionTest, RecognizesMultilineTextFields)
{
    // Collects the names of the fields that are marked as long text, in the order of the outline.
    const auto longTexts = [](const QString& outline) {
        QStringList names;
        for (const EntityDefinition& entity : EntityDefinition::parseFromText(u"DATA MODELS:\n"_s + outline)) {
            for (const FieldDefinition& field : entity.fields)
                names += field.isLongText ? QStringList{field.name} : QStringList();
        }
        return names.join(u' ');
    };
    // As soon as one field is declared as long text, names no longer matter, so notes stays a
    // short text.
    EXPECT_EQ(longTexts(u"- Wizyta: uwagi (long text), review (string), notes (text)"_s), u"uwagi"_s);
    // The three spellings work whatever the field is called, but "long" alone doesn't mean long
    // text.
    EXPECT_EQ(longTexts(u"- Visit: total (long-text), count (long_text), price (longText), age (long)"_s),
              u"total count price"_s);
    // Here no field is declared as long text, so the name decides, and only for text: notes is
    // marked, but comments is a number.
    EXPECT_EQ(longTexts(u"- Visit: topic (string), notes (string), comments (number)"_s), u"notes"_s)
        << "from an older version";
}

TEST(EntityDefinitionTest, PairsListsWithMatchingReferences)
{
    // Each expected entry names a list and the reference on the other side that belongs to it.
    // Loan.borrower is the only reference to Person, so Person.loans pairs with it. Lists such as
    // returned, offen or işler have the right type but a name that doesn't fit the entity, so they
    // stay without a partner, as favorites does.
    const std::pair<QString, QString> cases[] = {
        // The reference that the list's name mentions, or the only one
        {u"- Person: loans ([Loan])\n- Tool: loans ([Loan])\n- Loan: tool (Tool), spare (Tool), borrower (Person)"_s,
         u"Person.loans borrower, Tool.loans tool"_s},
        {u"- Room: plants ([Plant])\n- Plant: room (Room)"_s, u"Room.plants room"_s},
        // Lists that are named after the entity's last word
        {u"- Order: items ([OrderItem]), returned ([OrderItem])\n- OrderItem: order (Order)\n"
         u"- WaterMeter: readings ([MeterReading])\n- MeterReading: meter (WaterMeter), replaced (WaterMeter)"_s,
         u"Order.items order, WaterMeter.readings meter"_s},
        // Lists that are independent of the reference
        {u"- Author: favorites ([Book])\n- Book: author (Author)\n- Shelf: books ([Book]), shelves ([Shelf])"_s, u""_s},
        // Plurals in other languages
        {u"- Boot: ausfahrten ([Ausfahrt])\n- Regał: książki ([Książka])\n- Usta: siparişler ([Sipariş]), işler "
         u"([Sipariş])\n- Ausfahrt: boot (Boot)\n- Książka: regał (Regał)\n- Sipariş: usta (Usta)"_s,
         u"Boot.ausfahrten boot, Regał.książki regał, Usta.siparişler usta"_s},
        // Short names in other languages
        {u"- Rechnung: posten ([Rechnungsposten]), offen ([Rechnungsposten])\n- Rechnungsposten: rechnung (Rechnung)\n"
         u"- Pedido: lineas ([LineaPedido])\n- LineaPedido: pedido (Pedido)"_s,
         u"Rechnung.posten rechnung, Pedido.lineas pedido"_s},
    };
    for (const auto& [outline, expected] : cases) {
        const auto entities = DataModel::parseEntitiesFromRequirements(u"DATA MODELS:\n"_s + outline);
        QStringList found;
        for (const EntityDefinition& entity : entities) {
            for (const FieldDefinition& field : entity.fields) {
                // A null result means that the list stands on its own, and such a field is left
                // out of the text.
                if (const FieldDefinition* otherSide = DataModel::otherSideOf(entity, field, entities))
                    found << u"%1.%2 %3"_s.arg(entity.name, field.name, otherSide->name);
            }
        }
        EXPECT_EQ(found.join(u", ").toStdString(), expected.toStdString());
        // Pairs of a list and a single reference aren't mirrored lists, so nothing may be removed
        // from these models.
        EXPECT_EQ(DataModel::withoutMirroredLists(entities), entities);
    }
}

TEST(EntityDefinitionTest, PreservesBothSidesOfARelationWhenRenaming)
{
    // House.people and Person.house are the two sides. The plural People is given because it can't
    // be formed by adding an s.
    auto entities = DataModel::parseEntitiesFromRequirements(
        uR"({"entities": [{"name": "House", "fields": [{"name": "people", "type": "[Person]"}]},
            {"name": "Person", "pluralName": "People", "fields": [{"name": "house", "type": "House"}]}]})"_s);
    // The entities carry over from one round to the next, so each label replaces the one before,
    // and the last round returns to the first name.
    for (const QString& label : {u"Guest"_s, u"Lodger"_s, u"Person"_s}) {
        // The field people comes without its type, which has to be taken from the earlier
        // entities.
        const QString order =
            uR"({"entities": [{"name": "House", "fields": [{"name": "people"}]}, {"name": "Person", "label": "%1"}]})"_s
                .arg(label);
        entities = DataModel::parseEntitiesFromRequirements(order, {}, false, entities);
        entities = EntityDefinition::listFrom(ModelDesignSupport::toJson(entities)); // as a project stores them
        // Stops the test here if an entity got lost or was added, since the indices below rely on
        // exactly two.
        ASSERT_EQ(entities.size(), 2);
        // The list must still find Person.house, although people has less and less to do with the
        // current label.
        EXPECT_TRUE(DataModel::otherSideOf(entities[0], entities[0].fields[0], entities)) << label.toStdString();
    }
    // Back at the label Person, the plural is the one given at the start and not a newly formed
    // "Persons".
    EXPECT_EQ(entities[1].pluralName, u"People"_s);
}

TEST(EntityDefinitionTest, StoresManyToManyRelationsOnOneSide)
{
    // When two lists refer to each other, one is enough to store the relation. In the first case,
    // Category gives up tools and still has its name. In the second, tools is all that Category
    // has, so Tool gives up categories instead.
    const std::pair<QString, QString> cases[] = {
        {u"- Category: name (text), tools ([Tool])\n- Tool: categories ([Category])"_s,
         u"Category/Categories: name string; Tool/Tools: categories [Category]"_s},
        // An entity keeps its only field
        {u"- Category: tools ([Tool])\n- Tool: name (text), categories ([Category])"_s,
         u"Category/Categories: tools [Tool]; Tool/Tools: name string"_s},
    };
    for (const auto& [outline, expected] : cases) {
        const auto entities = DataModel::parseEntitiesFromRequirements(u"DATA MODELS:\n"_s + outline);
        EXPECT_EQ(summary(DataModel::withoutMirroredLists(entities)), expected);
    }
}

TEST(EntityDefinitionTest, PreservesTypesInRefinementPrompts)
{
    // Covers what could get lost on the way: a date, a long text, a list, an optional reference
    // and a number.
    const auto entities = EntityDefinition::parseFromText(
        u"DATA MODELS:\n- Author: born (date), life (long text), works ([Book])\n- Book: writer (Author, optional), pages (int)"_s);
    // The prompt has to describe the model completely, as the next reply is based on it.
    const QString prompt = ModelDesignSupport::buildModelRefinementPrompt(u"Shelf"_s, u"Books"_s, entities, u"None"_s);
    // Without this check, two empty lists would compare as equal below and the test would prove
    // nothing.
    ASSERT_EQ(entities.size(), 2);
    // Reads the model back from the part before the feedback, so nothing after that heading can be
    // taken for entities. Equality covers the long text mark too, not only what a summary shows.
    EXPECT_EQ(EntityDefinition::parseFromJSON(prompt.section(u"USER FEEDBACK"_s, 0, 0)), entities);
}
