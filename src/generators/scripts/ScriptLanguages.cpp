/*
 * Holds one table with the file extensions, tools, options and error patterns of each script
 * language, and answers questions from it. A language's number is its position in the table, so
 * lookups work in both directions without a search key. File names are built from the app's name
 * and the extensions in the same table.
 */
#include "generators/scripts/ScriptLanguages.h"

#include <algorithm>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {
/// In the order of ScriptLanguage.
constexpr ScriptTraits languages[] = {
    {.extension = u".applescript",
     .comment = u"--",
     .tools = u"osacompile",
     .check = u"-o /dev/null",
     .compile = u"-o",
     .compiledExtension = u".scpt",
     .errorLine = u"syntax error|Expected|Can't|(?i:error.*:|:.*error)",
     .errorFile = uR"(([^\s:]+\.(?:applescript|scpt)):\d+)",
     .errorsMayPass = true},
    {.extension = u".sh",
     .comment = u"#",
     .tools = u"bash",
     .check = u"-n",
     .errorLine = u"syntax error|unexpected EOF|unexpected end of file|: line ",
     .errorFile = uR"(([^\s:]+\.sh):\s*line\s+\d+)",
     .errorsMayPass = true},
    {.extension = u".c",
     .comment = u"//",
     .tools = u"clang gcc",
     .check = u"-fsyntax-only -Wall",
     .compile = u"-o",
     .errorLine = u": error:|: warning:|undefined reference|implicit declaration",
     .errorFile = uR"(([^\s:]+\.c):\d+:\d+:)",
     .errorsMayPass = true},
    {.extension = u".cpp",
     .comment = u"//",
     .tools = u"clang++ g++",
     .check = u"-std=c++17 -fsyntax-only -Wall",
     .compile = u"-std=c++17 -o",
     .errorLine = u": error:|: warning:|undefined reference|no matching function|no member named",
     .errorFile = uR"(([^\s:]+\.cpp):\d+:\d+:)",
     .errorsMayPass = true},
    {.extension = u".js",
     .comment = u"//",
     .tools = u"node",
     .check = u"--check",
     .errorLine = uR"((?:Syntax|Reference|Type)Error|Unexpected (?:token|identifier)|is not defined|^\D.*\.js:)",
     .errorFile = uR"((\S+\.js):\d+)"},
    {.extension = u".m",
     .comment = u"//",
     .tools = u"bash",
     .check = u"-c :/generators/scripts/check/objc.sh -fsyntax-only -Wall",
     .compile = u"-c :/generators/scripts/check/objc.sh -o",
     .neededTool = u"gnustep-config",
     .errorLine = u": error:|: warning:|undefined reference|method not found|undeclared identifier",
     .errorFile = uR"(([^\s:]+\.m):\d+:\d+:)",
     .errorsMayPass = true},
    {.extension = u".pl",
     .comment = u"#",
     .tools = u"perl",
     .check = u"-c",
     .errorLine = u"syntax error|requires explicit package name|Unrecognized character|Missing right"
                  u"|Can't find string terminator| at .* line ",
     .errorFile = uR"(at\s+(\S+\.pl)\s+line\s+\d+)",
     .proof = u"syntax ok"},
    {.extension = u".ps1",
     .comment = u"#",
     .tools = u"pwsh",
     .check = u"-NoProfile -NonInteractive -Command :/generators/scripts/check/powershell.ps1",
     .errorLine = u"At line:|ParserError|ParseException|UnexpectedToken|MissingEnd(?:CurlyBrace|Parenthesis)"
                  u"|Write-Error:|^\\+.*~",
     .errorFile = uR"((?:At\s+)?([^\s:]+\.ps1))"},
    {.extension = u".py",
     .comment = u"#",
     .tools = u"python3 python",
     .check = u"-c :/generators/scripts/check/python.py",
     .errorLine = u"^File \"",
     .errorFile = u"File \"([^\"]+\\.py)\""},
    {.extension = u".rb",
     .comment = u"#",
     .tools = u"ruby",
     .check = u"-c",
     .errorLine = u"syntax error|SyntaxError|unexpected|:.*error|error.*:",
     .errorFile = uR"(([^\s:]+\.rb):\d+)",
     .proof = u"syntax ok"},
    {.extension = u".swift",
     .comment = u"//",
     .tools = u"swiftc",
     .check = u"-typecheck",
     .errorLine = u": error:|: warning:|cannot find|expected ",
     .errorFile = uR"(([^\s:]+\.swift):\d+:\d+:)",
     .errorsMayPass = true},
};

QString baseName(const CodeGenerationRequest& request)
{
    // Letters and digits of any alphabet stay, so "Größe" becomes "größe". Dots and slashes are
    // removed, so the name can't add a folder or a second extension.
    static const QRegularExpression others(uR"([^\p{L}\p{N}_])"_s);
    // Spaces have to become underscores before the other characters are removed, or the words
    // would run together.
    return request.appName.toLower().replace(u' ', u'_').remove(others);
}
} // namespace

const ScriptTraits& ScriptLanguages::traits(ScriptLanguage language)
{
    // The index isn't checked, so a new language needs its entry at the same position as in the
    // enum. The reference stays valid, because the table lasts as long as the program.
    return languages[int(language)];
}

ScriptLanguage ScriptLanguages::languageOf(const QString& path)
{
    // The comparison includes the dot and is case-sensitive. No extension in the table is the end
    // of another one, so "main.cpp" can't be taken for C, and the order of the entries doesn't
    // affect the result.
    const auto language = std::ranges::find_if(
        languages, [&](const ScriptTraits& language) { return path.endsWith(language.extension); });
    // The distance from the start of the table is the language's number, which is the reverse of
    // the lookup in traits.
    return ScriptLanguage(language - std::begin(languages));
}

QString ScriptLanguages::fileName(const CodeGenerationRequest& request)
{
    return baseName(request) + traits(request.scriptLanguage).extension.toString();
}

QString ScriptLanguages::compiledName(const CodeGenerationRequest& request)
{
    const ScriptTraits& language = traits(request.scriptLanguage);
    // Whether a language is compiled depends only on its `compile` options. C has those but no
    // compiled extension, so "Disk Report" gives "disk_report", while AppleScript gives
    // "disk_report.scpt". Bash has no such options and gives an empty name.
    return language.compile.isEmpty() ? QString() : baseName(request) + language.compiledExtension.toString();
}
