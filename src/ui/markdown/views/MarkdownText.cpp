/*
 * Writes a list of blocks into one text document, and paints quote bars, markers and rules around
 * its text. The constructor chooses the font and the indent before the text is written, because
 * both decide how it is laid out. write() gives each block a format, and paintBackground() reads
 * the quote depth, the marker and the rule flag back from these formats instead of from the
 * blocks.
 */
#include "ui/markdown/views/MarkdownText.h"

#include "ui/markdown/views/MarkdownFormats.h"
#include "ui/Theme.h"

#include <QAbstractTextDocumentLayout>
#include <QTextBlock>
#include <QTextLayout>

namespace {

constexpr int markerGap = Theme::step * 2;

/// Draws a bar next to each quoted block. Within a quote, the bars have no gaps.
void paintQuoteBars(QPainter& painter, const QTextBlock& block, const QRectF& blockRect)
{
    const QTextBlock blockAbove = block.previous();
    const int depthAbove = blockAbove.blockFormat().intProperty(MarkdownFormats::quoteDepth);
    const double step = block.document()->indentWidth();
    // The height covers just the lines of text, so it is only right if lineHeight() is a fixed
    // height in pixels.
    const double height = block.layout()->lineCount() * block.blockFormat().lineHeight();
    for (int i = 0; i < block.blockFormat().intProperty(MarkdownFormats::quoteDepth); ++i) {
        // A bar that the block above also has is extended up through the margin between them. With
        // depth 2 below depth 1, bar 0 closes the gap and bar 1 starts at the text.
        const double gap = i < depthAbove ? block.blockFormat().topMargin() : 0;
        const double x = step * (block.blockFormat().intProperty(MarkdownFormats::quoteIndent) + i);
        const bool isRightToLeft = block.textDirection() == Qt::RightToLeft;
        const double width = block.document()->textWidth();
        // In right-to-left text, the bar is mirrored, including its own width of 3: with a text
        // width of 400 and x = 20, it covers 377 to 380.
        const QRectF bar(isRightToLeft ? width - x - 3 : x, blockRect.top() - gap + 2, 3, height + gap);
        painter.fillRect(bar, QColor(Theme::Color::controlBorder));
    }
}

/// Right-aligns numbers and bullets, so that they all have the same distance from the text.
void paintMarker(QPainter& painter, const QTextBlock& block, const QRectF& blockRect)
{
    const QString marker = block.blockFormat().stringProperty(MarkdownFormats::marker);
    if (marker.isEmpty())
        return;
    const QTextLine line = block.layout()->lineAt(0);
    const bool isRightToLeft = block.textDirection() == Qt::RightToLeft;
    const double x = isRightToLeft
                         ? blockRect.left() + line.x() + line.width() + markerGap
                         : blockRect.left() + line.x() - markerGap - painter.fontMetrics().horizontalAdvance(marker);
    painter.setPen(Theme::Color::secondaryText);
    painter.drawText(QPointF(x, blockRect.top() + line.y() + line.ascent()), marker);
}

} // namespace

MarkdownText::MarkdownText(QList<MarkdownBlock> blocks, MarkdownOptions options, TextSelection& selection,
                           QWidget* parent)
    : DocumentView(selection, parent), m_blocks(std::move(blocks)), m_options(options)
{
    setFont(MarkdownFormats::textFont(options));
    int indent = MarkdownFormats::indentWidth(options);
    // The font must be set by now, as it determines how wide the markers are. The widest one sets
    // the indent for all blocks.
    for (const MarkdownBlock& block : m_blocks)
        indent = qMax(indent, fontMetrics().horizontalAdvance(block.marker) + markerGap);
    document().setIndentWidth(indent);
    rewrite();
}

MarkdownText::MarkdownText(QString text, MarkdownOptions options, TextSelection& selection, QWidget* parent)
    : MarkdownText({{.text = {{text.remove(u'\r').replace(u'\n', QChar::LineSeparator), {}}}}}, options, selection,
                   parent)
{
}

void MarkdownText::write(QTextCursor& cursor)
{
    const MarkdownBlock* blockAbove = nullptr;
    for (const MarkdownBlock& block : m_blocks) {
        const QTextBlockFormat format = MarkdownFormats::blockFormat(block, blockAbove, m_options);
        // An empty document already has one block, so the first format goes there; inserting one
        // would leave an empty line at the top. The empty character format keeps the style of the
        // previous text out of the new block.
        if (blockAbove)
            cursor.insertBlock(format, {});
        else
            cursor.setBlockFormat(format);
        MarkdownFormats::writeText(cursor, block, m_options);
        blockAbove = &block;
    }
}

void MarkdownText::paintBackground(QPainter& painter, const QRectF& visibleRect)
{
    const QAbstractTextDocumentLayout* layout = document().documentLayout();
    // Starts at the block nearest to the top of the visible part, even if that point is in a
    // margin, so that long texts aren't walked from the beginning.
    const int position = layout->hitTest(visibleRect.topLeft(), Qt::FuzzyHit);
    for (QTextBlock block = document().findBlock(position); block.isValid(); block = block.next()) {
        const QRectF blockRect = layout->blockBoundingRect(block);
        if (blockRect.top() > visibleRect.bottom())
            break;
        paintQuoteBars(painter, block, blockRect);
        paintMarker(painter, block, blockRect);
        if (block.blockFormat().hasProperty(MarkdownFormats::isRule))
            painter.fillRect(QRectF(blockRect.left(), qRound(blockRect.top()), blockRect.width(), 1),
                             QColor(Theme::Color::hairline));
    }
}
