/*
 * Defines the choices that a request can hold, with two texts for each case. Every enum here has
 * its own table, a specialization of `optionNames`, in which a case's number is its index.
 * `displayName` and `caseName` use that index directly, while `optionFrom` goes the other way and
 * searches the table for a name. An enum and its table therefore have to change together.
 */
#pragma once

#include "base/EnumTable.h"

#include <optional>
#include <QStringView>

/// An option's name in job files, and its name for people and prompts.
struct OptionNames
{
    // Both are views that own no text. The tables fill them with string literals, which live as
    // long as the program.
    QStringView name;
    QStringView displayName;
};

// The numbers of these cases serve as table indexes, so they must start at 0 and have no gaps.
// Don't give a case a value of its own.
enum class AppType { mobileApp, webApp, backendOnly, fullStack, script };
enum class MobileFramework { flutter, kotlin, reactNative, swiftUI };
enum class WebFramework { angular, plainHTML, react, svelte, vue };
enum class BackendFramework { go, java, nodeJS, python };
// This also describes imported projects, where it decides between pom.xml and build.gradle.
enum class JavaBuildTool { maven, gradle };
enum class TargetOS { macOS, linux, windows };
enum class WebTemplate { adminCrud, taskKanban, blogCms, ecommerce };
enum class DatabaseType { h2, sqlite, mysql, postgres, mongodb };
// The code that finds a language in a request walks this enum's table and casts each index back to
// a case, so a new language is recognised there as soon as it has an entry.
enum class ScriptLanguage { applescript, bash, c, cpp, javascript, objc, perl, powershell, python, ruby, swift };

/// The names of an option's cases, in the order of the enum.
template <typename Option> inline constexpr std::array<OptionNames, 0> optionNames = {};

// An option without such a specialization gets the empty table above, in which `optionFrom` finds
// nothing.
template <>
inline constexpr auto optionNames<AppType> = enumTable<AppType, OptionNames>({
    {AppType::mobileApp, {u"mobileApp", u"Mobile App"}},
    {AppType::webApp, {u"webApp", u"Web App"}},
    {AppType::backendOnly, {u"backendOnly", u"Backend Only"}},
    {AppType::fullStack, {u"fullStack", u"Full Stack"}},
    {AppType::script, {u"script", u"Script"}},
});
template <>
inline constexpr auto optionNames<MobileFramework> = enumTable<MobileFramework, OptionNames>({
    {MobileFramework::flutter, {u"flutter", u"Flutter"}},
    {MobileFramework::kotlin, {u"kotlin", u"Kotlin (Android)"}},
    {MobileFramework::reactNative, {u"reactNative", u"React Native"}},
    {MobileFramework::swiftUI, {u"swiftUI", u"SwiftUI (iOS)"}},
});
template <>
inline constexpr auto optionNames<WebFramework> = enumTable<WebFramework, OptionNames>({
    {WebFramework::angular, {u"angular", u"Angular"}},
    {WebFramework::plainHTML, {u"plainHTML", u"Plain HTML/CSS/JS"}},
    {WebFramework::react, {u"react", u"React"}},
    {WebFramework::svelte, {u"svelte", u"Svelte"}},
    {WebFramework::vue, {u"vue", u"Vue.js"}},
});
// A job file says "go", while people and prompts see "Go (Gin)", which also names the library to
// use.
template <>
inline constexpr auto optionNames<BackendFramework> = enumTable<BackendFramework, OptionNames>({
    {BackendFramework::go, {u"go", u"Go (Gin)"}},
    {BackendFramework::java, {u"java", u"Java (Spring Boot)"}},
    {BackendFramework::nodeJS, {u"nodeJS", u"Node.js (Express)"}},
    {BackendFramework::python, {u"python", u"Python (FastAPI)"}},
});
// The display name also ends the summary of an imported Spring project.
template <>
inline constexpr auto optionNames<JavaBuildTool> = enumTable<JavaBuildTool, OptionNames>({
    {JavaBuildTool::maven, {u"maven", u"Maven"}},
    {JavaBuildTool::gradle, {u"gradle", u"Gradle"}},
});
template <>
inline constexpr auto optionNames<TargetOS> = enumTable<TargetOS, OptionNames>({
    {TargetOS::macOS, {u"macOS", u"macOS"}},
    {TargetOS::linux, {u"linux", u"Linux"}},
    {TargetOS::windows, {u"windows", u"Windows"}},
});
template <>
inline constexpr auto optionNames<WebTemplate> = enumTable<WebTemplate, OptionNames>({
    {WebTemplate::adminCrud, {u"adminCrud", u"Admin CRUD Panel"}},
    {WebTemplate::taskKanban, {u"taskKanban", u"Task Kanban Board"}},
    {WebTemplate::blogCms, {u"blogCms", u"Blog CMS"}},
    {WebTemplate::ecommerce, {u"ecommerce", u"E-commerce Catalog"}},
});
template <>
inline constexpr auto optionNames<DatabaseType> = enumTable<DatabaseType, OptionNames>({
    {DatabaseType::h2, {u"h2", u"H2"}},
    {DatabaseType::sqlite, {u"sqlite", u"SQLite"}},
    {DatabaseType::mysql, {u"mysql", u"MySQL"}},
    {DatabaseType::postgres, {u"postgres", u"PostgreSQL"}},
    {DatabaseType::mongodb, {u"mongodb", u"MongoDB"}},
});
// The display names are also what requests are searched for, in lowercase. "C++" is found as
// "c++", but the case name "cpp" isn't looked for.
template <>
inline constexpr auto optionNames<ScriptLanguage> = enumTable<ScriptLanguage, OptionNames>({
    {ScriptLanguage::applescript, {u"applescript", u"AppleScript"}},
    {ScriptLanguage::bash, {u"bash", u"Bash"}},
    {ScriptLanguage::c, {u"c", u"C"}},
    {ScriptLanguage::cpp, {u"cpp", u"C++"}},
    {ScriptLanguage::javascript, {u"javascript", u"JavaScript"}},
    {ScriptLanguage::objc, {u"objc", u"Objective-C"}},
    {ScriptLanguage::perl, {u"perl", u"Perl"}},
    {ScriptLanguage::powershell, {u"powershell", u"PowerShell"}},
    {ScriptLanguage::python, {u"python", u"Python"}},
    {ScriptLanguage::ruby, {u"ruby", u"Ruby"}},
    {ScriptLanguage::swift, {u"swift", u"Swift"}},
});

template <typename Option> constexpr QStringView displayName(Option option)
{
    // The index isn't checked, so the option must be a real case. `ScriptLanguage::cpp` is number
    // 3, and entry 3 holds "C++".
    return optionNames<Option>[int(option)].displayName;
}

/// The option's name in a job file.
template <typename Option> constexpr QStringView caseName(Option option)
{
    return optionNames<Option>[int(option)].name;
}

/// The case with this name in a job file. Empty if there is none.
template <typename Option> std::optional<Option> optionFrom(QStringView name)
{
    // The comparison is exact and respects case: "gradle" is found at index 1 and becomes
    // `JavaBuildTool::gradle`, but "Gradle" gives nothing.
    for (size_t i = 0; i < std::size(optionNames<Option>); ++i) {
        if (optionNames<Option>[i].name == name)
            return Option(i);
    }
    return std::nullopt;
}
