#pragma once

#include "ui/markdown/MarkdownOptions.h"
#include "ui/markdown/parsing/MarkdownBlock.h"

/// A model's answer as blocks to show, from top to bottom. What the options or the dialect don't know stays text.
QList<MarkdownBlock> parseMarkdown(const QString& markdown, const MarkdownOptions& options);
