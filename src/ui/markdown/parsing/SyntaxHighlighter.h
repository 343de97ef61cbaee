#pragma once

#include <QList>
#include <QString>

/// Finds the parts of code that should be colored, with the same rules for all languages.
namespace SyntaxHighlighter {

enum class Token { string, number, keyword, comment };

struct Span
{
    int start = 0;
    int length = 0;
    Token token = Token::string;
};

/// Returns the spans in order and without overlaps.
QList<Span> spans(const QString& code);

} // namespace SyntaxHighlighter
