#pragma once

#include <QStringView>

/// What can be told from one line of Markdown.
namespace MarkdownLine {

/// The white space before the text.
qsizetype indentation(QStringView line);
/// How often the line begins with the mark.
qsizetype countOf(QStringView line, QChar mark);

/// The backticks or tildes that open a block of code.
struct Fence
{
    qsizetype start = 0;
    qsizetype length = 0; ///< 0 when the line opens none
    QChar mark = {};

    explicit operator bool() const { return length > 0; }
    bool isClosedBy(QStringView line) const;
};

/// A fence stands at the start of its line, behind the marker of a list's item, or behind a text and its colon.
Fence fenceOf(QStringView line);

} // namespace MarkdownLine
