#pragma once

#include "guide/GuideBlock.h"

#include <QWidget>

/// A section's blocks in one column. In a wide window, the column stays narrow enough to read, and is centered.
class GuidePage : public QWidget
{
public:
    explicit GuidePage(const QList<GuideBlock>& blocks);
};
