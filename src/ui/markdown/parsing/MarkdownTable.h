#pragma once

#include "ui/markdown/parsing/MarkdownBlock.h"

/// The lines of a table, as in "| a | b |".
namespace MarkdownTable {

/// Whether the second of these lines parts a header from its rows, as in "|---|:-:|".
bool begins(QStringView header, QStringView delimiters);
QList<Qt::Alignment> alignments(QStringView delimiters);
/// The last cell takes what is too much.
QList<StyledText> row(QStringView line, qsizetype columns);

} // namespace MarkdownTable
