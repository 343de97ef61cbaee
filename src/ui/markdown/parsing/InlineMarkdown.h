#pragma once

#include "ui/markdown/parsing/MarkdownBlock.h"

/// Reads bold text, code, links and the like in texts that hold Markdown so far. Links may get their addresses from
/// anywhere in the answer.
void readInlineMarks(QList<MarkdownBlock>& blocks, bool isRich);
