/*
 * Sets up a tab bar without a base line, stretching, or scroll buttons; long names are shortened.
 */
#include "ui/controls/SegmentedControl.h"

SegmentedControl::SegmentedControl(const QStringList& segments)
{
    setDrawBase(false);
    setExpanding(false);
    setUsesScrollButtons(false);
    setElideMode(Qt::ElideRight);
    for (const QString& segment : segments)
        addTab(segment);
}
