#pragma once

#include "ui/markdown/MarkdownOptions.h"
#include "ui/markdown/parsing/MarkdownBlock.h"

/// Splits a model's answer into the blocks to show, from top to bottom. Marks that the options or the parser don't
/// support stay plain text.
QList<MarkdownBlock> parseMarkdown(const QString& markdown, const MarkdownOptions& options);
