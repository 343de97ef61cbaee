/*
 * Maps file extensions to languages and languages to display names with one table, whose row
 * numbers are the enum's values.
 */
#include "config/ProgrammingLanguage.h"

#include <iterator>
#include <QList>
#include <QString>

namespace {
struct Row
{
    QStringView name;
    // In lowercase, without dots, separated by single spaces.
    QStringView extensions;
};

/// In the order of the languages.
constexpr Row languages[] = {
    {u"JavaScript", u"js jsx mjs cjs"},
    {u"TypeScript", u"ts tsx mts cts"},
    {u"Python", u"py pyi pyw"},
    {u"Swift", u"swift"},
    {u"Java", u"java"},
    {u"Kotlin", u"kt kts"},
    {u"C#", u"cs csx"},
    {u"C++", u"cpp cc cxx hpp hh hxx mm"},
    {u"C", u"c h m"},
    {u"Go", u"go"},
    {u"Rust", u"rs"},
    {u"Ruby", u"rb"},
    {u"PHP", u"php"},
    {u"HTML", u"html htm"},
    {u"CSS", u"css scss sass less"},
    {u"SQL", u"sql"},
    {u"Shell", u"sh bash zsh fish"},
    {u"Markdown", u"md markdown"},
    {u"JSON", u"json jsonc"},
    {u"YAML", u"yaml yml"},
    {u"XML", u"xml"},
    {u"", u""},
};
// Catches a missing row, but not two swapped ones, so a new language must go to the same position
// in both places. The unknown language must stay last.
static_assert(std::size(languages) == int(ProgrammingLanguage::unknown) + 1);
} // namespace

QStringView displayName(ProgrammingLanguage language)
{
    return languages[int(language)].name;
}

ProgrammingLanguage programmingLanguageFrom(QStringView fileExtension)
{
    const QString extension = fileExtension.toString().toLower();
    // Compares whole entries, so "h" finds C and "hpp" finds C++. An extension that is passed with
    // its dot, such as ".py", matches nothing and is unknown.
    for (int i = 0; i < int(ProgrammingLanguage::unknown); ++i)
        if (languages[i].extensions.split(u' ').contains(extension))
            return ProgrammingLanguage(i);
    return ProgrammingLanguage::unknown;
}
