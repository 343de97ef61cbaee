#include "generators/mobile/ReactNativeJob.h"
#include "support/NpmPackages.h"

#include <gmock/gmock.h>

namespace {
/// The real compiler, definitions and test runner, in a project that a stand-in begins.
struct ReactNativeTypesTest : testing::Test, ReactNativeJob
{
    ReactNativeTypesTest()
    {
        const QByteArray modules = NpmPackages(u"tests/generators/mobile/slow/react-native"_s).modules().toUtf8();
        standInForNpx(
            "mkdir $3; ln -s '" + modules +
                "' $3/node_modules\n"
                R"(echo '{"extends": "@react-native/typescript-config", "compilerOptions": {"types": ["jest"]}}' >$3/tsconfig.json
                   printf "module.exports = {\n  preset: '@react-native/jest-preset',\n};\n" >$3/jest.config.js
                   echo "module.exports = { presets: ['module:@react-native/babel-preset'] };" >$3/babel.config.js)",
            "exec node_modules/.bin/\"$@\"");
    }
};
} // namespace

TEST_F(ReactNativeTypesTest, WhatTheModelCompletesPassesAfterItsRepairs)
{
    replies[5].second.replace(u"countAll"_s, u"countWeek"_s);
    replies.prepend({u"StatsScreen.tsx("_s, screen(u"StatsScreen"_s)});
    const GenerationStats stats = generate();
    EXPECT_EQ(stats.buildValidated, true) << log();
    EXPECT_EQ(stats.errorsFixed, 1) << log();
}

TEST_F(ReactNativeTypesTest, AScreenThatCrashesAsItOpensIsRepaired)
{
    replies[5].second.replace(u"AppService.countAll()"_s, u"([] as string[])[0].length"_s);
    replies.prepend({u"Cannot read properties of undefined"_s, screen(u"StatsScreen"_s)});
    const GenerationStats stats = generate();
    EXPECT_EQ(stats.buildValidated, true) << log();
    EXPECT_EQ(stats.errorsFixed, 1) << log();
}

TEST_F(ReactNativeTypesTest, FilesKeptFromAnEarlierRunDontFailTheCheck)
{
    generate();
    for (auto& [question, reply] : replies)
        reply.replace(u"countAll"_s, u"count"_s);
    EXPECT_EQ(generate().buildValidated, true) << log();
    EXPECT_THAT(text(u"HabitKeeper/src/screens/HomeScreen 2.tsx"_s), testing::HasSubstr("countAll"));

    // A screen that the app has no more
    replies[1].second.remove(u"\n- StatsScreen:\n  - Purpose: See the week"_s);
    for (auto& [question, reply] : replies)
        reply.replace(u"count()"_s, u"size()"_s).replace(u"'StatsScreen'"_s, u"'HomeScreen'"_s);
    EXPECT_EQ(generate().buildValidated, true) << log();
}

TEST_F(ReactNativeTypesTest, SkeletonsPassWhateverTheJobCallsThings)
{
    request = GenerationJob::request(Json::parseObject(R"({
        "appName": "Bob's Café", "appType": "mobileApp", "mobileFramework": "reactNative",
        "entities": [
            {"name": "image", "fields": [{"name": "due date", "type": "date"}, {"name": "class", "type": "boolean"}]},
            {"name": "Date", "fields": [{"name": "when", "type": "date"}]},
            {"name": "Partial", "fields": [{"name": "a", "type": "string"}]},
            {"name": "React", "fields": [{"name": "a", "type": "string"}]},
            {"name": "Index", "fields": [{"name": "cover", "type": "Image"}, {"name": "all", "type": "[Image]"}]}],
        "screens": [
            {"name": "my home", "purpose": "List */ them\n} all\u2028 {", "modelsUsed": ["Images", "index", "Index", "React"],
             "navigatesTo": ["View", "View", "Gone"], "uiElements": ["Image", "List", "Toggle", "*/"]},
            {"name": "ImageDetail", "modelsUsed": ["Image"], "navigatesTo": ["Edit"]}, {"name": "Edit", "modelsUsed": ["Date"]},
            {"name": "View"}, {"name": "StyleSheet"}, {"name": "Screen"}, {"name": "MyHomeScreen"}]})"));
    request.outputPath = folder.path();
    replies.clear();
    EXPECT_EQ(generate().buildValidated, true) << log();
    EXPECT_THAT(text(u"BobsCafe/App.tsx"_s), testing::HasSubstr("name=\"MyHomeScreen\""));
}
