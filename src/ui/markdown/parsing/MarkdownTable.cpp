/*
 * Recognizes and splits the lines of a table. begins() checks the first two lines, alignments()
 * gives one entry per column, and row() cuts a line into exactly as many cells as it is told.
 */
#include "ui/markdown/parsing/MarkdownTable.h"

#include "ui/markdown/parsing/MarkdownLine.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

/// More take too long to lay out.
constexpr qsizetype mostColumns = 24;

} // namespace

bool MarkdownTable::begins(QStringView header, QStringView delimiters)
{
    // The limit counts bars, not columns: "|---|:-:|" has three bars for two columns.
    return header.contains(u'|') && delimiters.contains(u'-') && delimiters.contains(u'|') &&
           delimiters.count(u'|') <= mostColumns &&
           std::ranges::all_of(delimiters, [](QChar c) { return u" \t|:-"_s.contains(c); });
}

QList<Qt::Alignment> MarkdownTable::alignments(QStringView delimiters)
{
    QList<Qt::Alignment> alignments;
    for (QStringView delimiter : delimiters.split(u'|')) {
        delimiter = delimiter.trimmed();
        // Outer bars leave empty pieces, which are no columns. "|:-:|--:|" gives center and right.
        if (!delimiter.isEmpty())
            alignments.append(!delimiter.endsWith(u':')    ? Qt::AlignLeft
                              : delimiter.startsWith(u':') ? Qt::AlignHCenter
                                                           : Qt::AlignRight);
    }
    return alignments;
}

QList<StyledText> MarkdownTable::row(QStringView line, qsizetype columns)
{
    line = line.trimmed();
    line = line.sliced(line.startsWith(u'|'));
    // An escaped bar at the end belongs to the text and stays.
    line.chop(line.endsWith(u'|') && !line.endsWith(u"\\|"));
    QList<StyledText> cells;
    qsizetype start = 0;
    const auto endCell = [&](qsizetype end) {
        const QString text = line.sliced(start, end - start).trimmed().toString().replace(u"\\|"_s, u"|"_s);
        cells.append({{text, {}}});
        start = end + 1;
    };
    // Stops before the last cell, so "a|b|c" in two columns gives "a" and "b|c".
    for (qsizetype i = 0; i < line.size() && cells.size() + 1 < columns; ++i) {
        if (line[i] == u'\\') {
            ++i;
        } else if (line[i] == u'`') { // a "|" in code parts no cells
            const QStringView marks = line.sliced(i, MarkdownLine::countOf(line.sliced(i), u'`'));
            // Jumps to the end of the closing marks. If there are none, indexOf() gives -1 and
            // only the opening marks are skipped.
            i = std::max(i, line.indexOf(marks, i + marks.size())) + marks.size() - 1;
        } else if (line[i] == u'|') {
            endCell(i);
        }
    }
    endCell(line.size());
    // Short rows are filled up with empty cells.
    cells.resize(columns);
    return cells;
}
