#pragma once

#include "codegen/request/GenerationOptions.h"
#include "ui/controls/EnumBox.h"

/// A combo box for the cases of an enum, with their display names. Offers all cases at first.
template <typename Option> class OptionBox : public EnumBox<Option>
{
public:
    OptionBox()
    {
        QList<Option> allOptions;
        for (size_t index = 0; index < std::size(optionNames<Option>); ++index)
            allOptions << Option(index);
        this->setMaxVisibleItems(int(allOptions.size()));
        offer(allOptions);
    }

    /// Keeps the current value if it's among these options. Otherwise, selects the first.
    void offer(const QList<Option>& options)
    {
        const Option selectedOption = this->value();
        this->clear();
        for (const Option option : options)
            this->addValue(option, displayName(option).toString());
        this->setValue(selectedOption);
    }
    void setTitle(Option option, const QString& title) { this->setItemText(this->findData(int(option)), title); }
};
