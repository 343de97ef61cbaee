/*
 * Keeps each enum value as a number in its tab's data, so the order of the segments is independent
 * of the enum.
 */
#pragma once

#include "ui/controls/SegmentedControl.h"

/// A segmented control for the values of an enum.
template <typename Value> class EnumSegments : public SegmentedControl
{
public:
    EnumSegments() : SegmentedControl({}) {}

    void addValue(Value value, const QString& name) { setTabData(addTab(name), int(value)); }

    // Without any segments, this is the value with the number 0.
    Value value() const { return Value(tabData(currentIndex()).toInt()); }
    void setValue(Value value)
    {
        for (int index = 0; index < count(); ++index) {
            if (tabData(index) == int(value))
                setCurrentIndex(index);
        }
    }
};
