#pragma once

#include <QString>

/// Makes the text fit where the selected text was. A model's answer has no whitespace around it, so it gets the
/// selection's, or it would run into the neighboring text. Code also gets the selection's indentation, because models
/// leave it out, either in the first line or in all lines.
QString replacementFor(const QString& selection, const QString& text, bool isCode);
/// What's probably before the selected code in its first line, if that's only an indentation that the selection leaves
/// out.
QString indentationBefore(const QString& selection);
/// Code for the place right after `line`, the beginning of a line: its other lines begin where that one does. If it
/// belongs below that line, or further to the left, it begins with a line break. `after` is the text after that place,
/// up to the next line that isn't blank, if that's known.
QString codeInLine(const QString& line, const QString& code, const QString& after = {});
/// Code for the place right after `last`: on a new line with the right indentation, unless it continues the line.
/// `below` is the indentation of the line below that place.
QString codeAfter(const QString& last, const QString& code, const QString& below = {});
/// Like `replacementFor`, for cells of a spreadsheet, which have tabs between them. The answer may be a Markdown table.
QString replacementForCells(const QString& selection, const QString& text);
/// Whether this is the text of more than one cell.
bool hasSeveralCells(const QString& selection);
