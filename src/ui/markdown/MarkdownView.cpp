#include "ui/markdown/MarkdownView.h"

#include "ui/markdown/CodeBlockView.h"
#include "ui/markdown/MarkdownFormats.h"
#include "ui/markdown/MarkdownParser.h"
#include "ui/markdown/MarkdownText.h"
#include "ui/Theme.h"

#include <QVBoxLayout>

using Kind = MarkdownBlock::Kind;

MarkdownView::MarkdownView(const QString& markdown, MarkdownOptions options, QWidget* parent) : QWidget(parent)
{
    auto* layout = new QVBoxLayout(this);
    layout->setContentsMargins({});
    layout->setSpacing(Theme::step * 3);

    QList<MarkdownBlock> texts;
    const auto endText = [&] {
        if (!texts.isEmpty())
            layout->addWidget(new MarkdownText(std::exchange(texts, {}), options));
    };
    for (const MarkdownBlock& block : parseMarkdown(markdown, options)) {
        if (block.kind == Kind::code) {
            endText();
            layout->addWidget(new CodeBlockView(block.code, block.language));
        } else {
            texts.append(block);
        }
    }
    endText();
}
