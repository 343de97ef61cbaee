#pragma once

#include "platform/Pasteboard.h"

#include <QMimeData>

/// What an application has copied at Quorin's request. The formats reveal more than the text alone.
namespace X11SelectionCopy {
/// Whether it was copied by LibreOffice with its plain X11 interface, instead of GTK's or Qt's. That interface
/// remembers for two seconds which formats were offered, and assumes that the next offer has the same ones.
bool isOfPlainLibreOffice(const QMimeData& copy);
/// If nothing is selected, some web editors copy the caret's line. This may be such a copy if there's only a caret, and
/// it certainly is if the editor says so.
bool isOfCaretLine(const QMimeData& copy, bool isCaretAlone);
/// Cells are from LibreOffice Calc, which pastes them the next time Enter is pressed.
Pasteboard::SelectionKind kind(const QMimeData& copy);
/// The text that will be replaced. LibreOffice copies a list's bullets and numbers as text, but then adds them again.
QString text(const QMimeData& copy);
} // namespace X11SelectionCopy
