#pragma once

#include "ui/markdown/parsing/MarkdownBlock.h"

#include <QScrollArea>

/// Release notes to read, select and scroll.
class ReleaseNotesView : public QScrollArea
{
    Q_OBJECT

public:
    ReleaseNotesView(const QList<MarkdownBlock>& blocks, int textSize);
};
