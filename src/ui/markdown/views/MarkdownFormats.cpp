/*
 * Translates parsed Markdown blocks into the formats of a QTextDocument. blockFormat() sets the
 * gaps, indents and line heights of a block and attaches custom properties, which the views read
 * when they paint and copy. writeText() picks a base format for the block, and writeRuns() lays
 * the style of each run over it. Sizes derive from the text size in the options, so everything
 * scales together.
 */
#include "ui/markdown/views/MarkdownFormats.h"

#include "ui/Theme.h"

#include <QTextCursor>

namespace {

using Kind = MarkdownBlock::Kind;

/// The sizes of headings, relative to body text.
constexpr double headingSizes[] = {1, 1.45, 1.22, 1.08, 1};

// The level is an index into the table, so it has to be from 0 to 4. With text of 15 pixels, level
// 1 gives 21.75, rounded to 22.
int headingSize(const MarkdownBlock& block, const MarkdownOptions& options)
{
    return qRound(options.textSize * headingSizes[block.headingLevel]);
}

/// Headings are closer to the text below them than to the text above, and the items of a list are close together.
double spaceBetween(const MarkdownBlock& blockAbove, const MarkdownBlock& block)
{
    // The order of these checks matters: a heading below a rule gets the gap of a heading, not
    // that of the rule.
    if (block.kind == Kind::heading)
        return blockAbove.kind == Kind::heading ? 0.7 : block.headingLevel <= 2 ? 1.6 : 1.3;
    if (blockAbove.kind == Kind::heading)
        return 0.5;
    if (block.kind == Kind::rule || blockAbove.kind == Kind::rule)
        return 1;
    // Items directly below each other get 0.3. An item below another kind of block in a list, such
    // as a second paragraph, gets 0.8 to stand apart from it.
    if (block.kind == Kind::listItem && blockAbove.listDepth > 0)
        return blockAbove.kind == Kind::listItem ? 0.3 : 0.8;
    return block.listDepth > 0 ? 0.45 : 0.8;
}

// Starts from the base and changes only what the run's style asks for, so a run in a heading that
// isn't bold itself keeps the heading's weight. The link comes last because its color replaces
// that of the base.
QTextCharFormat runFormat(const StyledRun& run, const QTextCharFormat& base, const MarkdownOptions& options)
{
    const TextStyle& style = run.style;
    QTextCharFormat format = base;
    if (style.isBold)
        format.setFontWeight(QFont::DemiBold);
    format.setFontItalic(style.isItalic);
    format.setFontStrikeOut(style.isStruck);
    if (style.isCode) {
        // Only headings set a size in their base, so other code scales from the text size: 15
        // becomes 14, while code in a heading of 22 becomes 20.
        const int size = base.intProperty(QTextFormat::FontPixelSize);
        const QFont font = Theme::font(Theme::Text::monospaced);
        format.setFontFamilies(font.families());
        if (!run.text.isRightToLeft()) // Arabic letters have to be joined
            format.setFontStyleStrategy(font.styleStrategy());
        format.setProperty(QTextFormat::FontPixelSize, qRound((size > 0 ? size : options.textSize) * 0.92));
        format.setBackground(QColor(Theme::Color::track));
    }
    if (!style.link.isEmpty()) {
        format.setAnchor(true);
        format.setAnchorHref(style.link.toString(QUrl::FullyEncoded));
        format.setForeground(QColor(Theme::Color::accentText));
        format.setFontUnderline(true);
    }
    return format;
}

} // namespace

QFont MarkdownFormats::textFont(const MarkdownOptions& options)
{
    QFont font = Theme::font(Theme::Text::body);
    font.setPixelSize(options.textSize);
    return font;
}

int MarkdownFormats::lineHeight(const MarkdownOptions& options)
{
    return qRound(options.textSize * 1.55);
}

int MarkdownFormats::indentWidth(const MarkdownOptions& options)
{
    return options.textSize * 2;
}

// Gaps are top margins only, so each one depends on the block above, and the first block has none.
// With text of 15 pixels, a paragraph below another gets 15 * 0.8 = 12.
QTextBlockFormat MarkdownFormats::blockFormat(const MarkdownBlock& block, const MarkdownBlock* blockAbove,
                                              const MarkdownOptions& options)
{
    QTextBlockFormat format;
    format.setIndent(block.listDepth + block.quoteDepth);
    if (blockAbove)
        format.setTopMargin(qRound(options.textSize * spaceBetween(*blockAbove, block)));
    // The heading's height comes from its own size: 22 gives 30 pixels, where body text of 15 gets
    // 23.
    const int height = block.kind == Kind::heading ? qRound(headingSize(block, options) * 1.35)
                       : block.kind == Kind::rule  ? 1
                                                   : lineHeight(options);
    format.setLineHeight(height, QTextBlockFormat::FixedHeight);
    if (block.kind == Kind::listItem)
        format.setProperty(marker, block.marker);
    if (block.quoteDepth > 0) {
        format.setProperty(quoteDepth, block.quoteDepth);
        format.setProperty(quoteIndent, block.listsAroundQuote);
    }
    if (block.kind == Kind::rule)
        format.setProperty(isRule, true);
    return format;
}

void MarkdownFormats::writeText(QTextCursor& cursor, const MarkdownBlock& block, const MarkdownOptions& options)
{
    QTextCharFormat base;
    base.setForeground(QColor(block.quoteDepth > 0 ? Theme::Color::secondaryText : Theme::Color::text));
    if (block.kind == Kind::heading) {
        // runFormat() reads this size back to scale code within the heading.
        base.setProperty(QTextFormat::FontPixelSize, headingSize(block, options));
        base.setFontWeight(QFont::DemiBold);
    }
    writeRuns(cursor, block.text, base, options);
}

void MarkdownFormats::writeRuns(QTextCursor& cursor, const StyledText& text, const QTextCharFormat& base,
                                const MarkdownOptions& options)
{
    for (const StyledRun& run : text) {
        // The marks use the base format, so they stay outside the code's own. They count as
        // characters of the document until textBetween() removes them.
        if (run.style.isCode)
            cursor.insertText(codeBegins, base);
        cursor.insertText(run.text, runFormat(run, base, options));
        if (run.style.isCode)
            cursor.insertText(codeEnds, base);
    }
}
