#pragma once

#include "platform/Pasteboard.h"

#include <QMimeData>

/// What an application has copied at Quorin's request. The formats reveal more than the text alone.
namespace X11SelectionCopy {
/// Whether the copy comes from a LibreOffice that uses its plain X11 interface instead of GTK or Qt. That interface
/// remembers for two seconds which formats were offered, and assumes that the next offer has the same ones.
bool isFromPlainLibreOffice(const QMimeData& copy);
/// Whether the copy may be just the line with the caret, which some web editors copy if nothing is selected. That's
/// possible if `hasOnlyCaret` is true, and certain if the editor says so.
bool isCaretLine(const QMimeData& copy, bool hasOnlyCaret);
/// What was selected. Cells are special: after a copy, LibreOffice Calc pastes them the next time Enter is pressed.
Selection::Kind kind(const QMimeData& copy);
/// Whether Firefox or Thunderbird has copied nothing but items of a list, without others nested in them.
bool isList(const QMimeData& copy);
/// The text that will be replaced, without the list bullets and numbers that LibreOffice adds again when pasting, and
/// without the blank line that Chromium adds after a paragraph.
QString text(const QMimeData& copy);
} // namespace X11SelectionCopy
