#pragma once

#include "codegen/request/GenerationOptions.h"
#include "ui/controls/EnumBox.h"

/// A combo box for the cases of an enum, with their display names. Offers all cases at first.
template <typename Option> class OptionBox : public EnumBox<Option>
{
public:
    OptionBox()
    {
        QList<Option> all;
        for (size_t index = 0; index < std::size(optionNames<Option>); ++index)
            all << Option(index);
        this->setMaxVisibleItems(int(all.size()));
        offer(all);
    }

    /// Keeps the current value if it's among these options. Otherwise, selects the first.
    void offer(const QList<Option>& options)
    {
        const Option before = this->value();
        this->clear();
        for (const Option option : options)
            this->addValue(option, displayName(option).toString());
        this->setValue(before);
    }
    void setTitle(Option option, const QString& title) { this->setItemText(this->findData(int(option)), title); }
};
