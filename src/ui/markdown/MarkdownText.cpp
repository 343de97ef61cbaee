/*
 * Shows consecutive Markdown blocks as one document, with a paragraph for each block and formats
 * that depend on the block above it.
 */
#include "ui/markdown/MarkdownText.h"

#include "ui/markdown/MarkdownFormats.h"
#include "ui/Theme.h"

#include <QAbstractTextDocumentLayout>
#include <QPainter>
#include <QPaintEvent>
#include <QTextBlock>
#include <QTextLayout>

MarkdownText::MarkdownText(QList<MarkdownBlock> blocks, MarkdownOptions options, QWidget* parent)
    : DocumentView(parent), m_blocks(std::move(blocks)), m_options(options)
{
    setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    setFont(MarkdownFormats::textFont(options));
    document()->setIndentWidth(MarkdownFormats::indentWidth(options));
    // Has to wait until the blocks and options are set, because filling the document calls
    // write(), which reads both.
    rewrite();
}

void MarkdownText::write(QTextCursor& cursor)
{
    const MarkdownBlock* above = nullptr;
    for (const MarkdownBlock& block : m_blocks) {
        const QTextBlockFormat format = MarkdownFormats::blockFormat(block, above, m_options);
        // An empty document already has one paragraph. Inserting another for the first block would
        // leave a blank line on top.
        if (above)
            cursor.insertBlock(format, {});
        else
            cursor.setBlockFormat(format);
        MarkdownFormats::writeText(cursor, block, m_options);
        above = &block;
    }
}

void MarkdownText::paintEvent(QPaintEvent* event)
{
    DocumentView::paintEvent(event);
}
