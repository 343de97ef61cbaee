#include "dictation/Replacement.h"

#include "ui/markdown/parsing/MarkdownLine.h"

#include <algorithm>
#include <QRegularExpression>
#include <QStringList>

using namespace Qt::StringLiterals;

namespace {
QString withoutIndentation(QString code)
{
    static const QRegularExpression indentation(uR"(^\s+)"_s, QRegularExpression::MultilineOption);
    return code.remove(indentation).trimmed();
}

/// Whether it is the same code, which was to be indented otherwise. Unchanged code that begins at the margin has lost
/// its indentation, and where only the first line differs, the selection began behind it.
bool isIndentedAnew(const QString& selection, const QString& code)
{
    const auto ofLastLine = [](const QString& text) {
        return MarkdownLine::indentation(QStringView(text).sliced(text.lastIndexOf(u'\n') + 1));
    };
    return MarkdownLine::indentation(code) > 0 && ofLastLine(code) != ofLastLine(selection) &&
           withoutIndentation(code) == withoutIndentation(selection);
}

/// Of the line that stands furthest left; nothing when all are blank.
std::optional<qsizetype> leastIndentation(const QStringList& lines)
{
    std::optional<qsizetype> least;
    for (const QString& line : lines) {
        if (!line.trimmed().isEmpty())
            least = std::min(least.value_or(line.size()), MarkdownLine::indentation(line));
    }
    return least;
}

/// Which part of the first line's missing indentation the lines below it have lost as well. Those that stand in the
/// selection, too, tell it, and where all are new, the one furthest left.
QString missingBelowFirst(const QStringList& selection, const QStringList& code, const QString& missing)
{
    static const QRegularExpression opensBlock(uR"([:{(\[]\s*$)"_s);
    const QStringList others = code.sliced(1);
    const auto least = leastIndentation(others);
    if (missing.isEmpty() || !least)
        return {};

    const auto countOfKept = [&](qsizetype lost) {
        return std::ranges::count_if(others, [&](const QString& line) {
            return !line.trimmed().isEmpty() && selection.contains(missing.first(lost) + line);
        });
    };
    qsizetype best = 0;
    for (qsizetype lost = 1; lost <= missing.size(); ++lost)
        best = countOfKept(lost) > countOfKept(best) ? lost : best;
    if (countOfKept(best) > 0)
        return missing.first(best);

    const qsizetype indentation = MarkdownLine::indentation(selection.first());
    if (code.first().contains(opensBlock) && *least == indentation)
        return missing;
    const qsizetype expected = leastIndentation(selection.sliced(1)).value_or(indentation);
    return missing.first(std::clamp<qsizetype>(expected - *least, 0, missing.size()));
}

QString indentedLike(const QString& selection, const QString& code)
{
    const QString indentation = selection.first(MarkdownLine::indentation(selection));
    QStringList lines = code.split(u'\n');
    const QString missing = indentation.chopped(std::min(MarkdownLine::indentation(lines.first()), indentation.size()));
    const QString missingBelow = missingBelowFirst(selection.split(u'\n'), lines, missing);
    for (QString& line : lines)
        line = line.trimmed().isEmpty() ? line : missingBelow + line;
    lines.first() = indentation + lines.first().trimmed();
    return lines.join(u'\n');
}
} // namespace

QString inPlaceOf(const QString& selection, const QString& text, bool isCode)
{
    if (selection.isEmpty())
        return text;
    qsizetype end = selection.size();
    while (end > 0 && selection[end - 1].isSpace())
        --end;
    qsizetype start = 0;
    while (start < end && selection[start].isSpace())
        ++start;
    const QString before = selection.first(start);
    const QString after = selection.sliced(end);
    if (!isCode)
        return before + text.trimmed() + after;
    const qsizetype line = before.lastIndexOf(u'\n') + 1;
    const bool isAsOrdered = isIndentedAnew(selection.first(end), text);
    return before.first(line) + (isAsOrdered ? text : indentedLike(selection.first(end).sliced(line), text)) + after;
}
