#pragma once

#include "guide/GuideBlock.h"

#include <QWidget>

/// The blocks of one section as a column to read. In a wide window its lines stop growing, and it stands in the middle.
class GuidePage : public QWidget
{
public:
    explicit GuidePage(const QList<GuideBlock>& blocks);
};
