/*
 * Checks that JSON values survive parsing and writing unchanged, and that invalid text throws a
 * JsonError. Each sample is parsed twice, once as it is and once with a byte order mark and white
 * space around it, and is then written in both styles and compared.
 */
#include "base/Json.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

TEST(JsonTest, PreservesValuesAndTypes)
{
    struct Case
    {
        QByteArray text;
        QJsonValue::Type type;
        bool isInteger = false;
    };
    // 9007199254740993 is 2^53 + 1, which a double can't represent. It survives only if integers
    // are kept as such.
    const Case cases[] = {
        {"null", QJsonValue::Null},
        {"true", QJsonValue::Bool},
        {"0", QJsonValue::Double, true},
        {"9007199254740993", QJsonValue::Double, true},
        {"-9223372036854775808", QJsonValue::Double, true},
        {"0.1", QJsonValue::Double},
        {"1e+300", QJsonValue::Double},
        {R"("ä\n")", QJsonValue::String},
        {"[]", QJsonValue::Array},
        {R"([1,[2.5],{"a":null}])", QJsonValue::Array},
        {R"({"id":9223372036854775807})", QJsonValue::Object},
    };
    for (const Case& expected : cases) {
        for (const QByteArray& text : {expected.text, "\xEF\xBB\xBF " + expected.text + " \r\n"}) {
            const QJsonValue value = Json::parse(text);
            EXPECT_EQ(value.type(), expected.type) << text.constData();
            EXPECT_EQ(Json::isInteger(value), expected.isInteger) << text.constData();
            EXPECT_EQ(Json::compact(value), expected.text);
            EXPECT_EQ(Json::parse(Json::pretty(value)), value);
        }
    }
    EXPECT_EQ(Json::pretty(QJsonObject{{u"a"_s, 1}}), "{\n    \"a\": 1\n}\n");
}

TEST(JsonTest, RejectsInvalidJSON)
{
    // "1,2" would pass if the parser just put brackets around the text, and 1e999 is too large for
    // a double.
    for (const QByteArray text : {"", "1,2", "1],[2", "{\"a\":1", "nil", "1e999", "\"\xff\"", "{} and more"})
        EXPECT_THROW(Json::parse(text), JsonError) << text.constData();
    EXPECT_THROW(Json::parseObject("[]"), JsonError);
    try {
        // The comma is missing after the second line, which shows only when the third begins.
        Json::parse("{\n\"a\": 1\n\"comma\": false}");
    } catch (const JsonError& error) {
        EXPECT_TRUE(error.message().contains(u"line 3"_s)) << error.message().toStdString();
    }
    EXPECT_EQ(Json::parseObject("{}"), QJsonObject());
}
