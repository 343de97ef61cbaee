/*
 * Turns a table block into a QTextTable, and paints the lines between its rows. write() puts all
 * cells into the document, with the columns reversed if the header is right-to-left.
 * paintBackground() then finds the rows again through the laid-out document, and relies on the
 * table being its first child frame.
 */
#include "ui/markdown/views/TableView.h"

#include "ui/markdown/views/MarkdownFormats.h"
#include "ui/Theme.h"

#include <algorithm>
#include <QAbstractTextDocumentLayout>
#include <QPainter>
#include <QTextTable>

namespace {

// Used both as the padding of the cells and to find the middle between two rows' texts, where the
// line goes.
constexpr int rowPadding = Theme::step + 2;

/// Whether the first cell that isn't empty has right-to-left text.
bool beginsRightToLeft(const QList<StyledText>& header)
{
    // If all header cells are empty, the table counts as left-to-right.
    const auto cell = std::ranges::find_if_not(header, &StyledText::isEmpty);
    return cell != header.end() && cell->first().text.isRightToLeft();
}

} // namespace

TableView::TableView(MarkdownBlock table, MarkdownOptions options, TextSelection& selection, QWidget* parent)
    : DocumentView(selection, parent), m_table(std::move(table)), m_options(options)
{
    setFont(MarkdownFormats::textFont(options));
    QTextOption option;
    option.setWrapMode(QTextOption::WordWrap); // otherwise, columns could shrink to single letters
    document().setDefaultTextOption(option);
    rewrite();
}

void TableView::write(QTextCursor& cursor)
{
    QTextTableFormat format;
    format.setBorder(0);
    format.setCellSpacing(0);
    format.setCellPadding(0); // newer versions of Qt use 4 by default
    const bool isRightToLeft = beginsRightToLeft(m_table.rows.first());
    format.setAlignment(isRightToLeft ? Qt::AlignRight : Qt::AlignLeft);
    // The alignments determine the number of columns, so each row needs at least as many cells.
    // There must also be a first row, which is the header.
    QTextTable* table = cursor.insertTable(int(m_table.rows.size()), int(m_table.alignments.size()), format);

    QTextTableCellFormat cellFormat;
    cellFormat.setTopPadding(rowPadding);
    cellFormat.setBottomPadding(rowPadding);
    QTextCharFormat text;
    text.setForeground(QColor(Theme::Color::text));
    QTextCharFormat heading = text;
    heading.setFontWeight(QFont::DemiBold);

    for (int row = 0; row < table->rows(); ++row) {
        // `column` counts in reading order, and cell.column() from the left. In a right-to-left
        // table with 3 columns, column 0 goes into cell 2.
        for (int column = 0; column < table->columns(); ++column) {
            // The document always puts the first column on the left.
            QTextTableCell cell = table->cellAt(row, isRightToLeft ? table->columns() - 1 - column : column);
            cellFormat.setRightPadding(cell.column() + 1 < table->columns() ? Theme::step * 5 : 0);
            cell.setFormat(cellFormat);
            QTextBlockFormat lines;
            lines.setLineHeight(MarkdownFormats::lineHeight(m_options), QTextBlockFormat::FixedHeight);
            const bool isAtStart = m_table.alignments[column] == Qt::AlignLeft;
            // Qt swaps left and right in right-to-left paragraphs unless the alignment is
            // absolute. This keeps such a column at the right edge, whatever direction the text of
            // a single cell has.
            lines.setAlignment(isRightToLeft && isAtStart ? Qt::AlignRight | Qt::AlignAbsolute
                                                          : m_table.alignments[column]);
            QTextCursor inCell = cell.firstCursorPosition();
            // In a right-to-left table, a cell comes earlier in reading order than its left
            // neighbor, hence the other property.
            if (cell.column() > 0)
                lines.setProperty(isRightToLeft ? MarkdownFormats::isEarlierCell : MarkdownFormats::isLaterCell, true);
            inCell.setBlockFormat(lines);
            MarkdownFormats::writeRuns(inCell, m_table.rows[row][column], row == 0 ? heading : text, m_options);
        }
    }
}

void TableView::paintBackground(QPainter& painter, const QRectF& visibleRect)
{
    const auto* table = qobject_cast<QTextTable*>(document().rootFrame()->childFrames().first());
    const QAbstractTextDocumentLayout* layout = document().documentLayout();
    const QRectF tableRect = layout->frameBoundingRect(document().rootFrame()->childFrames().first());
    for (int row = 0; row < table->rows(); ++row) {
        const double top = layout->blockBoundingRect(table->cellAt(row, 0).firstCursorPosition().block()).top();
        // `top` is where the text starts, and the line is above it by the padding. With a padding
        // of 6 and a visible bottom of 100, a row at 105 still needs its line at 99.
        if (top > visibleRect.bottom() + rowPadding)
            break;
        if (row > 0)
            painter.fillRect(QRectF(tableRect.left(), qRound(top) - rowPadding, tableRect.width(), 1),
                             QColor(Theme::Color::controlBorder));
    }
}
