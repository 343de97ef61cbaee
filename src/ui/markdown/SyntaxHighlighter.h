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

/// In order, without overlaps.
QList<Span> spans(QStringView code);

} // namespace SyntaxHighlighter
