#include "ui/markdown/parsing/MarkdownLine.h"

#include <algorithm>
#include <numeric>
#include <QString>

using namespace Qt::StringLiterals;

namespace {

/// With a tab stop at every fourth column.
qsizetype columnAfter(qsizetype column, QChar blank)
{
    return blank == u'\t' ? column / 4 * 4 + 4 : column + 1;
}

} // namespace

qsizetype MarkdownLine::indentation(QStringView line)
{
    return std::ranges::find_if_not(line, [](QChar c) { return c.isSpace(); }) - line.begin();
}

qsizetype MarkdownLine::countOf(QStringView line, QChar mark)
{
    qsizetype count = 0;
    while (count < line.size() && line[count] == mark)
        ++count;
    return count;
}

qsizetype MarkdownLine::columnOf(QStringView line)
{
    const QStringView blanks = line.first(indentation(line));
    return std::accumulate(blanks.begin(), blanks.end(), qsizetype(0), columnAfter);
}

QStringView MarkdownLine::behind(QStringView line, qsizetype column)
{
    qsizetype start = 0;
    for (qsizetype at = 0; start < line.size() && line[start].isSpace(); ++start) {
        at = columnAfter(at, line[start]);
        if (at > column)
            break;
    }
    return line.sliced(start);
}

bool MarkdownLine::isHeading(QStringView text)
{
    const qsizetype level = countOf(text, u'#');
    return level > 0 && level <= 6 && level < text.size() && text[level].isSpace();
}

bool MarkdownLine::isRule(QStringView text)
{
    return text.size() >= 3 && u"-*_"_s.contains(text[0]) && text.count(text[0]) >= 3 &&
           std::ranges::all_of(text, [&](QChar c) { return c == text[0] || c.isSpace(); });
}

qsizetype MarkdownLine::markerLength(QStringView text)
{
    qsizetype end = 0;
    while (end < text.size() && text[end] >= u'0' && text[end] <= u'9')
        ++end;
    const QStringView ends = end > 0 ? u".)" : u"-*+";
    if (end > 9 || end == text.size() || !ends.contains(text[end]))
        return 0;
    ++end;
    const bool isMarker = end == text.size() || text[end] == u' ' || text[end] == u'\t';
    return isMarker ? end + indentation(text.sliced(end)) : 0;
}

bool MarkdownLine::Fence::isClosedBy(QStringView line) const
{
    const QStringView trimmed = line.trimmed();
    return trimmed.size() >= length && countOf(trimmed, mark) == trimmed.size();
}

MarkdownLine::Fence MarkdownLine::fenceOf(QStringView line)
{
    const auto start = qsizetype(std::min(size_t(line.indexOf(u"```")), size_t(line.indexOf(u"~~~"))));
    if (start < 0) // neither is there
        return {};
    const QChar mark = line[start];
    const qsizetype length = countOf(line.sliced(start), mark);
    const QStringView before = line.first(start).sliced(std::min(start, indentation(line)));
    const bool isAtStart = before.isEmpty() || markerLength(before) == before.size();
    const bool isAnnounced = before.trimmed().endsWith(u':') || before.trimmed().endsWith(u'：');
    if ((!isAtStart && !isAnnounced) || (mark == u'`' && line.sliced(start + length).contains(mark)))
        return {};
    return {start, length, mark};
}
