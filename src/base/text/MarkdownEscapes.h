#pragma once

#include <QString>

/// Escapes text from outside for a Markdown page, so that the text can't turn into a heading or a link to somewhere
/// else, or lose its asterisks, as in "2*3*4".
namespace MarkdownEscapes {
/// Shows the lines unchanged, except for their indentation.
QString text(const QString& text);
/// Shows the text in a code block, completely unchanged.
QString codeBlock(const QString& text);
} // namespace MarkdownEscapes
