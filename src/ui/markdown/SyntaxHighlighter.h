#pragma once

#include <QList>
#include <QStringView>

/// Finds what is worth a colour in code, by rules that fit most languages.
namespace SyntaxHighlighter {

enum class Token { string, number, keyword, comment };

struct Span
{
    qsizetype start = 0;
    qsizetype length = 0;
    Token token = Token::string;

    bool operator==(const Span&) const = default;
};

inline bool isWordCharacter(QChar c)
{
    return c.isLetterOrNumber() || c == u'_';
}

/// In order, without overlaps. The time grows with the length alone.
QList<Span> spans(QStringView code);

} // namespace SyntaxHighlighter
