#include "ui/markdown/MarkdownView.h"

#include "ui/markdown/CodeBlockView.h"
#include "ui/markdown/MarkdownFormats.h"
#include "ui/markdown/MarkdownParser.h"
#include "ui/markdown/MarkdownText.h"
#include "ui/markdown/TableView.h"
#include "ui/markdown/TextSelection.h"

#include <QVBoxLayout>

using Kind = MarkdownBlock::Kind;

MarkdownView::MarkdownView(const QString& markdown, MarkdownOptions options, QWidget* parent) : QWidget(parent)
{
    auto* selection = new TextSelection(this);
    auto* layout = new QVBoxLayout(this);
    layout->setContentsMargins({});
    layout->setSpacing(Theme::step * 3);

    QList<MarkdownBlock> texts;
    const auto endText = [&] {
        if (!texts.isEmpty())
            layout->addWidget(new MarkdownText(std::exchange(texts, {}), options, *selection));
    };
    const auto add = [&](const MarkdownBlock& block, QWidget* view) {
        auto* row = new QHBoxLayout;
        row->addSpacing((block.listDepth + block.quoteDepth) * MarkdownFormats::indentWidth(options));
        row->addWidget(view, 1);
        layout->addLayout(row);
    };
    for (const MarkdownBlock& block : parseMarkdown(markdown, options)) {
        if (block.kind != Kind::code && block.kind != Kind::table) {
            texts.append(block);
            continue;
        }
        endText();
        if (block.kind == Kind::code)
            add(block, new CodeBlockView(block.code, block.language, *selection));
        else
            add(block, new TableView(block, options, *selection));
    }
    endText();
}
