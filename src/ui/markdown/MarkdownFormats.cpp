/*
 * Translates Markdown blocks into Qt's text formats. One part covers whole blocks, with their
 * indents, gaps and line heights, and the other writes their text with a format for each run.
 * Nearly all measures are multiples of the text size in the options, so everything scales
 * together.
 */
#include "ui/markdown/MarkdownFormats.h"

#include "ui/Theme.h"

#include <QTextCursor>

namespace {

using Kind = MarkdownBlock::Kind;

/// Of headings, against the text around them.
constexpr double headingSizes[] = {1, 1.45, 1.22, 1.08, 1};

// The level is an index into headingSizes and must be from 0 to 4. With a text size of 14, level 1
// gives 20.3, rounded to 20 pixels.
int headingSize(const MarkdownBlock& block, const MarkdownOptions& options)
{
    return qRound(options.textSize * headingSizes[block.headingLevel]);
}

/// Headings stand closer to what they announce than to what went before; the items of a list stand together.
double spaceBetween(const MarkdownBlock& above, const MarkdownBlock& block)
{
    // Results are multiples of the text size. The first match wins, so a heading below a rule gets
    // 1.6 or 1.3 instead of the rule's 1.
    if (block.kind == Kind::heading)
        return above.kind == Kind::heading ? 0.7 : block.headingLevel <= 2 ? 1.6 : 1.3;
    if (above.kind == Kind::heading)
        return 0.5;
    if (block.kind == Kind::rule || above.kind == Kind::rule)
        return 1;
    // Also applies to an item that follows a paragraph or code inside a list.
    if (block.kind == Kind::listItem && (above.kind == Kind::listItem || above.listDepth > 0))
        return 0.3;
    return block.listDepth > 0 ? 0.45 : 0.8;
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

double MarkdownFormats::baseline(int lineHeight)
{
    return lineHeight * 0.8;
}

int MarkdownFormats::indentWidth(const MarkdownOptions& options)
{
    return qRound(options.textSize * 1.6);
}

// `above` is null for the first block, which then gets no gap at the top.
QTextBlockFormat MarkdownFormats::blockFormat(const MarkdownBlock& block, const MarkdownBlock* above,
                                              const MarkdownOptions& options)
{
    QTextBlockFormat format;
    // Qt multiplies this by the indent width of the document, which has to be set to indentWidth()
    // for the markers to fit.
    format.setIndent(block.listDepth + block.quoteDepth);
    if (above)
        format.setTopMargin(qRound(options.textSize * spaceBetween(*above, block)));
    // The height is fixed, so a run in another font or size doesn't push lines apart. A level 1
    // heading of 20 pixels gets lines of 27.
    const int height = block.kind == Kind::heading ? qRound(headingSize(block, options) * 1.35)
                       : block.kind == Kind::rule  ? 1
                                                   : lineHeight(options);
    format.setLineHeight(height, QTextBlockFormat::FixedHeight);
    if (block.kind == Kind::listItem) {
        const int width = indentWidth(options);
        // The first line starts one step further left, where the marker stands, and the tab after
        // it leads back to the edge of the wrapped lines. With a text size of 14, the step is 22
        // pixels.
        format.setTextIndent(-width);
        // Wide numbers end in the next steps.
        format.setTabPositions({{double(width), QTextOption::LeftTab},
                                {width * 1.5, QTextOption::LeftTab},
                                {width * 2.0, QTextOption::LeftTab}});
    }
    if (block.quoteDepth > 0)
        format.setProperty(quoteDepth, block.quoteDepth);
    if (block.kind == Kind::rule)
        format.setProperty(isRule, true);
    return format;
}

void MarkdownFormats::writeText(QTextCursor& cursor, const MarkdownBlock& block, const MarkdownOptions& options)
{
    QTextCharFormat base;
    base.setForeground(QColor(block.quoteDepth > 0 ? Theme::Color::secondaryText : Theme::Color::text));
    if (block.kind == Kind::heading) {
        // Only headings set a size here. writeRuns() relies on that to tell whether code has to
        // follow a heading's size or the body's.
        base.setProperty(QTextFormat::FontPixelSize, headingSize(block, options));
        base.setFontWeight(QFont::DemiBold);
    }
    if (block.kind == Kind::listItem) {
        QTextCharFormat marker = base;
        marker.setForeground(QColor(Theme::Color::secondaryText));
        cursor.insertText(block.marker + u'\t', marker);
    }
    writeRuns(cursor, block.text, base, options);
}

void MarkdownFormats::writeRuns(QTextCursor& cursor, const StyledText& text, const QTextCharFormat& base,
                                const MarkdownOptions& options)
{
    for (const auto& [text, style] : text) {
        QTextCharFormat format = base;
        if (style.isBold)
            format.setFontWeight(QFont::DemiBold);
        if (style.isItalic)
            format.setFontItalic(true);
        if (style.isStruck)
            format.setFontStrikeOut(true);
        if (style.isCode) {
            format.setFontFamilies(Theme::font(Theme::Text::monospaced).families());
            // Code is slightly smaller than the text around it: 13 pixels in body text of 14, and
            // 18 in a heading of 20.
            const int size = base.hasProperty(QTextFormat::FontPixelSize) ? base.intProperty(QTextFormat::FontPixelSize)
                                                                          : options.textSize;
            format.setProperty(QTextFormat::FontPixelSize, qRound(size * 0.92));
            format.setProperty(isCode, true);
        }
        // Comes last, so that the link colour replaces the one from `base`.
        if (!style.link.isEmpty()) {
            format.setAnchor(true);
            format.setAnchorHref(style.link.toString(QUrl::FullyEncoded));
            format.setForeground(QColor(Theme::Color::accentText));
            format.setFontUnderline(true);
        }
        cursor.insertText(text, format);
    }
}
