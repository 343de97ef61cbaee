#include "ui/markdown/parsing/MarkdownLine.h"

#include <algorithm>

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

qsizetype MarkdownLine::markerLength(QStringView text)
{
    qsizetype end = 0;
    while (end < text.size() && text[end] >= u'0' && text[end] <= u'9')
        ++end;
    const QStringView ends = end > 0 ? u"." : u"-*";
    if (end > 9 || end + 1 >= text.size() || !ends.contains(text[end]) || !text[end + 1].isSpace())
        return 0;
    ++end;
    while (end < text.size() && text[end].isSpace())
        ++end;
    return end;
}

bool MarkdownLine::Fence::isClosedBy(QStringView line) const
{
    const QStringView trimmed = line.trimmed();
    return trimmed.size() >= length && countOf(trimmed, u'`') == trimmed.size();
}

MarkdownLine::Fence MarkdownLine::fenceOf(QStringView line)
{
    const qsizetype start = line.indexOf(u"```");
    if (start < 0)
        return {};
    const qsizetype length = countOf(line.sliced(start), u'`');
    const QStringView before = line.first(start).sliced(indentation(line));
    const qsizetype marker = markerLength(before);
    const bool isInItem = marker > 0 && (marker == before.size() || before.trimmed().endsWith(u':'));
    if ((!before.isEmpty() && !isInItem) || line.sliced(start + length).contains(u'`'))
        return {};
    return {start, length};
}
