/*
 * Learns from the app in use and the text on the screen which apps the user works with, and which
 * programming languages. The app's identifier is looked up in tables of known apps, and in
 * editors, the text is searched for signs of code. `recordObservation` combines both: an app
 * becomes a habit when its count reaches three, while a recognized language is saved at each
 * observation.
 */
#include "memory/extractors/ScreenContextMemoryExtractor.h"

#include "memory/extractors/UseCounter.h"
#include "memory/UserMemoryMaintenance.h"

#include <QRegularExpression>
#include <span>

using namespace Qt::StringLiterals;
using UserMemoryMaintenance::saveWithDedup;

namespace {
// The identifier only has to begin with the prefix, so "com.jetbrains" covers every app whose
// identifier starts that way. If two rows of a table match, the first one wins.
struct DescribedApplication
{
    QStringView identifierPrefix;
    QStringView description;
};

constexpr DescribedApplication codeEditors[] = {
    {u"com.apple.dt.Xcode", u"Xcode"},
    {u"com.microsoft.VSCode", u"VS Code"},
    {u"com.sublimetext", u"Sublime Text"},
    {u"com.jetbrains", u"JetBrains IDE"},
    {u"com.todesktop.230313mzl4w4u92", u"Cursor"},
};

constexpr DescribedApplication productivityApps[] = {
    {u"com.apple.mail", u"Apple Mail for email"},
    {u"com.google.Chrome", u"Chrome for browsing"},
    {u"com.apple.Safari", u"Safari for browsing"},
    {u"com.tinyspeck.slackmacgap", u"Slack for team communication"},
    {u"com.microsoft.teams", u"Microsoft Teams for communication"},
    {u"com.figma.Desktop", u"Figma for design"},
    {u"com.apple.Terminal", u"Terminal"},
    {u"com.googlecode.iterm2", u"iTerm for terminal"},
};

struct Language
{
    QStringView name;
    std::initializer_list<QStringView> indicators;
};

/// The first language with three of its indicators in the text wins.
const Language languages[] = {
    {u"Swift",
     {u"import Foundation", u"import UIKit", u"import SwiftUI", u"func ", u"var ", u"let ", u"struct ", u"class ",
      u"protocol ", u"@objc", u"guard let"}},
    {u"Python", {u"import ", u"def ", u"class ", u"self.", u"print(", u"__init__", u"elif ", u"lambda "}},
    {u"JavaScript", {u"const ", u"function ", u"=>", u"require(", u"module.exports", u"async ", u"await "}},
    {u"TypeScript", {u"interface ", u": string", u": number", u": boolean", u"import {", u"export "}},
    {u"Rust", {u"fn ", u"let mut ", u"impl ", u"pub fn", u"use std::", u"&self"}},
    {u"Go", {u"func ", u"package ", u"import (", u"fmt.", u"err != nil"}},
};

std::optional<QString> descriptionIn(std::span<const DescribedApplication> table, const Application& application)
{
    const auto found = std::ranges::find_if(table, [&](const DescribedApplication& row) {
        return application.bundleIdentifier.startsWith(row.identifierPrefix);
    });
    return found == table.end() ? std::nullopt : std::optional(found->description.toString());
}

bool isEditor(const Application& application)
{
    // Either is enough: the kind of the app, or a row in the table.
    return application.kind == ApplicationKind::editor || descriptionIn(codeEditors, application);
}

// Code comes first, then the table of known apps, then the kind of the app. An editor that shows
// no code usually ends at the last line, as an app that is frequently used.
QString habitOf(const Application& application, bool showsCode)
{
    if (showsCode)
        return u"Uses %1 for development"_s.arg(descriptionIn(codeEditors, application).value_or(application.name));
    if (const std::optional<QString> description = descriptionIn(productivityApps, application))
        return u"Uses "_s + *description;
    if (application.kind == ApplicationKind::mail)
        return u"Uses %1 for email"_s.arg(application.name);
    return u"Frequently uses "_s + application.name;
}

const Language* languageIn(const QString& text)
{
    // Counts different indicators, not how often each occurs, and respects case. A Go file with
    // "package ", "func " and "fmt." has only one of Swift's indicators, "func ", so the search
    // goes on to Go. Rows share some indicators, so their order matters.
    const auto found = std::ranges::find_if(languages, [&](const Language& language) {
        return std::ranges::count_if(language.indicators,
                                     [&](QStringView indicator) { return text.contains(indicator); }) >= 3;
    });
    // Points into the static table, so it stays valid.
    return found == std::end(languages) ? nullptr : found;
}

/// People also write letters in code editors. In most languages that aren't listed above, lines of code end like this.
bool hasLinesOfCode(const QString& text)
{
    // Spaces after the last character are allowed. "if (x) {", "y = 1;" and "}" on three lines are
    // just enough.
    static const QRegularExpression end(uR"([;{}]\h*$)"_s, QRegularExpression::MultilineOption);
    return text.count(end) >= 3;
}
} // namespace

void ScreenContextMemoryExtractor::recordObservation(const Application& application, const QString& text)
{
    if (!UserMemoryMaintenance::canLearn())
        return;
    // Only editors are searched, so code on a web page doesn't count as the user's own work.
    const Language* const language = isEditor(application) ? languageIn(text) : nullptr;
    const bool showsCode = language || (isEditor(application) && hasLinesOfCode(text));
    // An editor has two counts, one with code and one without. Each can lead to its own habit.
    const QString counterKey = application.bundleIdentifier + (showsCode ? u"|code"_s : QString());
    if (countUse(u"userMemory.screenContextAppCounters"_s, counterKey) == 3)
        saveWithDedup(habitOf(application, showsCode), MemoryCategory::workflow);
    // Not counted first: `saveWithDedup` strengthens the known fact each time, so its confidence
    // grows with every observation up to the limit.
    if (language)
        saveWithDedup(u"Works with %1 in %2"_s.arg(language->name, application.name), MemoryCategory::techStack,
                      u"code"_s);
}
