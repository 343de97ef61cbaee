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

/// Whether the code has lost the indentation in all its lines, and not in the first alone.
bool isMovedAsAWhole(const QStringList& code, qsizetype indentation)
{
    static const QRegularExpression opensBlock(uR"([:{(\[]\s*$)"_s);
    QList<qsizetype> others;
    for (const QString& line : code.sliced(1)) {
        if (!line.trimmed().isEmpty())
            others << MarkdownLine::indentation(line);
    }
    return !others.isEmpty() && (std::ranges::min(others) < indentation ||
                                 (code.first().contains(opensBlock) && others.first() == indentation));
}

QString indentedBy(const QString& indentation, const QString& code)
{
    QStringList lines = code.split(u'\n');
    const QString missing = indentation.sliced(std::min(MarkdownLine::indentation(lines.first()), indentation.size()));
    if (!missing.isEmpty() && isMovedAsAWhole(lines, indentation.size())) {
        for (QString& line : lines)
            line = line.trimmed().isEmpty() ? line : missing + line;
        return lines.join(u'\n');
    }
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
    return before.first(line) + (isAsOrdered ? text : indentedBy(before.sliced(line), text)) + after;
}
