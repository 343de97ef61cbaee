#include "codegen/EntityDefinition.h"

#include "base/Json.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

namespace {
/// "Task/Tasks: title string, done? boolean; …"
QString read(const QByteArray& json)
{
    QStringList entities;
    for (const EntityDefinition& entity : EntityDefinition::listFrom(Json::parse(json).toArray())) {
        QStringList fields;
        for (const FieldDefinition& field : entity.fields)
            fields << field.name + (field.isRequired ? u" "_s : u"? "_s) + field.type.jsType();
        entities << u"%1/%2: %3"_s.arg(entity.name, entity.pluralName, fields.join(u", "));
    }
    return entities.join(u"; ");
}
} // namespace

TEST(EntityDefinitionTest, ReadsEntitiesAsModelsDescribeThem)
{
    const struct
    {
        QByteArray json;
        QString expected;
    } cases[] = {
        {R"([{"name": "task", "fields": [{"name": "ID", "type": "number"}, {"name": "title", "type": "string"},
             {"name": "isOpen", "type": "text", "required": false}, {"name": "weight", "type": "string"},
             {"name": "notes", "type": "uuid", "required": 0}]}])",
         u"Task/Tasks: title string, isOpen? boolean, weight number, notes? string"_s},
        {R"([{"name": "Person", "pluralName": " People ", "fields": [{"name": "born", "type": "date"},
             {"name": "friends", "type": "[Person]"}, {"name": "boss", "type": "entity:Person"}]}])",
         u"Person/People: born string, friends Person[], boss number"_s},
        // References by name
        {R"([{"name": "Author", "fields": [{"name": "books", "type": "string"}, {"name": "tags", "type": "list"}]},
             {"name": "Book", "fields": [{"name": "author", "type": "string"}, {"name": "coAuthors", "type": "array"}]}])",
         u"Author/Authors: books Book[], tags Book[]; Book/Books: author number, coAuthors Author[]"_s},
        {R"([{"name": "Author", "fields": [{"name": "tags", "type": "list"}]}])", u"Author/Authors: tags string"_s},
        // Left out
        {R"([{"fields": [{"name": "a", "type": "string"}]}, {"name": "Empty", "fields": []}, {"name": "None"},
             {"name": "Stray", "fields": [{"name": "a", "type": "string"}, 5]}])",
         u""_s},
    };
    for (const auto& [json, expected] : cases)
        EXPECT_EQ(read(json), expected) << json.constData();
}
