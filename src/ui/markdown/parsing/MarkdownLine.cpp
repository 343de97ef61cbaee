/*
 * Looks at single lines to measure their indentation and repeated marks and to find the fences
 * around code. fenceOf() gives the opening fence, which then tells by its mark and length which
 * line closes it.
 */
#include "ui/markdown/parsing/MarkdownLine.h"

#include <algorithm>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

qsizetype MarkdownLine::indentation(QStringView line)
{
    return std::ranges::find_if_not(line, [](QChar c) { return c.isSpace(); }) - line.begin();
}

qsizetype MarkdownLine::countLeading(QStringView line, QChar mark)
{
    return std::ranges::find_if_not(line, [&](QChar c) { return c == mark; }) - line.begin();
}

bool MarkdownLine::Fence::isClosedBy(QStringView line) const
{
    const QStringView trimmed = line.trimmed();
    // Three backticks are closed by three or more, but not by "```js", as nothing may follow them.
    return trimmed.size() >= length && countLeading(trimmed, mark) == trimmed.size();
}

MarkdownLine::Fence MarkdownLine::fenceOf(QStringView line)
{
    if (!line.contains(u"```") && !line.contains(u"~~~")) // true for most lines, and faster than the pattern
        return {};
    // Backticks followed by another backtick are code within the line, as in "```x```", and open
    // nothing. "- ```js" gives start 2 and length 3.
    static const QRegularExpression fence(
        uR"(^(?:\s*+(?:(?:[-*+]|\d{1,9}[.)])\s++)?|.*?[:：]\s*+)(`{3,}+(?!.*`)|~{3,}+))"_s);
    const QRegularExpressionMatch match = fence.match(line);
    return match.hasMatch() ? Fence{match.capturedStart(1), match.capturedLength(1), match.capturedView(1)[0]}
                            : Fence();
}
