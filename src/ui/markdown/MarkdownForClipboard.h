#pragma once

#include "platform/Pasteboard.h"

/// A model's answer for the clipboard: as it was written, and formatted for programs that support more than plain text.
Pasteboard::Contents markdownForClipboard(const QString& markdown);
/// Like `markdownForClipboard`, but only formats text that contains a table. Other text stays plain, even if some of
/// its characters look like Markdown. `isForMail` means that it will be pasted into an email.
Pasteboard::Contents tablesForClipboard(const QString& text, bool isForMail);
/// Makes each line an item of a list.
Pasteboard::Contents listForClipboard(const QString& lines);
/// If the whole text is a table, returns a line for each row, with tabs between the cells. Otherwise, returns the text.
QString withTabsBetweenCells(const QString& text);
