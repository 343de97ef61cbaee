#pragma once

#include "platform/Pasteboard.h"

#include <QMimeData>

/// What an application has copied at Quorin's wish. Beside the text, its formats tell what the text leaves out.
namespace X11SelectionCopy {
/// Whether LibreOffice has copied it with its own X11 interface, and not with GTK's or Qt's. For two seconds that
/// remembers in which formats a text was offered, and takes the next one's for the same.
bool isOfPlainLibreOffice(const QMimeData& copy);
/// Some web editors copy the line of the caret when nothing is selected. This may be such a copy if the caret stands
/// alone, and is one if the editor says so.
bool isOfCaretLine(const QMimeData& copy, bool isCaretAlone);
/// Cells are those of LibreOffice Calc, which pastes them at the next Return.
Pasteboard::SelectionKind kind(const QMimeData& copy);
/// What will be replaced. LibreOffice writes the bullets and numbers of a list as text, which it adds again.
QString text(const QMimeData& copy);
} // namespace X11SelectionCopy
