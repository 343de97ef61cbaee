/*
 * Lays out a piece of code and looks for the glyphs of its single characters among those to be
 * drawn, which reveals a ligature. This is done for code within a sentence, where the block's
 * formats choose the font, and for the monospaced font itself.
 */
#include "ui/markdown/views/MarkdownFormats.h"

#include "ui/Theme.h"

#include <gtest/gtest.h>
#include <QGlyphRun>
#include <QTextBlock>
#include <QTextCursor>
#include <QTextDocument>
#include <QTextLayout>

using namespace Qt::StringLiterals;

namespace {
const QString code = u"a!=b"_s;

/// Whether each character of the code is drawn as typed. Typefaces for code can draw "!=" as a single sign.
bool isDrawnAsTyped(const QString& text, const QFont& font, const QList<QTextLayout::FormatRange>& formats = {})
{
    QTextLayout layout(text, font);
    layout.setFormats(formats);
    layout.beginLayout();
    layout.createLine();
    layout.endLayout();
    // Fallback fonts or formats can split the text into several runs, and one with all four glyphs
    // in a row is enough. They are looked up in the run's own font, since glyph numbers differ
    // between fonts.
    return std::ranges::any_of(layout.glyphRuns(), [](const QGlyphRun& run) {
        const QList<quint32> drawn = run.glyphIndexes();
        const QList<quint32> typed = run.rawFont().glyphIndexesForString(code);
        return !std::ranges::search(drawn, typed).empty();
    });
}
} // namespace

TEST(MarkdownFormatsTest, ShowsCodeAsTyped)
{
    QTextDocument sentence;
    QTextCursor cursor(&sentence);
    MarkdownFormats::writeRuns(cursor, {{code, {.isCode = true}}}, {}, {});
    const QTextBlock block = sentence.firstBlock();
    EXPECT_TRUE(isDrawnAsTyped(block.text(), MarkdownFormats::textFont({}), block.textFormats()));
    EXPECT_TRUE(isDrawnAsTyped(code, Theme::font(Theme::Text::monospaced)));
}
