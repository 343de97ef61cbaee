#pragma once

#include "ui/markdown/MarkdownOptions.h"
#include "ui/markdown/parsing/MarkdownBlock.h"

/// Rows of cells between "|", under a header that a line like "|---|:-:|" follows.
namespace MarkdownTable {

/// More stay text: nobody reads them, and they would hold up the window.
constexpr qsizetype mostRows = 400;

bool begins(QStringView header, QStringView lineBelow);
QList<Qt::Alignment> alignments(QStringView lineBelowHeader);
/// Exactly `count` cells: missing ones are empty, and the last takes what is too much.
QList<StyledText> cells(QStringView row, qsizetype count, const MarkdownOptions& options);

} // namespace MarkdownTable
