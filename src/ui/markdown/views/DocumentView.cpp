#include "ui/markdown/views/DocumentView.h"

#include "ui/markdown/views/MarkdownFormats.h"
#include "ui/Theme.h"

#include <QAbstractTextDocumentLayout>
#include <QTextBlock>
#include <QTextCursor>

using namespace Qt::StringLiterals;

DocumentView::DocumentView(TextSelection& selection, QWidget* parent) : SelectableView(selection, parent)
{
    m_document.setUndoRedoEnabled(false);
    m_document.setDocumentMargin(0);
    connect(&Theme::shared(), &Theme::changed, this, &DocumentView::rewrite);
}

void DocumentView::rewrite()
{
    m_document.setDefaultFont(font());
    m_document.clear();
    QTextCursor cursor(&m_document);
    cursor.beginEditBlock();
    write(cursor);
    cursor.endEditBlock();
    setAccessibleName(textBetween(0, length()));
    updateGeometry();
    update();
}

void DocumentView::breakLines(int width) const
{
    if (m_document.textWidth() != width) // otherwise, the document would wrap all lines again
        m_document.setTextWidth(width);
}

QSizeF DocumentView::contentSize(int width) const
{
    breakLines(width);
    return m_document.size();
}

void DocumentView::paintContent(QPainter& painter, const QRectF& visibleRect)
{
    breakLines(width()); // layouts may have last asked for the height at another width
    paintBackground(painter, visibleRect);

    QAbstractTextDocumentLayout::PaintContext context;
    context.palette = palette();
    context.clip = visibleRect;
    if (selectedFrom() != selectedTo()) {
        QTextCursor cursor(&m_document);
        cursor.setPosition(selectedFrom());
        cursor.setPosition(selectedTo(), QTextCursor::KeepAnchor);
        QTextCharFormat format;
        format.setBackground(palette().highlight());
        context.selections.append({cursor, format});
    }
    m_document.documentLayout()->draw(&painter, context);
}

int DocumentView::positionInContent(const QPointF& point) const
{
    return m_document.documentLayout()->hitTest(point, Qt::FuzzyHit);
}

QString DocumentView::addressAt(const QPointF& point) const
{
    return m_document.documentLayout()->anchorAt(point);
}

std::pair<int, int> DocumentView::wordAt(int position) const
{
    QTextCursor cursor(&m_document);
    cursor.setPosition(position);
    cursor.select(QTextCursor::WordUnderCursor);
    return {cursor.selectionStart(), cursor.selectionEnd()};
}

QString DocumentView::selectedText() const
{
    return textBetween(selectedFrom(), selectedTo());
}

QString DocumentView::textBetween(int from, int to) const
{
    QString text;
    qsizetype row = 0; // where the current row begins in the text
    for (QTextBlock block = m_document.findBlock(from); block.isValid() && block.position() < to;
         block = block.next()) {
        const QTextBlockFormat format = block.blockFormat();
        const int start = qMax(0, from - block.position());
        QString piece = block.text().first(qMin(block.length() - 1, to - block.position())).sliced(start);
        const bool isItem = format.hasProperty(MarkdownFormats::marker);
        if (start == 0 && isItem)
            piece.prepend(format.stringProperty(MarkdownFormats::marker) + u' ');
        const bool isCell = QTextCursor(block).currentTable();
        const bool isComplete = block.contains(from) && block.contains(to);
        if (isCell && !isComplete && piece.contains(QChar::LineSeparator)) // spreadsheets would start a new row
            piece = u'"' + piece.replace(u'"', u"\"\""_s) + u'"';
        if (block.position() > from && format.hasProperty(MarkdownFormats::isLaterCell)) {
            text += u'\t' + piece;
        } else if (block.position() > from && format.hasProperty(MarkdownFormats::isEarlierCell)) {
            text.insert(row, piece + u'\t');
        } else if (isCell || !piece.isEmpty()) {
            const bool isNextItem = isItem && block.previous().blockFormat().hasProperty(MarkdownFormats::marker);
            if (!text.isEmpty())
                text += isCell || isNextItem ? u"\n"_s : u"\n\n"_s;
            row = text.size();
            text += piece;
        }
    }
    text.replace(QChar::LineSeparator, u'\n');
    for (const QChar unseen : {MarkdownFormats::zeroWidthSpace, MarkdownFormats::codeBegins, MarkdownFormats::codeEnds})
        text.remove(unseen);
    return text;
}
