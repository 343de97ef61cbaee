#pragma once

#include "ui/markdown/MarkdownOptions.h"
#include "ui/markdown/parsing/MarkdownBlock.h"

#include <QTextFormat>

class QTextCursor;

/// The typography of Markdown: fonts, gaps, and colors for the blocks of a text document.
namespace MarkdownFormats {

/// Custom properties of text formats. The widgets that show the documents handle them.
enum Property {
    quoteDepth = QTextFormat::UserProperty,
    quoteIndent, ///< how many levels the quote's first bar is indented
    isRule,
    marker,        ///< of a list item: goes before its text, even in copied text
    isLaterCell,   ///< its text comes after that of the cell to its left
    isEarlierCell, ///< in a right-to-left table, its text comes before that of the cell to its left
};

/// Added around code within text. Otherwise, its brackets and periods would be out of order in right-to-left sentences.
/// They aren't copied.
constexpr QChar codeBegins(0x2066);
constexpr QChar codeEnds(0x2069);

QFont textFont(const MarkdownOptions& options);
int lineHeight(const MarkdownOptions& options);
/// The width of one level of lists and quotes.
int indentWidth(const MarkdownOptions& options);

/// `blockAbove` is null for the first block.
QTextBlockFormat blockFormat(const MarkdownBlock& block, const MarkdownBlock* blockAbove,
                             const MarkdownOptions& options);
void writeText(QTextCursor& cursor, const MarkdownBlock& block, const MarkdownOptions& options);
void writeRuns(QTextCursor& cursor, const StyledText& text, const QTextCharFormat& base,
               const MarkdownOptions& options);

} // namespace MarkdownFormats
