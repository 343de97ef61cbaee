#include "ai/ReplyGap.h"

#include "base/text/Words.h"

#include <algorithm>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {
/// Matches the beginning of a comment line in most languages.
const QRegularExpression& commentStart()
{
    static const QRegularExpression line(
        uR"(^(?:#+(?:\s|\.)|//|/\*|\*(?:\s|/|$)|--\s|<!--|%+\s|;+\s|\{/\*|"""|'''))"_s);
    return line;
}

bool isCommentLine(const QString& line)
{
    return line.contains(commentStart());
}

QStringList linesIn(const QString& text)
{
    QStringList lines;
    for (const QString& line : text.split(u'\n'))
        lines << line.trimmed();
    lines.removeAll({});
    return lines;
}

/// Whether a comment replaces several lines of the original code.
bool replacesLines(const QStringList& lines, const QStringList& original)
{
    static const QRegularExpression ellipsis(uR"(\.\.\.|…)"_s);
    const QString text = lines.join(u'\n');
    QList<bool> isLost;
    for (const QString& line : original)
        isLost << (!isCommentLine(line) && !text.contains(line)); // a line that became a comment isn't lost
    const auto countLost = [&](qsizetype begin, qsizetype end) {
        return std::count(isLost.cbegin() + begin, isLost.cbegin() + end, true);
    };
    // If the reply has only comments, the user may have wanted to turn the code into comments.
    const bool hasCode = !std::ranges::all_of(lines, isCommentLine);
    qsizetype nextOriginalLine = 0; // the line in the original after the last line that both have in common
    for (qsizetype i = 0; i < lines.size(); ++i) {
        const QString& line = lines[i];
        if (const qsizetype matchingLine = original.indexOf(line, nextOriginalLine); matchingLine >= 0) {
            nextOriginalLine = matchingLine + 1;
            continue;
        }
        const bool isEllipsis = line == u"..." || line == u"…";
        if (original.contains(line) || !(isEllipsis || isCommentLine(line)))
            continue;
        const qsizetype nextMatch =
            i + 1 < lines.size() ? original.indexOf(lines[i + 1], nextOriginalLine) : original.size();
        const bool hasEllipsis = isEllipsis || line.contains(ellipsis);
        if (countLost(nextOriginalLine, nextMatch < 0 || hasEllipsis ? original.size() : nextMatch) >= 2 &&
            (hasEllipsis || (hasCode && nextMatch >= 0)))
            return true;
    }
    return false;
}

/// Whether the model returned only the docstring that it was supposed to add.
bool isOnlyDocstring(const QString& text, const QStringList& original)
{
    static const QRegularExpression docstrings(uR"("""[\s\S]*?"""|'''[\s\S]*?'''|/\*\*[\s\S]*?\*/)"_s);
    const auto isInText = [&](const QString& line) {
        return text.contains(line);
    }; // the line may have become a comment
    return linesIn(QString(text).remove(docstrings)).isEmpty() && !std::ranges::all_of(original, isCommentLine) &&
           std::ranges::none_of(original, isInText);
}
} // namespace

bool hasGap(const QString& text, const QString& original, const QString& context, bool isCode)
{
    if (isCode) {
        const QStringList originalLines = linesIn(original);
        QStringList lines = linesIn(text);
        const QStringList requestedWords = wordsIn(context);
        const auto wasRequested = [&](const QString& line) {
            const QStringList words = wordsIn(line, 4); // "TODO: implement"
            return isCommentLine(line) && !words.isEmpty() && requestedWords.contains(words.first());
        };
        lines.removeIf(wasRequested);
        return originalLines.size() > 1 && !lines.isEmpty() &&
               (replacesLines(lines, originalLines) || isOnlyDocstring(lines.join(u'\n'), originalLines));
    }
    // "Dear Tom, ...", not "Something is coming..."
    static const QRegularExpression trailingEllipsis(uR"((?<!\S)(?:\.\.\.|…)\s*(?:\n|$))"_s);
    constexpr qsizetype sentence = 40;
    return original.size() > sentence && text.size() * 2 < original.size() && text.contains(trailingEllipsis) &&
           !original.contains(trailingEllipsis);
}
