#pragma once

#include <QStringView>

/// What can be told from one line of Markdown.
namespace MarkdownLine {

/// The white space before the text.
qsizetype indentation(QStringView line);
/// Where the text begins, with a tab stop at every fourth column.
qsizetype columnOf(QStringView line);
/// The line without its white space before this column.
QStringView behind(QStringView line, qsizetype column);

bool isHeading(QStringView text);
/// "---", "***" or "___", of any length, also with spaces.
bool isRule(QStringView text);
/// How often the line begins with the mark.
qsizetype countOf(QStringView line, QChar mark);
/// The length of "- ", "* ", "+ ", "12. " or "12) " with the white space behind it, 0 without a marker.
qsizetype markerLength(QStringView text);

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
