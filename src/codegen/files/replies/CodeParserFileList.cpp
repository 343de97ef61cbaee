/*
 * Picks file paths out of a model's reply, with one candidate for each line. `pathIn` strips list
 * marks and formatting, then `isPath` decides whether the remainder is a path rather than a
 * sentence, code or a line of a tree. This order matters, because `isPath` rejects the asterisks
 * and parentheses that `pathIn` removes.
 */
#include "codegen/files/replies/CodeParser.h"

#include "base/text/Text.h"

#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {
constexpr qsizetype maxListLength = 10;

/// The line without list marks, emphasis, and a description in parentheses.
QString pathIn(QString line)
{
    static const QRegularExpression listMarks(uR"(^(- )?(\* )?(• )?(\+ )?(→ )?(> )?([1-9]\d?\.\s*)?)"_s);
    static const QRegularExpression description(
        uR"(\.(dart|yaml|json|ts|js|tsx|jsx|py|go|java|rb|swift|cs|kt|svelte|vue)\K\**\s+\(.*)"_s);
    static const QRegularExpression emphasis(uR"(^__(.+)__$|^\*+|(?:\*\*)+$)"_s);
    // For "1. **`lib/a.dart`** (entry)", this drops "1. ", the backquotes, "** (entry)" and
    // finally the leading "**". Underscores go only as pairs around the whole text, so
    // `__init__.py` keeps its name.
    line = line.trimmed().remove(listMarks).remove(u'`').remove(description).replace(emphasis, u"\\1"_s);
    QStringList segments;
    // Turns "./lib//a.dart" into "lib/a.dart". Segments with two dots stay, so that `isPath` can
    // reject them.
    for (const QString& segment : line.split(u'/')) {
        if (const QString name = segment.trimmed(); !name.isEmpty() && name != u".")
            segments << name;
    }
    return segments.join(u'/');
}

// Spaces are accepted only with some of the endings: "my app/main.py" is a path, but "see
// notes.md" isn't.
bool isPath(const QString& text)
{
    static const QRegularExpression ending(
        uR"(\.(dart|yaml|json|jsx?|tsx?|py|go|java|rb|swift|kt|cs|html|css|md|sh|sql|env|example|svelte|vue|scss|sass)"
        uR"(|less|gitignore|eslintrc|prettierrc|editorconfig)$)"_s,
        QRegularExpression::CaseInsensitiveOption);
    static const QRegularExpression others[] = {
        // characters that aren't used in paths, and lines of a tree, which don't show the whole path
        QRegularExpression(uR"([*:<>|"\\,;(){}\x00-\x1F\x{2500}-\x{257F}]|^[+`]?-- )"_s),
        // paths that lead out of the folder
        QRegularExpression(uR"(^~|(^|/)\.\.(/|$))"_s),
        // a sentence
        QRegularExpression(
            uR"( (?!.*(?i)\.(dart|yaml|swift|jsx?|tsx?|py|go|java|kt|svelte|vue)$)| create | needed| require)"_s),
        // code
        QRegularExpression(uR"(^(?i)(this\.|super\.|(final|const|var|class|void|return) ))"_s),
        // files that the reply excludes, and mere examples
        QRegularExpression(
            uR"(^([Nn]o |None|Not |Don'?t|Skip|Exclude|[Dd]o not)|Some(Model|Service|View|Screen|File)|Example(Model|View))"_s),
    };
    return characterCount(text) < 100 && text.contains(ending) &&
           std::ranges::none_of(others, [&](const QRegularExpression& other) { return text.contains(other); });
}
} // namespace

QStringList CodeParser::parseFileList(const QString& reply)
{
    QStringList paths;
    for (const QString& line : reply.split(u'\n')) {
        const QString path = pathIn(line);
        // Ignores paths after the tenth, and keeps the first spelling of two that differ only in
        // case.
        if (paths.size() < maxListLength && isPath(path) && !paths.contains(path, Qt::CaseInsensitive))
            paths << path;
    }
    return paths;
}
