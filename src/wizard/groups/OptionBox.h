#pragma once

#include "codegen/request/GenerationOptions.h"

#include <QComboBox>

/// A choice among the cases of an option; at first all of them, under their display names.
template <typename Option> class OptionBox : public QComboBox
{
public:
    OptionBox()
    {
        QList<Option> all;
        for (size_t index = 0; index < std::size(optionNames<Option>); ++index)
            all << Option(index);
        setMaxVisibleItems(int(all.size()));
        offer(all);
    }

    Option value() const { return Option(currentData().toInt()); }
    /// One that isn't on offer changes nothing.
    void setValue(Option option)
    {
        if (const int index = findData(int(option)); index >= 0)
            setCurrentIndex(index);
    }

    /// The value stays while it is among these, and else becomes the first.
    void offer(const QList<Option>& options)
    {
        const Option before = value();
        clear();
        for (const Option option : options)
            addItem(displayName(option).toString(), int(option));
        setValue(before);
    }
    void setTitle(Option option, const QString& title) { setItemText(findData(int(option)), title); }
};
