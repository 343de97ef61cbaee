#pragma once

#include "ui/layout/ScrollView.h"
#include "ui/markdown/parsing/MarkdownBlock.h"

/// Release notes that can be scrolled and selected.
class ReleaseNotesView : public ScrollView
{
    Q_OBJECT

public:
    ReleaseNotesView(const QList<MarkdownBlock>& blocks, int textSize);
};
