/*
 * Lays out a section's blocks from top to bottom. For each block, `newView` makes a widget that
 * suits its kind, and `gapBetween` sets the space above it from the kinds of the two neighbors.
 * Bullets and commands share `newRow`, which lines up cells of different fonts.
 */
#include "guide/GuidePage.h"

#include "guide/GuideCalloutView.h"
#include "guide/GuideCodeBlockView.h"
#include "ui/labels/Label.h"
#include "ui/labels/ShortcutBadgeView.h"

#include <QBoxLayout>

using namespace Qt::StringLiterals;

namespace {
constexpr int step = Theme::step;
constexpr int widestColumn = step * 160;

struct Cell
{
    Label* label;
    int share = 0; ///< the label's share of the row's width; if it's 0, the label is as wide as its text
};

/// Indents the row, and aligns the first lines of all cells.
QWidget* newRow(std::initializer_list<Cell> cells)
{
    int ascent = 0;
    for (const Cell& cell : cells)
        ascent = std::max(ascent, cell.label->fontMetrics().ascent());

    auto* row = new QWidget;
    auto* line = new QHBoxLayout(row);
    line->setContentsMargins(step * 3, 0, 0, 0);
    for (const auto& [label, share] : cells) {
        label->setWordWrap(share > 0);
        label->setAlignment((label->alignment() & Qt::AlignHorizontal_Mask) | Qt::AlignTop);
        // Cells with a smaller ascent are pushed down by the difference. If the tallest ascent is
        // 14 pixels and this one is 12, the label gets a top margin of 2.
        label->setContentsMargins(0, ascent - label->fontMetrics().ascent(), 0, 0);
        line->addWidget(label, share);
    }
    return row;
}

QWidget* newView(const GuideBlock& block)
{
    using enum GuideBlock::Kind;
    const auto sign = [](const QString& text) { return new Label(text, Theme::Text::body, Label::Tone::secondary); };
    switch (block.kind) {
    case heading:
        return new Label(block.text, Theme::Text::title);
    case subheading:
        return new Label(block.text, Theme::Text::heading);
    case body:
        return new Label(block.text);
    case bullet:
        return newRow({{sign(u"•"_s)}, {new Label(block.text), 1}});
    case shortcut:
        return new ShortcutBadgeView(block.label, block.text);
    case command:
        // The dash is as wide as its text, and the labels divide the rest 4 to 5.
        return newRow({{new Label(u'"' + block.label + u'"', Theme::Text::monospaced, Label::Tone::accent), 4},
                       {sign(u"—"_s)},
                       {new Label(block.text), 5}});
    case tip:
        return new GuideCalloutView(block.label, block.text);
    case code:
        return new GuideCodeBlockView(block.text);
    }
    // Each kind returns above. A new kind needs its own case, because reaching this line is
    // undefined behavior.
    Q_UNREACHABLE();
}

/// The gap is small between things that belong together, such as list items, or a subheading and its text.
int gapBetween(GuideBlock::Kind above, GuideBlock::Kind below)
{
    using enum GuideBlock::Kind;
    // The order of the checks matters: a subheading after a tip gets 7 steps rather than 5, and
    // two tips in a row get 5 rather than 2.
    if (below == subheading)
        return step * 7;
    if (above == tip || below == tip)
        return step * 5;
    if (above == subheading || (above == below && above != body))
        return step * 2;
    return step * 3;
}
} // namespace

GuidePage::GuidePage(const QList<GuideBlock>& blocks)
{
    auto* text = new QWidget(this);
    text->setMaximumWidth(widestColumn);
    auto* column = new QVBoxLayout(text);
    column->setSpacing(0);
    for (qsizetype i = 0; i < blocks.size(); ++i) {
        if (i > 0)
            column->addSpacing(gapBetween(blocks[i - 1].kind, blocks[i].kind));
        column->addWidget(newView(blocks[i]));
    }
    column->addStretch(1);
    // This has to follow the loop, since it finds the badges among the children that the loop
    // added.
    ShortcutBadgeView::align(findChildren<ShortcutBadgeView*>());

    auto* middle = new QHBoxLayout(this);
    middle->setContentsMargins(step * 7, step * 6, step * 7, step * 6);
    middle->setSpacing(0);
    middle->addStretch();
    // The column takes all the width up to its maximum, and only then do the stretches on both
    // sides share what's left.
    middle->addWidget(text, 1);
    middle->addStretch();
}
