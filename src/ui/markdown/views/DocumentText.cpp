/*
 * Collects the text of a range of the document, block by block, for copying and for screen
 * readers. Cells of a row are joined by tabs, and other blocks by line breaks.
 */
#include "ui/markdown/views/DocumentView.h"
#include "ui/markdown/views/MarkdownFormats.h"

#include <QTextBlock>
#include <QTextCursor>

using namespace Qt::StringLiterals;

QString DocumentView::textBetween(int from, int to) const
{
    QString text;
    qsizetype row = 0; // where the current row begins in the text
    for (QTextBlock block = m_document.findBlock(from); block.isValid() && block.position() < to;
         block = block.next()) {
        const QTextBlockFormat format = block.blockFormat();
        const int start = qMax(0, from - block.position());
        // A block's length counts its final separator, which isn't part of the text.
        QString piece = block.text().first(qMin(block.length() - 1, to - block.position())).sliced(start);
        const bool isItem = format.hasProperty(MarkdownFormats::marker);
        if (start == 0 && isItem)
            piece.prepend(format.stringProperty(MarkdownFormats::marker) + u' ');
        const bool isCell = QTextCursor(block).currentTable();
        // A selection within a single cell is copied without quotes.
        const bool isComplete = block.contains(from) && block.contains(to);
        if (isCell && !isComplete && piece.contains(QChar::LineSeparator)) // spreadsheets would start a new row
            piece = u'"' + piece.replace(u'"', u"\"\""_s) + u'"';
        if (block.position() > from && format.hasProperty(MarkdownFormats::isLaterCell)) {
            text += u'\t' + piece;
        } else if (block.position() > from && format.hasProperty(MarkdownFormats::isEarlierCell)) {
            // Each such cell goes before the row so far: A, then B and C, gives "C\tB\tA".
            text.insert(row, piece + u'\t');
        } else if (isCell || !piece.isEmpty()) {
            // Items that follow each other directly get one line break, other blocks an empty line
            // between them.
            const bool isNextItem = isItem && block.previous().blockFormat().hasProperty(MarkdownFormats::marker);
            if (!text.isEmpty())
                text += isCell || isNextItem ? u"\n"_s : u"\n\n"_s;
            row = text.size();
            text += piece;
        }
    }
    text.replace(QChar::LineSeparator, u'\n');
    // These marks take up positions in the document, so they can go only after the range has been
    // cut.
    return text.remove(MarkdownFormats::codeBegins).remove(MarkdownFormats::codeEnds);
}
