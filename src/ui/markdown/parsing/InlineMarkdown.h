#pragma once

#include "ui/markdown/MarkdownOptions.h"
#include "ui/markdown/parsing/MarkdownBlock.h"

/// One line's code, emphasis and links. Marks without a partner stay text, and so do links that lead anywhere but to a
/// web page or a mail. Takes time in proportion to the length of any line.
StyledText styledText(QStringView line, const MarkdownOptions& options);
