#pragma once

#include "ui/markdown/MarkdownOptions.h"
#include "ui/markdown/parsing/MarkdownBlock.h"

#include <QRegularExpression>
#include <QTextFormat>

class QTextCursor;

/// How Markdown is set: type, distances and colours for the blocks of a text document.
namespace MarkdownFormats {

/// What text formats don't know, and the documents' widgets see to.
enum Property {
    isCode = QTextFormat::UserProperty,
    quoteDepth,
    quoteIndent, ///< the steps before its first bar
    isRule,
    marker,        ///< of a list's item: stands before its text, and before a copy of it
    isFurtherCell, ///< of a table's row
    isEarlierCell, ///< of a row that is read from right to left
};

/// Stands in endless words, which would take endless time to break anywhere else. Copies go without it.
constexpr QChar breakHere(0x200B);
/// Around code within a sentence that is read from right to left, which would turn its brackets and points about.
/// Copies go without them, too.
constexpr QChar codeBegins(0x2066);
constexpr QChar codeEnds(0x2069);

QFont textFont(const MarkdownOptions& options);
/// Runs of letters that join or change with those beside them. They need the shaping that other code goes without.
const QRegularExpression& joinedLetters();
int lineHeight(const MarkdownOptions& options);
/// Where letters stand in a line of this height, from its top; text documents do the same.
double baseline(int lineHeight);
/// One step of lists and quotes.
int indentWidth(const MarkdownOptions& options);

/// `above` is null for the first block.
QTextBlockFormat blockFormat(const MarkdownBlock& block, const MarkdownBlock* above, const MarkdownOptions& options);
void writeText(QTextCursor& cursor, const MarkdownBlock& block, const MarkdownOptions& options);
void writeRuns(QTextCursor& cursor, const StyledText& text, const QTextCharFormat& base,
               const MarkdownOptions& options);

} // namespace MarkdownFormats
