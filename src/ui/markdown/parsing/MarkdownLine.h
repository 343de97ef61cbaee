#pragma once

#include <QStringView>

/// Functions that need only a single line of Markdown.
namespace MarkdownLine {

/// The length of the whitespace before the text.
qsizetype indentation(QStringView line);
/// How many times the mark is repeated at the start of the line.
qsizetype countLeading(QStringView line, QChar mark);

/// The backticks or tildes that open a block of code.
struct Fence
{
    qsizetype start = 0;
    qsizetype length = 0; ///< 0 if the line doesn't open a block
    QChar mark = {};

    explicit operator bool() const { return length > 0; }
    bool isClosedBy(QStringView line) const;
};

/// Finds a fence at the start of the line, after a list marker, or after text that ends with a colon.
Fence fenceOf(QStringView line);

} // namespace MarkdownLine
