#pragma once

#include <QList>
#include <QStringView>

/// Finds the parts of code that should be colored, with rules that work for most languages.
namespace SyntaxHighlighter {

enum class Token { string, number, keyword, comment };

/// Keep it small: a megabyte of code has a quarter of a million of these.
struct Span
{
    int start = 0;
    int length = 0;
    Token token = Token::string;

    bool operator==(const Span&) const = default;
};

inline bool isWordCharacter(QChar c)
{
    return c.isLetterOrNumber() || c == u'_';
}

/// Returns the spans in order and without overlaps, or none for plain text. `language` is the name after the fence, if
/// there is one. The time depends only on the length of the code.
QList<Span> spans(QStringView code, const QString& language = {});

} // namespace SyntaxHighlighter
