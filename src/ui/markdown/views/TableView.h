#pragma once

#include "ui/markdown/MarkdownOptions.h"
#include "ui/markdown/parsing/MarkdownBlock.h"
#include "ui/markdown/views/DocumentView.h"

/// A table with thin lines between its rows. It scrolls if it's too wide.
class TableView : public DocumentView
{
public:
    TableView(MarkdownBlock table, MarkdownOptions options, TextSelection& selection, QWidget* parent = nullptr);

protected:
    void write(QTextCursor& cursor) override;
    void paintBackground(QPainter& painter, const QRectF& visibleRect) override;

private:
    MarkdownBlock m_table;
    MarkdownOptions m_options;
};
