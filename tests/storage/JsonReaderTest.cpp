#include "storage/JsonReader.h"

#include <gmock/gmock.h>

TEST(JsonReaderTest, ReportsInvalidMembersByName)
{
    using Read = void (*)(const JsonReader&);
    const Read ifPresent = [](const JsonReader& read) { read.ifPresent(&JsonReader::text, u"it"); };
    const Read port = [](const JsonReader& read) { read.integer<quint16>(u"it"); };
    const Read day = [](const JsonReader& read) { read.isoDate(u"it"); };
    const Read texts = [](const JsonReader& read) { read.texts(u"it"); };
    const Read byName = [](const JsonReader& read) { read.textsByName(u"it"); };
    const Read objects = [](const JsonReader& read) { read.objects(u"it"); };
    const std::tuple<Read, const char*, const char*> cases[] = {
        {ifPresent, R"({})", ""},
        {ifPresent, R"({"it": null})", ""},
        {ifPresent, R"({"it": 1})", "it"},
        {port, R"({"it": 65535})", ""},
        {port, R"({"it": 65536})", "it"},
        {port, R"({"it": 1.5})", "it"},
        {port, R"({"it": null})", "it"},
        {day, R"({"it": "2026-01-31T09:30:00Z"})", ""},
        {day, R"({"it": "2026-01-31"})", "it"},
        {texts, R"({"it": ["a", 1]})", "it"},
        {byName, R"({"it": {"a": "b", "c": 1}})", "c"},
        {objects, R"({"it": [{}, 1]})", "it"},
    };
    for (const auto& [read, json, refused] : cases) {
        std::string problem;
        try {
            read(JsonReader(Json::parseObject(json)));
        } catch (const JsonError& error) {
            problem = error.what();
        }
        EXPECT_EQ(problem.empty(), std::string(refused).empty()) << json;
        EXPECT_THAT(problem, testing::HasSubstr(refused)) << json;
    }
}
