#pragma once

#include "codegen/request/GenerationOptions.h"
#include "ui/controls/EnumBox.h"

/// A choice among the cases of an option; at first all of them, under their display names.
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

    /// The value stays while it is among these, and else becomes the first.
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
