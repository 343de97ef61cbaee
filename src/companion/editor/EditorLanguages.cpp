/*
 * Turns the language name that an editor sends into a ProgrammingLanguage. The table is searched
 * first, and the file name counts only if that finds nothing.
 */
#include "companion/editor/EditorLanguages.h"

#include <QFileInfo>

namespace {
using enum ProgrammingLanguage;

// Several names can share one language: "scss", "sass" and "less" all give css.
constexpr std::pair<QStringView, ProgrammingLanguage> languages[] = {
    {u"javascript", javascript},
    {u"javascriptreact", javascript},
    {u"typescript", typescript},
    {u"typescriptreact", typescript},
    {u"python", python},
    {u"swift", swift},
    {u"java", java},
    {u"kotlin", kotlin},
    {u"csharp", csharp},
    {u"cpp", cpp},
    {u"objective-cpp", cpp},
    {u"c", c},
    {u"objective-c", c},
    {u"go", go},
    {u"rust", rust},
    {u"ruby", ruby},
    {u"php", php},
    {u"html", html},
    {u"css", css},
    {u"scss", css},
    {u"sass", css},
    {u"less", css},
    {u"sql", sql},
    {u"shellscript", shell},
    {u"markdown", markdown},
    {u"json", json},
    {u"jsonc", json},
    {u"yaml", yaml},
    {u"xml", xml},
};
} // namespace

ProgrammingLanguage programmingLanguage(const QString& vscodeLanguageID, const QString& fileName)
{
    for (const auto& [identifier, language] : languages) {
        // A listed name beats the suffix, so "CPP" with "a.py" gives cpp.
        if (identifier.compare(vscodeLanguageID, Qt::CaseInsensitive) == 0)
            return language;
    }
    // Only the part after the last dot counts: "a.d.ts" gives "ts".
    return programmingLanguageFrom(QFileInfo(fileName).suffix());
}
