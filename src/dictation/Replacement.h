#pragma once

#include <QString>

/// Makes the text fit where the selected text was. A model's answer has no whitespace around it, so it gets the
/// selection's, or it would run into the neighboring text. Code also gets the indentation of the selected lines.
QString replacementFor(const QString& selection, const QString& text, bool isCode);
/// The indentation that all lines of the code have. The first one often lacks it, because people select code from its
/// first letter on, and models begin with a letter. If it may open a block, the next line may be one step further
/// right.
QString indentationOf(const QString& code, bool mayOpenBlock = false);
/// Code for a line with this indentation, which its other lines get, too.
QString codeInLine(const QString& indentation, QString code);
/// Moves the code to the left margin.
QString unindented(QString code, bool mayOpenBlock = false);
/// Like `replacementFor`, for cells of a spreadsheet, which have tabs between them. The answer may be a Markdown table.
QString replacementForCells(const QString& selection, const QString& text);
/// Whether this is the text of more than one cell.
bool hasSeveralCells(const QString& selection);
