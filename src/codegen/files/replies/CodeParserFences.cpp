#include "codegen/files/replies/CodeParserFences.h"

#include <algorithm>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {
enum class Mark { none, tagged, bare };

Mark markOf(const QString& line)
{
    // What closes a block within a string may share its line with the end of the string.
    static const QRegularExpression fence(uR"(^\s*```([\w+#.-]*)[^`]*$)"_s);
    const auto match = fence.match(line);
    if (!match.hasMatch())
        return Mark::none;
    return match.capturedView(1).isEmpty() ? Mark::bare : Mark::tagged;
}
} // namespace

QStringList CodeParserFences::lines(const QString& reply)
{
    static const QRegularExpression behindCode(uR"(^(?![ \t]*```)(.*\S)[ \t]*```[ \t]*$)"_s,
                                               QRegularExpression::MultilineOption);
    return QString(reply).replace(u"\r\n"_s, u"\n"_s).replace(behindCode, u"\\1\n```"_s).split(u'\n');
}

std::optional<QStringList> CodeParserFences::firstBlock(const QStringList& lines)
{
    const auto isFence = [](const QString& line) { return markOf(line) != Mark::none; };
    const qsizetype fence = std::ranges::find_if(lines, isFence) - lines.begin();
    if (fence == lines.size())
        return {};
    const qsizetype end = endOfBlock(lines, fence + 1);
    const QString before = lines.first(fence).join(u'\n').trimmed();
    if (end == lines.size() && markOf(lines[fence]) == Mark::bare && !before.isEmpty() && !before.endsWith(u':'))
        return {}; // closes what no fence has opened
    // In the item of a list, all is indented like its fence.
    QStringList block = lines.sliced(fence + 1, end - fence - 1);
    const QString margin = lines[fence].section(u'`', 0, 0);
    const auto isInItem = [&](const QString& line) { return line.startsWith(margin) || line.trimmed().isEmpty(); };
    if (std::ranges::all_of(block, isInItem)) {
        for (QString& line : block)
            line.remove(0, margin.size());
    }
    return block;
}

qsizetype CodeParserFences::endOfBlock(const QStringList& lines, qsizetype begin)
{
    int open = 1;
    for (qsizetype i = begin; i < lines.size(); ++i) {
        const Mark mark = markOf(lines[i]);
        open += (mark == Mark::tagged) - (mark == Mark::bare);
        if (open == 0)
            return i;
    }
    return lines.size();
}

qsizetype CodeParserFences::beginOfLastBlock(const QStringList& lines)
{
    if (markOf(lines.last()) == Mark::none)
        return lines.size();
    for (qsizetype i = lines.size() - 2; i >= 0; --i) {
        if (markOf(lines[i]) != Mark::none)
            return i;
    }
    return lines.size();
}
