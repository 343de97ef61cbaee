#pragma once

#include <QComboBox>

/// A pop-up button whose items stand for the values of an enum.
template <typename Value> class EnumBox : public QComboBox
{
public:
    void addValue(Value value, const QString& name) { addItem(name, int(value)); }

    Value value() const { return Value(currentData().toInt()); }
    /// One that isn't on offer changes nothing.
    void setValue(Value value)
    {
        if (const int index = findData(int(value)); index >= 0)
            setCurrentIndex(index);
    }
};
