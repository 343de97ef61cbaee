/*
 * Splits an answer into views stacked from top to bottom. Code and tables get a view each, and the
 * blocks between them share one, while a single TextSelection connects them all. Height
 * calculation and layout walk the same list of sections, so both have to use the same widths and
 * gaps.
 */
#include "ui/markdown/MarkdownView.h"

#include "ui/markdown/parsing/MarkdownParser.h"
#include "ui/markdown/views/CodeBlockView.h"
#include "ui/markdown/views/MarkdownFormats.h"
#include "ui/markdown/views/MarkdownText.h"
#include "ui/markdown/views/TableView.h"
#include "ui/markdown/views/TextSelection.h"

using Kind = MarkdownBlock::Kind;

namespace {

constexpr int spacing = Theme::step * 3;

} // namespace

MarkdownView::MarkdownView(const QString& markdown, MarkdownOptions options)
{
    QSizePolicy policy(QSizePolicy::Preferred, QSizePolicy::Preferred);
    policy.setHeightForWidth(true);
    setSizePolicy(policy);

    auto* const selection = new TextSelection(this);
    QList<MarkdownBlock> texts;
    // Leaves `texts` empty for the next group. The indent is 0 because the text's own block
    // formats already contain it.
    const auto endText = [&] {
        if (!texts.isEmpty())
            add(new MarkdownText(std::exchange(texts, {}), options, *selection, this), 0);
    };
    for (const MarkdownBlock& block : parseMarkdown(markdown, options)) {
        const int indent = (block.listDepth + block.quoteDepth) * MarkdownFormats::indentWidth(options);
        if (block.kind == Kind::code) {
            endText();
            add(new CodeBlockView(block.code, block.language, *selection, this), indent);
        } else if (block.kind == Kind::table) {
            endText();
            add(new TableView(block, options, *selection, this), indent);
        } else {
            texts.append(block);
        }
    }
    // Blocks after the last code or table are still waiting here.
    endText();
}

void MarkdownView::add(QWidget* view, int indent)
{
    m_sections.append({view, indent});
}

int MarkdownView::heightForWidth(int width) const
{
    if (width <= 0)
        return 0;
    int& height = m_heights[width];
    if (height == 0 && !m_sections.isEmpty()) {
        // Cancels the gap that the loop adds before the first section: heights of 40 and 60 give
        // 100 plus one gap.
        height = -spacing;
        for (const auto& [view, indent] : m_sections)
            height += spacing + view->heightForWidth(width - indent);
    }
    return height;
}

void MarkdownView::resizeEvent(QResizeEvent*)
{
    int top = 0;
    for (const auto& [view, indent] : m_sections) {
        const int height = view->heightForWidth(width() - indent);
        // From right to left, the narrower view starts at 0, which leaves the indent free on the
        // right.
        const int left = isRightToLeft() ? 0 : indent;
        view->setGeometry(left, top, width() - indent, height);
        top += height + spacing;
    }
}
