/*
 * Keeps one table row per language and answers two questions from it: the name of a language, and
 * the language of a file extension. The first uses the enum value as an index, and the second
 * turns an index back into an enum value. Both therefore depend on the table having the enum's
 * order and size, which is checked at compile time.
 */
#include "base/text/ProgrammingLanguage.h"

#include "base/EnumTable.h"

#include <iterator>
#include <QList>
#include <QString>

namespace {
struct Row
{
    ProgrammingLanguage language;
    QStringView name;
    // Lower case, without dots, and separated by exactly one space, because the lookup splits at
    // each space.
    QStringView extensions;
};

constexpr Row languages[] = {
    {ProgrammingLanguage::javascript, u"JavaScript", u"js jsx mjs cjs"},
    {ProgrammingLanguage::typescript, u"TypeScript", u"ts tsx mts cts"},
    {ProgrammingLanguage::python, u"Python", u"py pyi pyw"},
    {ProgrammingLanguage::swift, u"Swift", u"swift"},
    {ProgrammingLanguage::java, u"Java", u"java"},
    {ProgrammingLanguage::kotlin, u"Kotlin", u"kt kts"},
    {ProgrammingLanguage::csharp, u"C#", u"cs csx"},
    {ProgrammingLanguage::cpp, u"C++", u"cpp cc cxx hpp hh hxx mm"},
    {ProgrammingLanguage::c, u"C", u"c h m"},
    {ProgrammingLanguage::go, u"Go", u"go"},
    {ProgrammingLanguage::rust, u"Rust", u"rs"},
    {ProgrammingLanguage::ruby, u"Ruby", u"rb"},
    {ProgrammingLanguage::php, u"PHP", u"php"},
    {ProgrammingLanguage::html, u"HTML", u"html htm"},
    {ProgrammingLanguage::css, u"CSS", u"css scss sass less"},
    {ProgrammingLanguage::sql, u"SQL", u"sql"},
    {ProgrammingLanguage::shell, u"Shell", u"sh bash zsh fish"},
    {ProgrammingLanguage::markdown, u"Markdown", u"md markdown"},
    {ProgrammingLanguage::json, u"JSON", u"json jsonc"},
    {ProgrammingLanguage::yaml, u"YAML", u"yaml yml"},
    {ProgrammingLanguage::xml, u"XML", u"xml"},
    {ProgrammingLanguage::unknown, u"", u""},
};
static_assert(isInEnumOrder(languages, &Row::language));
// `unknown` must stay the last enumerator. Without this check, a forgotten row could make
// `displayName` read past the end of the table.
static_assert(std::size(languages) == int(ProgrammingLanguage::unknown) + 1);
} // namespace

QStringView displayName(ProgrammingLanguage language)
{
    return languages[int(language)].name;
}

ProgrammingLanguage programmingLanguageFrom(QStringView fileExtension)
{
    const QString extension = fileExtension.toString().toLower();
    // Whole entries are compared, so "c" doesn't find "cpp". "PY" finds Python, but ".py" with its
    // dot finds nothing.
    for (int i = 0; i < int(ProgrammingLanguage::unknown); ++i)
        if (languages[i].extensions.split(u' ').contains(extension))
            return ProgrammingLanguage(i);
    return ProgrammingLanguage::unknown;
}
