/*
 * Checks which entities and field types are read from a design's text, and whether a written
 * schema file takes precedence over that design.
 */
#include "generators/backend/EntityFields.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

TEST(EntityFieldsTest, ReadsTablesOrBulletLists)
{
    // Table columns `id` and `created_at`, the constraints, and the table with nothing but an `id`
    // are left out. The list above the tables is ignored too. Without tables, the list itself
    // becomes "Entity", and there `id` is kept.
    const std::pair<QString, EntityFields> cases[] = {
        {uR"(- other (text)
             create table if not exists "ORDER" (id INTEGER PRIMARY KEY, "From" VARCHAR(9) NOT NULL, `age` int,
                 checked BOOL, created_at TEXT, FOREIGN KEY (age) REFERENCES x (id), UNIQUE (age, checked));
             CREATE TABLE bare (id INTEGER);)"_s,
         {{u"Order"_s, {{u"from"_s, u"string"_s}, {u"age"_s, u"number"_s}, {u"checked"_s, u"boolean"_s}}}}},
        {u"- Title (text)\n• id: integer\n- due (date)"_s,
         {{u"Entity"_s, {{u"title"_s, u"string"_s}, {u"id"_s, u"number"_s}}}}},
        {u"Nothing"_s, {}},
    };
    for (const auto& [text, fields] : cases)
        EXPECT_EQ(parseEntityFields(text), fields) << text.toStdString();
}

TEST(EntityFieldsTest, IgnoresSchemasWithoutFields)
{
    // The design's table counts while the schema file has no table of its own.
    const ProjectDesign design{.request = {}, .modelDesign = u"CREATE TABLE planned (a TEXT);"_s};
    ProjectPart part{.plan = {{u"schema.sql"_s, FileRole::schema}}, .texts = {{u"schema.sql"_s, u"-- none"_s}}};
    EXPECT_EQ(entityFields(design, part).keys(), QStringList(u"Planned"_s));
    part.texts[u"schema.sql"_s] = u"CREATE TABLE written (a TEXT);"_s;
    EXPECT_EQ(entityFields(design, part).keys(), QStringList(u"Written"_s));
}
