/*
 * Passes short pieces of TSX through the React Native repairs, as if each were the screen file
 * Home.tsx, and compares the results.
 */
#include "generators/mobile/reactnative/ReactNativeRepairs.h"

#include "RepairCases.h"

using namespace Qt::StringLiterals;

TEST(ReactNativeRepairsTest, FixesMistakesAndLeavesCorrectCodeUnchanged)
{
    const std::string react = "import React, { useState, useEffect } from 'react';\n";
    // The comment mentions View and StyleSheet.create, but only TextInput is really used, so only
    // that may be imported.
    const std::string input = "export const Home = () => <TextInput />; // <View> StyleSheet.create";
    // An entry with two texts gives input and expected output, and one with a single text must
    // stay unchanged. For example, `{ color: 'red' }` isn't a set of named styles, so it isn't
    // wrapped in StyleSheet.create. The function named after the file is exported even if another
    // comes first. Without such a function, the first one is exported, so `a` rather than `b`.
    expectRepairs(
        reactNativeRepairs(), Syntax::tsx, {{}, {u"src/screens/Home.tsx"_s, FileRole::screen}},
        {{input, react + "import { TextInput } from 'react-native';\n\n" + input},
         {"import React from \"react\";\nimport { TextInput } from \"react-native\";\n" + input},
         {react + "import { TextInput } from './mine';\n" + input},
         {"export const Home: Array<Text> = ['<View />', 'const styles = {'];"},
         {"import { View } from 'react-native';\nconst styles = { a: { b: '}' }, };",
          "import { StyleSheet, View } from 'react-native';\nconst styles = StyleSheet.create({ a: { b: '}' }, });"},
         {react + "import { SafeAreaView, Text } from 'react-native';\nexport const A = () => <SafeAreaView />;",
          react + "import { Text } from 'react-native';\n"
                  "import { SafeAreaView } from 'react-native-safe-area-context';\n"
                  "export const A = () => <SafeAreaView />;"},
         {"const styles = { color: 'red' };"},
         {"const styles = { a: { flex: 1 } } as const;"},
         {"// a function that helps\nfunction help() {}\nfunction Home() {}",
          "// a function that helps\nfunction help() {}\nexport function Home() {}"},
         {"export default function Home() {}", "export function Home() {}\n\nexport default Home;"},
         {"function Home() {}\nexport { Home };"},
         {"async function a() {}\nfunction b() {}", "export async function a() {}\nfunction b() {}"}});
}
