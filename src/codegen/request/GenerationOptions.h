#pragma once

#include <optional>
#include <QStringView>

/// How an option is written in a job file, and what people and prompts call it.
struct OptionNames
{
    QStringView name;
    QStringView displayName;
};

enum class AppType { mobileApp, webApp, backendOnly, fullStack, script };
enum class MobileFramework { flutter, kotlin, reactNative, swiftUI };
enum class WebFramework { angular, plainHTML, react, svelte, vue };
enum class BackendFramework { go, java, nodeJS, python };
enum class JavaBuildTool { maven, gradle };
enum class TargetOS { macOS, linux, windows };
enum class WebTemplate { adminCrud, taskKanban, blogCms, ecommerce };
enum class DatabaseType { h2, sqlite, mysql, postgres, mongodb };
enum class ScriptLanguage { applescript, bash, c, cpp, javascript, objc, perl, powershell, python, ruby, swift };

/// Of all cases of an option, in their order.
template <typename Option> inline constexpr OptionNames optionNames[1] = {};

template <>
inline constexpr OptionNames optionNames<AppType>[] = {{u"mobileApp", u"Mobile App"},
                                                       {u"webApp", u"Web App"},
                                                       {u"backendOnly", u"Backend Only"},
                                                       {u"fullStack", u"Full Stack"},
                                                       {u"script", u"Script"}};
template <>
inline constexpr OptionNames optionNames<MobileFramework>[] = {{u"flutter", u"Flutter"},
                                                               {u"kotlin", u"Kotlin (Android)"},
                                                               {u"reactNative", u"React Native"},
                                                               {u"swiftUI", u"SwiftUI (iOS)"}};
template <>
inline constexpr OptionNames optionNames<WebFramework>[] = {{u"angular", u"Angular"},
                                                            {u"plainHTML", u"Plain HTML/CSS/JS"},
                                                            {u"react", u"React"},
                                                            {u"svelte", u"Svelte"},
                                                            {u"vue", u"Vue.js"}};
template <>
inline constexpr OptionNames optionNames<BackendFramework>[] = {{u"go", u"Go (Gin)"},
                                                                {u"java", u"Java (Spring Boot)"},
                                                                {u"nodeJS", u"Node.js (Express)"},
                                                                {u"python", u"Python (FastAPI)"}};
template <> inline constexpr OptionNames optionNames<JavaBuildTool>[] = {{u"maven", u"Maven"}, {u"gradle", u"Gradle"}};
template <>
inline constexpr OptionNames optionNames<TargetOS>[] = {
    {u"macOS", u"macOS"}, {u"linux", u"Linux"}, {u"windows", u"Windows"}};
template <>
inline constexpr OptionNames optionNames<WebTemplate>[] = {{u"adminCrud", u"Admin CRUD Panel"},
                                                           {u"taskKanban", u"Task Kanban Board"},
                                                           {u"blogCms", u"Blog CMS"},
                                                           {u"ecommerce", u"E-commerce Catalog"}};
template <>
inline constexpr OptionNames optionNames<DatabaseType>[] = {{u"h2", u"H2"},
                                                            {u"sqlite", u"SQLite"},
                                                            {u"mysql", u"MySQL"},
                                                            {u"postgres", u"PostgreSQL"},
                                                            {u"mongodb", u"MongoDB"}};
template <>
inline constexpr OptionNames optionNames<ScriptLanguage>[] = {
    {u"applescript", u"AppleScript"}, {u"bash", u"Bash"},        {u"c", u"C"},        {u"cpp", u"C++"},
    {u"javascript", u"JavaScript"},   {u"objc", u"Objective-C"}, {u"perl", u"Perl"},  {u"powershell", u"PowerShell"},
    {u"python", u"Python"},           {u"ruby", u"Ruby"},        {u"swift", u"Swift"}};

template <typename Option> constexpr QStringView displayName(Option option)
{
    return optionNames<Option>[int(option)].displayName;
}

/// As a job file writes it.
template <typename Option> constexpr QStringView caseName(Option option)
{
    return optionNames<Option>[int(option)].name;
}

/// The case with this name in a job file; nothing for any other text.
template <typename Option> std::optional<Option> optionFrom(QStringView name)
{
    for (size_t i = 0; i < std::size(optionNames<Option>); ++i) {
        if (optionNames<Option>[i].name == name)
            return Option(i);
    }
    return std::nullopt;
}
