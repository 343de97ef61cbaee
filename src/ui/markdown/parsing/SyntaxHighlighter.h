#pragma once

#include <QList>
#include <QStringView>

/// Finds what is worth a colour in code, by rules that fit most languages.
namespace SyntaxHighlighter {

enum class Token { string, number, keyword, comment };

/// Small, since a megabyte of code has a quarter of a million.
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

/// In order, without overlaps; none in a plain text. `language` is what the fence names, if anything. The time grows
/// with the length alone.
QList<Span> spans(QStringView code, const QString& language = {});

} // namespace SyntaxHighlighter
