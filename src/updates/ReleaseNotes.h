#pragma once

#include "ui/markdown/parsing/MarkdownBlock.h"

/// The light markup of release notes, as blocks of plain runs. Very long notes are cut.
namespace ReleaseNotes {

/// Three sizes of heading, and bullets; "**" is dropped.
QList<MarkdownBlock> forAlert(const QString& notes);
/// "## " headings and bullets; a backslash and an n break the line.
QList<MarkdownBlock> forPage(const QString& notes);

} // namespace ReleaseNotes
