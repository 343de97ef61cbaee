#pragma once

#include <QComboBox>

/// A combo box for the values of an enum.
template <typename Value> class EnumBox : public QComboBox
{
public:
    void addValue(Value value, const QString& name) { addItem(name, int(value)); }

    Value value() const { return Value(currentData().toInt()); }
    /// Does nothing if the value isn't in the list.
    void setValue(Value value)
    {
        if (const int index = findData(int(value)); index >= 0)
            setCurrentIndex(index);
    }
};
