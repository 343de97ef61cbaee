#include "ui/markdown/CodeText.h"

#include "ui/markdown/SyntaxHighlighter.h"
#include "ui/Theme.h"

#include <QTextCursor>

namespace {

/// In the order of the tokens.
constexpr DynamicColor colors[] = {
    {0xA2470F, 0xF0B07A},
    {0x8A3FB0, 0xCFA6F2},
    {0x3553C4, 0x93A9FF},
    {0x4B7556, 0x87B894},
};

} // namespace

CodeText::CodeText(const QString& code, TextSelection& selection, QWidget* parent)
    : DocumentView(selection, parent), m_code(code)
{
    QTextOption option;
    option.setWrapMode(QTextOption::NoWrap);
    document().setDefaultTextOption(option);
    setFont(Theme::font(Theme::Text::monospaced));
    rewrite();
}

void CodeText::write(QTextCursor& cursor)
{
    QTextBlockFormat lines;
    lines.setLineHeight(20, QTextBlockFormat::FixedHeight);
    lines.setLayoutDirection(Qt::LeftToRight);
    cursor.setBlockFormat(lines);

    QTextCharFormat format;
    qsizetype end = 0;
    const auto writeTo = [&](qsizetype next, DynamicColor color) {
        format.setForeground(QColor(color));
        cursor.insertText(m_code.sliced(end, next - end), format);
        end = next;
    };
    for (const auto& [start, length, token] : SyntaxHighlighter::spans(m_code)) {
        writeTo(start, Theme::Color::text);
        writeTo(start + length, colors[int(token)]);
    }
    writeTo(m_code.size(), Theme::Color::text);
}
