#pragma once

#include "ui/markdown/MarkdownOptions.h"
#include "ui/markdown/parsing/MarkdownBlock.h"
#include "ui/markdown/views/DocumentView.h"

/// A series of paragraphs, headings, lists, quotes, and rules.
class MarkdownText : public DocumentView
{
    Q_OBJECT

public:
    MarkdownText(QList<MarkdownBlock> blocks, MarkdownOptions options, TextSelection& selection,
                 QWidget* parent = nullptr);
    /// Shows plain text as it was typed.
    MarkdownText(QString text, MarkdownOptions options, TextSelection& selection, QWidget* parent = nullptr);

protected:
    void write(QTextCursor& cursor) override;
    void paintBackground(QPainter& painter, const QRectF& visibleRect) override;

private:
    QList<MarkdownBlock> m_blocks;
    MarkdownOptions m_options;
};
