#pragma once

#include "ui/markdown/parsing/MarkdownBlock.h"

/// Reads the simple markup of release notes into blocks of plain text. Very long notes are cut off.
namespace ReleaseNotes {

/// Understands three levels of headings, and bullets. Removes "**".
QList<MarkdownBlock> forAlert(const QString& notes);
/// Understands "## " headings and bullets. A backslash followed by an n is a line break.
QList<MarkdownBlock> forPage(const QString& notes);

} // namespace ReleaseNotes
