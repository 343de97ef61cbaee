/*
 * Mends generated TypeScript with four passes that each take the scanned source and return the
 * whole text, unchanged if there is nothing to do. Positions found in the scan are used directly
 * in source.text(), so both must stay aligned character by character. A pass that makes several
 * edits therefore works from the end of the text towards its start, or scans the changed text
 * again before it looks for the next place.
 */
#include "generators/mobile/reactnative/ReactNativeRepairs.h"

#include "generators/mobile/repair/CodeSearch.h"

using namespace Qt::StringLiterals;
using CodeSearch::nameEnd;
using CodeSearch::pattern;

namespace {
// The closing quote right after the name keeps 'react-native' from counting as 'react'.
bool importsFrom(const ScannedCode& source, const QString& package)
{
    return source.contains(pattern(uR"(\b(from\s*|require\()['"]%1['"])"_s.arg(package)));
}

/// Whether the name is imported from anywhere, or declared in the file.
bool hasName(const ScannedCode& source, const QString& name)
{
    // `[^'"]*` also crosses line breaks, so a name in an import list of several lines is found,
    // but the search stops at the quoted package.
    return source.code().contains(
        pattern(uR"(^import\b[^'"]*\b%1\b|\b(const|let|function|class|interface|type)\s+%1\b)"_s.arg(name)));
}

QString fixMissingImports(const ScannedCode& source, const RepairContext&)
{
    // `React.useState` doesn't count because of the dot before it, while a bare `useState` does.
    // `</` and `/>` stand for JSX.
    static const QRegularExpression usesReact(uR"((?<!\.)\buse(State|Effect)\b|</|/>)"_s);
    QStringList imports;
    // Any import from 'react' that is already there suppresses this line, since a second one could
    // declare the same names twice.
    if (source.code().contains(usesReact) && !importsFrom(source, u"react"_s))
        imports << u"import React, { useState, useEffect } from 'react';"_s;
    if (!importsFrom(source, u"react-native"_s)) {
        QStringList components = u"View Text TouchableOpacity StyleSheet ScrollView FlatList TextInput"_s.split(u' ');
        // Drops each component that isn't used or whose name is already taken. The `<` must not
        // follow a word character, so the type argument in `useRef<FlatList>` isn't mistaken for a
        // tag.
        components.removeIf([&](const QString& name) {
            return !source.code().contains(pattern(uR"((?<!\w)<%1\b|</%1>|\b%1\.create\b)"_s.arg(name))) ||
                   hasName(source, name);
        });
        if (!components.isEmpty())
            imports << u"import { %1 } from 'react-native';"_s.arg(components.join(u", "));
    }
    return imports.isEmpty() ? source.text() : QString(imports.join(u'\n') + u"\n\n"_s + source.text());
}

/// React Native's own SafeAreaView is deprecated, and doesn't keep clear of the edges on Android.
QString replaceSafeAreaView(const ScannedCode& source, const RepairContext&)
{
    static const QRegularExpression imported =
        pattern(uR"(^import \{[^}]*?\b(SafeAreaView\b,?\s*)[^}]*\}\s*from\s*['"]react-native['"];?\n?)"_s);
    static const QRegularExpression used(u"<SafeAreaView\\b"_s);
    const QString import = u"import { SafeAreaView } from 'react-native-safe-area-context';\n"_s;
    const QList<QRegularExpressionMatch> imports = source.matches(imported);
    // Without an import to change, the new one is added only if the tag is used and nothing else
    // provides the name.
    if (imports.isEmpty())
        return source.code().contains(used) && !hasName(source, u"SafeAreaView"_s) ? import + source.text()
                                                                                   : source.text();
    const QRegularExpressionMatch& first = imports.first();
    // The insertion comes first because it lies behind the removed part, whose position stays
    // valid. Group 1 includes the comma and space: `{ View, SafeAreaView, Text }` becomes `{ View,
    // Text }`.
    return QString(source.text())
        .insert(first.capturedEnd(), import)
        .remove(first.capturedStart(1), first.capturedLength(1));
}

/// Whether every member of the object is an object itself, because StyleSheet.create accepts nothing else.
bool containsOnlyStyles(const ScannedCode& source, qsizetype brace)
{
    static const QRegularExpression style(uR"(\A\s*(\w+\s*:\s*\{|\z))"_s);
    // Steps from one comma to the next until the closing brace. `{ a: { flex: 1 }, b: 2 }` fails
    // at `b: 2`, while the empty piece after a trailing comma passes through `\z`.
    for (qsizetype at = brace; at < source.matchingBracket(brace);) {
        const qsizetype begin = at + 1;
        at = source.endOfArgument(begin);
        if (!source.code().sliced(begin, at - begin).contains(style))
            return false;
    }
    return true;
}

/// Without the call, TypeScript treats 'bold' as any string, and rejects the style.
QString wrapStyleSheet(const ScannedCode& source, const RepairContext&)
{
    static const QRegularExpression plainStyles = pattern(uR"(\bconst styles = \{)"_s);
    // `as const` is allowed on a literal but not on the result of a call, so such objects stay as
    // they are.
    static const QRegularExpression assertion(uR"(\A\s*(as|satisfies)\b)"_s);
    static const QRegularExpression namedImports = pattern(uR"(^import \{(?=[^}]*\}\s*from\s*['"]react-native['"]))"_s);
    if (source.code().contains(u"StyleSheet.create"))
        return source.text();
    QString text = source.text();
    const QList<QRegularExpressionMatch> objects = source.matches(plainStyles);
    // Goes backwards, and closes each call before opening it, because the positions belong to the
    // unchanged source.
    for (auto object = objects.rbegin(); object != objects.rend(); ++object) {
        const qsizetype open = object->capturedEnd() - 1;
        const qsizetype close = source.matchingBracket(open);
        if (close > open && containsOnlyStyles(source, open) && !source.code().mid(close + 1, 20).contains(assertion))
            text.insert(close + 1, u')').insert(open, u"StyleSheet.create("_s);
    }
    if (text == source.text() || hasName(source, u"StyleSheet"_s))
        return text;
    // The wrapping has moved the text, so the imports are looked up in a new scan. The lookahead
    // ends the match right after `{`, where the name goes.
    const QList<QRegularExpressionMatch> imports = ScannedCode(text, source.syntax()).matches(namedImports);
    return imports.isEmpty() ? text.prepend(u"import { StyleSheet } from 'react-native';\n"_s)
                             : text.insert(imports.first().capturedEnd(), u" StyleSheet,"_s);
}

/// Other files import screens and the service by name, whatever else their files export.
QString addExport(const ScannedCode& source, const RepairContext& context)
{
    const QString& code = source.code();
    const bool isImportedByName = context.file.role == FileRole::screen || context.file.role == FileRole::service;
    // "src/screens/HomeScreen.tsx" gives "HomeScreen", which is the name that other files import.
    const QString name = QRegularExpression::escape(context.file.path.section(u'/', -1).section(u'.', 0, 0));
    if (isImportedByName && !code.contains(pattern(uR"(^export\s*\{[^}]*\b%1%2)"_s.arg(name, nameEnd)))) {
        QString text = source.text();
        const QRegularExpressionMatch declared =
            pattern(uR"(^(export default )?(function|const|class) (%1)%2)"_s.arg(name, nameEnd)).match(code);
        // `export default function Home` ends up with both kinds of export: this line appends
        // `export default Home;`, and the replacement below turns the original into `export
        // function Home`. Without group 1, the replaced length is 0, so `export ` is simply
        // inserted.
        if (declared.hasCaptured(1))
            text += u"\n\nexport default %1;"_s.arg(declared.captured(3));
        if (declared.hasMatch())
            return text.replace(declared.capturedStart(), declared.capturedLength(1), u"export "_s);
    }
    // The fallback for other roles, and for files that don't declare the expected name: the first
    // top-level function is exported, but only if the file exports nothing at all.
    const qsizetype function = code.indexOf(pattern(uR"(^(async )?function )"_s));
    const bool exports = code.contains(pattern(uR"(\bexport\b|\bmodule\.exports\b)"_s));
    return function < 0 || exports ? source.text() : QString(source.text()).insert(function, u"export "_s);
}
} // namespace

const QList<RepairPass>& reactNativeRepairs()
{
    // The first pass doesn't know SafeAreaView, so the second one imports it. The third adds its
    // own StyleSheet import, because `StyleSheet.create` may not have been in the text before.
    static const QList<RepairPass> passes = {
        // <TextInput /> → import { TextInput } from 'react-native'; <TextInput />
        {u"Added missing imports"_s, fixMissingImports},
        // import { SafeAreaView } from 'react-native'; → import { SafeAreaView } from 'react-native-safe-area-context';
        {u"Replaced the deprecated SafeAreaView"_s, replaceSafeAreaView},
        // const styles = { a: { flex: 1 } }; → const styles = StyleSheet.create({ a: { flex: 1 } });
        {u"Wrapped styles in StyleSheet.create"_s, wrapStyleSheet},
        // function Home() {} → export function Home() {}
        {u"Added missing export"_s, addExport},
    };
    return passes;
}
