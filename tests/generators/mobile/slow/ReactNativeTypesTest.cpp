/*
 * Generates React Native apps and validates them with the real TypeScript compiler and Jest. The
 * fixture replaces npx by a script that links installed packages into each new project, so that
 * generate() can run its usual commands. Tests then change the prepared replies or the request,
 * call generate(), and look at its statistics. Two of them also write a Jest test into the
 * finished project and run it, to examine behaviour that types can't show.
 */
#include "base/process/Process.h"
#include "generators/HardNames.h"
#include "generators/mobile/ReactNativeJob.h"
#include "support/NpmPackages.h"

#include <gmock/gmock.h>

namespace {
/// Uses the real compiler, type definitions, and test runner. A script creates the project.
struct ReactNativeTypesTest : testing::Test, ReactNativeJob
{
    ReactNativeTypesTest()
    {
        // The packages are installed once in this folder and shared by the projects of all tests.
        const QByteArray modules = NpmPackages(u"tests/generators/mobile/slow/react-native"_s).modules().toUtf8();
        // The first script stands in for the creation of a project in the folder $3: it links the
        // packages and writes the settings for TypeScript, Jest, and Babel. The second runs other
        // tools from the project, so the arguments "tsc --noEmit" start node_modules/.bin/tsc with
        // --noEmit.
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

TEST_F(ReactNativeTypesTest, PassesTypeChecksAfterRepairs)
{
    // The changed call causes a type error. This has to precede the next line, which moves each
    // reply by one index.
    replies[5].second.replace(u"countAll"_s, u"countWeek"_s);
    // The new pair answers a question that contains the position of a compiler error, such as
    // "StatsScreen.tsx(12,5)", with a correct screen.
    replies.prepend({u"StatsScreen.tsx("_s, screen(u"StatsScreen"_s)});
    const GenerationStats stats = generate();
    EXPECT_EQ(stats.buildValidated, true) << log();
    EXPECT_EQ(stats.errorsFixed, 1) << log();
}

TEST_F(ReactNativeTypesTest, ReadsOldRecordsAndLocalNumbers)
{
    // The fields cover text, a number, a date, and an optional date, which the stored records
    // below leave out or fill in different ways.
    replies[0].second = u"DATA MODELS:\n- Habit: title (string), goal (number), since (date), last (date, optional)"_s;
    generate();
    const QString project = folder.filePath(u"HabitKeeper"_s);
    // Record 1 has no goal or since, so they get defaults, while its unknown field "removed" is
    // kept. Record 2 has complete dates in UTC. Record 3 has a date without a time zone, which
    // must be read and saved as local midnight. The test of days rejects 30 February, other
    // formats, and trailing text. The test of numbers expects "1,250" to be 1250 in English and
    // 1.25 in German, while "1,5" is 1.5 in both.
    writeFile(project + u"/__tests__/stored.test.ts"_s, R"(
import AsyncStorage from '@react-native-async-storage/async-storage';
import { toDate, toDateText, toNumber, toText } from '../src/services/numbers';
import { Records } from '../src/services/Records';
import { createHabit } from '../src/types';

test('records', async () => {
  const habits = new Records('Habit', createHabit);
  const kept = { id: '2', title: 'Read', goal: 1250, since: new Date(0), last: new Date(1) };
  const stored = { ...kept, since: { $date: kept.since }, last: { $date: kept.last } };
  await AsyncStorage.setItem('Habit', JSON.stringify([
    { id: '1', title: 'Run', removed: 5, last: { $date: null } }, stored, { ...stored, id: '3', since: { $date: '2026-12-26T00:00:00.000' } },
  ]));
  await Records.load();
  expect(habits.getAll()).toEqual([
    { id: '1', title: 'Run', removed: 5, goal: 0, since: expect.any(Date) }, kept, { ...kept, id: '3', since: new Date(2026, 11, 26) },
  ]);
  expect(await AsyncStorage.getItem('Habit')).toContain('"since":{"$date":"2026-12-26T00:00:00.000"}');
  expect(await AsyncStorage.getItem('Habit')).toContain('"removed":5');
  expect(habits.find('1')?.goal).toBe(0);
  expect(habits.find(createHabit().id)).toBeUndefined();
});

test('days', () => {
  const day = toDate(' 2026-12-26')!;
  expect([day.getDate(), day.getHours(), toDateText(day)]).toEqual([26, 0, '2026-12-26']);
  expect(['2026-02-30', '26.12.2026', '2026-12-26x', ''].map(toDate)).toEqual([undefined, undefined, undefined, undefined]);
  expect(toDateText(undefined)).toBe('');
});

test('numbers', () => {
  for (const value of [1250, 1250.5, 1.255, 0.125, undefined]) {
    expect(toNumber(toText(value))).toBe(value);
  }
  const isGerman = (1.5).toLocaleString() === '1,5';
  expect(['1,250', '1.250', '1,5', '1.5', '0,125', '12 pieces'].map(toNumber)).toEqual([
    isGerman ? 1.25 : 1250, isGerman ? 1250 : 1.25, 1.5, 1.5, 0.125, undefined,
  ]);
  console.log(isGerman);
});
)");
    for (const auto& [language, isGerman] : {std::pair(u"en_US.UTF-8"_s, "false"), {u"de_DE.UTF-8"_s, "true"}}) {
        // Los Angeles is behind UTC, so a date that is wrongly read as UTC would fall on the
        // previous day, 25 instead of 26 December.
        const ProcessResult jest = await(runProcess({u"node_modules/.bin/jest"_s,
                                                     {u"--no-color"_s, u"__tests__/stored.test.ts"_s},
                                                     project,
                                                     {{u"LC_ALL"_s, language}, {u"TZ"_s, u"America/Los_Angeles"_s}}},
                                                    {.mergesErrors = true}));
        EXPECT_TRUE(jest.succeeded()) << jest.output.toStdString();
        // The test prints whether numbers are formatted in German. This proves that the language
        // has taken effect, as otherwise both runs could check the same locale.
        EXPECT_THAT(jest.output.toStdString(), testing::HasSubstr(isGerman));
    }
}

TEST_F(ReactNativeTypesTest, RefreshesDatesOvernight)
{
    // The text with the day is memoized and depends only on habitList. It stays outdated after
    // midnight unless the list is replaced, even by one with the same contents.
    replies[4].second = uR"(```tsx
import { useFocusEffect } from '@react-navigation/native';
import React, { useCallback, useMemo, useState } from 'react';
import { Text, TextInput, View } from 'react-native';
import { AppService } from '../services/AppService';

export function HomeScreen(): React.JSX.Element {
  const [habitList, setHabitList] = useState(() => AppService.getAllHabits());
  const [note, setNote] = useState('');
  useFocusEffect(useCallback(() => setHabitList(AppService.getAllHabits()), []));
  const due = useMemo(() => `${habitList.length} due on day ${new Date().getDate()}`, [habitList]);
  return <View><Text>{due}</Text><TextInput value={note} onChangeText={setNote} /></View>;
}
```)"_s;
    generate();
    const QString project = folder.filePath(u"HabitKeeper"_s);
    // The timeout of zero lets the app finish its loading before the clock is faked. The test then
    // moves the clock by a day and calls the listeners of the mocked AppState, as if the app
    // returned to the foreground. The text must show the new day, and the input must keep the
    // half-written note, which it would lose if the screen were created anew.
    writeFile(project + u"/__tests__/night.test.tsx"_s, R"(
import React from 'react';
import { AppState, Text, TextInput } from 'react-native';
import { act, create, ReactTestRenderer } from 'react-test-renderer';
import App from '../App';

jest.mock('react-native-safe-area-context', () => jest.requireActual('react-native-safe-area-context/jest/mock').default);

test('a night', async () => {
  let app!: ReactTestRenderer;
  await act(async () => {
    app = create(<App />);
    await new Promise<void>(resolve => setTimeout(() => resolve(), 0));
  });
  act(() => app.root.findByType(TextInput).props.onChangeText('half a note'));
  const tomorrow = new Date(Date.now() + 24 * 3600e3);
  jest.useFakeTimers({ now: tomorrow });
  act(() => jest.mocked(AppState.addEventListener).mock.calls.forEach(([, listener]) => listener('active')));
  expect(app.root.findAllByType(Text).map(text => text.props.children)).toContain(`0 due on day ${tomorrow.getDate()}`);
  expect(app.root.findByType(TextInput).props.value).toBe('half a note');
  act(() => app.unmount());
}, 60_000);
)");
    const ProcessResult jest =
        await(runProcess({u"node_modules/.bin/jest"_s, {u"--no-color"_s, u"__tests__/night.test.tsx"_s}, project},
                         {.mergesErrors = true}));
    EXPECT_TRUE(jest.succeeded()) << jest.output.toStdString();
}

TEST_F(ReactNativeTypesTest, RepairsScreensThatCrashWhenOpened)
{
    // For the compiler, an element of a string array is a string, so this passes the type check.
    // At runtime the element is undefined and reading its length throws, which only a test that
    // renders the screen can notice.
    replies[5].second.replace(u"AppService.countAll()"_s, u"([] as string[])[0].length"_s);
    // The question is the beginning of the runtime error's message, so this reply is for the crash
    // and not for a type error.
    replies.prepend({u"Cannot read properties of undefined"_s, screen(u"StatsScreen"_s)});
    const GenerationStats stats = generate();
    EXPECT_EQ(stats.buildValidated, true) << log();
    EXPECT_EQ(stats.errorsFixed, 1) << log();
}

TEST_F(ReactNativeTypesTest, IgnoresErrorsInOldFiles)
{
    // The first run creates the files that the second one finds in the same folder.
    generate();
    // The new service has count() instead of countAll(). The old screen, kept with the suffix
    // .old, still calls the removed method, and that mustn't fail the build.
    for (auto& [question, reply] : replies)
        reply.replace(u"countAll"_s, u"count"_s);
    EXPECT_EQ(generate().buildValidated, true) << log();
    EXPECT_THAT(text(u"HabitKeeper/src/screens/HomeScreen.tsx.old"_s), testing::HasSubstr("countAll"));

    // A screen that the app no longer has
    replies[1].second.remove(u"\n- StatsScreen:\n  - Purpose: See the week"_s);
    // The links to the removed screen now lead to HomeScreen. The new name of the method makes
    // sure that a remaining file that calls count() would cause a type error.
    for (auto& [question, reply] : replies)
        reply.replace(u"count()"_s, u"size()"_s).replace(u"'StatsScreen'"_s, u"'HomeScreen'"_s);
    EXPECT_EQ(generate().buildValidated, true) << log();
}

TEST_F(ReactNativeTypesTest, SupportsNamesInEveryAlphabet)
{
    HardNames::giveTo(request);
    // Without replies, the app consists of skeletons, so the names are tested in code that no
    // model has written.
    replies.clear();
    EXPECT_EQ(generate().buildValidated, true) << log();
}

TEST_F(ReactNativeTypesTest, SkeletonsSupportUnusualNames)
{
    // Date, Partial, and React are names that TypeScript code already uses, and Image, View, and
    // StyleSheet come from React Native. The purpose contains the end of a comment and U+2028,
    // which ends a line in JavaScript. The screen "my home" competes with MyHomeScreen for one
    // name, "View" is a repeated target, and "Gone" doesn't exist.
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
    // The new request has replaced the one of the fixture, so it needs the output folder again.
    request.outputPath = folder.path();
    replies.clear();
    EXPECT_EQ(generate().buildValidated, true) << log();
    EXPECT_THAT(text(u"BobsCafe/App.tsx"_s), testing::HasSubstr("name=\"MyHomeScreen\""));
}
