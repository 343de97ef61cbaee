#pragma once

#include <QString>

/// Text from outside for a page of Markdown, where it must not become a heading, a sum without its asterisks or a link
/// to elsewhere.
namespace MarkdownEscapes {
/// Shows these lines as they are, but for their indentation.
QString text(const QString& text);
/// Shows the text in a block of code, which keeps everything.
QString codeBlock(const QString& text);
} // namespace MarkdownEscapes
