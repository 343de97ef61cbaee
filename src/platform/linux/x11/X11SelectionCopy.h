#pragma once

#include "platform/Pasteboard.h"

#include <QMimeData>

/// What an application has copied at Quorin's request. The formats reveal more than the text alone.
namespace X11SelectionCopy {
/// Whether this comes from a LibreOffice that uses its plain X11 interface instead of GTK or Qt. That interface
/// remembers for two seconds which formats were offered, and assumes that the next offer has the same ones.
bool isOfPlainLibreOffice(const QMimeData& copy);
/// Whether this may be just the caret's line, which some web editors copy if nothing is selected. It may be if there's
/// only a caret, and it definitely is if the editor says so.
bool isOfCaretLine(const QMimeData& copy, bool isCaretAlone);
/// What was selected. Cells are special: after a copy, LibreOffice Calc pastes them the next time Enter is pressed.
Pasteboard::SelectionKind kind(const QMimeData& copy);
/// The text that will be replaced. LibreOffice copies a list's bullets and numbers as text, but then adds them again.
QString text(const QMimeData& copy);
} // namespace X11SelectionCopy
