/*
 * Writes code into a document as one block without wrapping, and colors the spans that
 * SyntaxHighlighter finds. The base class calls write() again whenever it rewrites the document.
 */
#include "ui/markdown/views/CodeText.h"

#include "base/EnumTable.h"
#include "ui/markdown/parsing/SyntaxHighlighter.h"
#include "ui/Theme.h"

#include <QTextCursor>

namespace {

constexpr int lineHeight = 20;

// Indexed by the token's number.
constexpr auto colors = enumTable<SyntaxHighlighter::Token, DynamicColor>({
    {SyntaxHighlighter::Token::string, {0xA2470F, 0xF0B07A}},
    {SyntaxHighlighter::Token::number, {0x8A3FB0, 0xCFA6F2}},
    {SyntaxHighlighter::Token::keyword, {0x3553C4, 0x93A9FF}},
    {SyntaxHighlighter::Token::comment, {0x4B7556, 0x87B894}},
});

} // namespace

CodeText::CodeText(QString code, TextSelection& selection) : DocumentView(selection), m_code(code.remove(u'\r'))
{
    setFont(Theme::font(Theme::Text::monospaced));
    QTextOption option;
    option.setWrapMode(QTextOption::NoWrap);
    option.setTextDirection(Qt::LeftToRight);
    document().setDefaultTextOption(option);
    // This calls the virtual write(), so it has to wait until m_code is set and the base class is
    // built.
    rewrite();
}

void CodeText::write(QTextCursor& cursor)
{
    QTextBlockFormat lines;
    lines.setLineHeight(lineHeight, QTextBlockFormat::FixedHeight);
    cursor.setBlockFormat(lines);

    // One character replaces another, so positions found in m_code also hold here. The highlighter
    // still gets real line breaks, because its patterns end at them.
    const QString code = QString(m_code).replace(u'\n', QChar::LineSeparator);
    int end = 0;
    for (const auto& [start, length, token] : SyntaxHighlighter::spans(m_code)) {
        const QString text = code.sliced(start, length);
        QTextCharFormat format;
        format.setForeground(QColor(colors[int(token)]));
        if (text.isRightToLeft()) // Arabic letters have to be joined
            format.setFontStyleStrategy(QFont::PreferDefault);
        // In "let x = 5", the spans are 0 to 3 and 8 to 9, so this adds " x = " without color
        // before the 5.
        cursor.insertText(code.sliced(end, start - end), {});
        cursor.insertText(text, format);
        end = start + length;
    }
    cursor.insertText(code.sliced(end), {});
}
