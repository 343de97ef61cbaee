#include "ui/markdown/views/TableView.h"

#include "ui/markdown/views/InlineCode.h"
#include "ui/markdown/views/MarkdownFormats.h"
#include "ui/Theme.h"

#include <QAbstractTextDocumentLayout>
#include <QPainter>
#include <QTextTable>

namespace {

constexpr int rowPadding = Theme::step + 2;

} // namespace

TableView::TableView(MarkdownBlock table, MarkdownOptions options, TextSelection& selection, QWidget* parent)
    : DocumentView(selection, parent), m_table(std::move(table)), m_options(options)
{
    setFont(MarkdownFormats::textFont(options));
    QTextOption option;
    option.setWrapMode(QTextOption::WordWrap); // or columns would shrink to single letters
    document().setDefaultTextOption(option);
    rewrite();
}

void TableView::write(QTextCursor& cursor)
{
    QTextTableFormat format;
    format.setBorder(0);
    format.setCellSpacing(0);
    QTextTable* table = cursor.insertTable(int(m_table.rows.size()), int(m_table.alignments.size()), format);

    QTextTableCellFormat cellFormat;
    cellFormat.setTopPadding(rowPadding);
    cellFormat.setBottomPadding(rowPadding);
    QTextCharFormat text;
    text.setForeground(QColor(Theme::Color::text));
    QTextCharFormat heading = text;
    heading.setFontWeight(QFont::DemiBold);

    for (int row = 0; row < table->rows(); ++row) {
        for (int column = 0; column < table->columns(); ++column) {
            QTextTableCell cell = table->cellAt(row, column);
            cellFormat.setRightPadding(column + 1 < table->columns() ? Theme::step * 5 : 0);
            cell.setFormat(cellFormat);
            QTextBlockFormat lines;
            lines.setLineHeight(MarkdownFormats::lineHeight(m_options), QTextBlockFormat::FixedHeight);
            lines.setAlignment(m_table.alignments[column]);
            QTextCursor inCell = cell.firstCursorPosition();
            if (column > 0)
                lines.setProperty(MarkdownFormats::isFurtherCell, true);
            inCell.setBlockFormat(lines);
            MarkdownFormats::writeRuns(inCell, m_table.rows[row][column], row == 0 ? heading : text, m_options);
        }
    }
}

void TableView::paintBehind(QPainter& painter, const QRectF& visible)
{
    const auto* table = qobject_cast<QTextTable*>(document().rootFrame()->childFrames().first());
    const QAbstractTextDocumentLayout* layout = document().documentLayout();
    const double width = layout->frameBoundingRect(document().rootFrame()->childFrames().first()).width();
    for (int row = 0; row < table->rows(); ++row) {
        const double top = layout->blockBoundingRect(table->cellAt(row, 0).firstCursorPosition().block()).top();
        if (top > visible.bottom() + rowPadding)
            break;
        if (row > 0)
            painter.fillRect(QRectF(0, qRound(top) - rowPadding, width, 1), QColor(Theme::Color::controlBorder));
        for (int column = 0; column < table->columns(); ++column)
            paintInlineCode(painter, table->cellAt(row, column).firstCursorPosition().block());
    }
}
