/*
 * Puts blocks that are already parsed into one scrollable text widget with its own selection.
 */
#include "updates/ReleaseNotesView.h"

#include "ui/markdown/views/MarkdownText.h"
#include "ui/markdown/views/TextSelection.h"

ReleaseNotesView::ReleaseNotesView(const QList<MarkdownBlock>& blocks, int textSize)
{
    setWidget(new MarkdownText(blocks, {.textSize = textSize}, *new TextSelection(this)));
}
