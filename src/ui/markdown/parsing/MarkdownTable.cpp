#include "ui/markdown/parsing/MarkdownTable.h"

#include "ui/markdown/parsing/InlineMarkdown.h"

namespace {

constexpr qsizetype mostColumns = 24;

/// Parts a row at its "|", but not at one that is escaped or stands in code.
QStringList parts(QStringView row)
{
    row = row.trimmed();
    if (row.startsWith(u'|'))
        row = row.sliced(1);
    QStringList parts{QString()};
    bool isCode = false;
    for (qsizetype i = 0; i < row.size(); ++i) {
        const bool isEscaped = row[i] == u'\\' && i + 1 < row.size() && row[i + 1] == u'|';
        isCode ^= row[i] == u'`';
        if (isEscaped)
            parts.last() += row[++i];
        else if (row[i] != u'|' || isCode)
            parts.last() += row[i];
        else if (i + 1 < row.size())
            parts.append(QString());
    }
    return parts;
}

bool isDelimiter(QStringView part)
{
    part = part.trimmed();
    if (part.startsWith(u':'))
        part = part.sliced(1);
    if (part.endsWith(u':'))
        part = part.chopped(1);
    return !part.isEmpty() && std::ranges::all_of(part, [](QChar c) { return c == u'-'; });
}

} // namespace

bool MarkdownTable::begins(QStringView header, QStringView lineBelow)
{
    if (!header.contains(u'|') || !lineBelow.contains(u'-') || lineBelow.size() > 1000)
        return false;
    const QStringList delimiters = parts(lineBelow);
    return delimiters.size() <= mostColumns && delimiters.size() == parts(header).size() &&
           std::ranges::all_of(delimiters, isDelimiter);
}

QList<Qt::Alignment> MarkdownTable::alignments(QStringView lineBelowHeader)
{
    QList<Qt::Alignment> alignments;
    for (const QString& part : parts(lineBelowHeader)) {
        const QString delimiter = part.trimmed();
        const bool isRight = delimiter.endsWith(u':');
        alignments.append(!isRight ? Qt::AlignLeft : delimiter.startsWith(u':') ? Qt::AlignHCenter : Qt::AlignRight);
    }
    return alignments;
}

QList<StyledText> MarkdownTable::cells(QStringView row, qsizetype count, const MarkdownOptions& options)
{
    QStringList texts = parts(row);
    while (texts.size() > count) {
        const QString last = texts.takeLast();
        texts.last() += u'|' + last;
    }
    QList<StyledText> cells;
    for (const QString& text : texts)
        cells.append(styledText(text.trimmed(), options));
    cells.resize(count);
    return cells;
}
