#pragma once

#include <QString>

/// Makes the text fit where the selected text was. A model's answer has no whitespace around it, so it gets the
/// selection's, or it would run into the neighboring text. Code also gets the selection's indentation, because models
/// leave it out, either in the first line or in all lines.
QString replacementFor(const QString& selection, const QString& text, bool isCode);
/// Does the same for cells of a spreadsheet, which have tabs between them. The answer may be a Markdown table.
QString replacementForCells(const QString& selection, const QString& text);
/// Whether this is the text of more than one cell.
bool hasSeveralCells(const QString& selection);
