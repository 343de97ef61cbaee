/*
 * Draws a box behind each fragment of a block that is marked as code, with one box per line if the
 * fragment wraps.
 */
#include "ui/markdown/views/InlineCode.h"

#include "ui/markdown/views/MarkdownFormats.h"
#include "ui/style/Shapes.h"
#include "ui/Theme.h"

#include <QAbstractTextDocumentLayout>
#include <QTextBlock>
#include <QTextLayout>

namespace {

void paintBoxes(QPainter& painter, const QTextBlock& block, int from, int to, const QFontMetricsF& metrics)
{
    const QTextLayout& layout = *block.layout();
    const QPointF origin = block.document()->documentLayout()->blockBoundingRect(block).topLeft();
    for (int i = layout.lineForTextPosition(from).lineNumber(); i < layout.lineCount(); ++i) {
        const QTextLine line = layout.lineAt(i);
        if (line.textStart() >= to)
            break;
        // Cuts the piece to this line: one from 10 to 30, with a line break at 20, gets boxes for
        // 10 to 20 and 20 to 30. In right-to-left text the start can be right of the end, hence
        // qMin and qAbs below.
        const double start = line.cursorToX(qMax(from, line.textStart()));
        const double end = line.cursorToX(qMin(to, line.textStart() + line.textLength()));
        // Measured up from the baseline with the code's own font, so larger text on the line
        // doesn't stretch the box.
        const double top = line.y() + line.ascent() - metrics.ascent();
        QRectF box(QPointF(qMin(start, end) - 3, top), QSizeF(qAbs(start - end) + 6, metrics.height()));
        box.translate(origin);
        // Moves only the left edge, so a box at the start of a line isn't cut off.
        box.setLeft(qMax(0.0, box.left()));
        Shapes::box(painter, box, 4, Theme::Color::track);
    }
}

} // namespace

void paintInlineCode(QPainter& painter, const QTextBlock& block)
{
    for (auto i = block.begin(); !i.atEnd(); ++i) {
        const QTextFragment piece = i.fragment();
        // The layout counts from the start of the block, but fragments count from the start of the
        // document.
        const int from = piece.position() - block.position();
        if (piece.charFormat().hasProperty(MarkdownFormats::isCode))
            paintBoxes(painter, block, from, from + piece.length(), QFontMetricsF(piece.charFormat().font()));
    }
}
