#pragma once

#include "wizard/groups/OptionBox.h"

#include <functional>

/// A combo box with a short description of its current value below it.
class DescribedBox : public QWidget
{
public:
    /// Takes the text ids of the descriptions. Values without one have no description.
    template <typename Option>
    DescribedBox(OptionBox<Option>* box, const QMap<Option, const char*>& descriptionIds)
        : DescribedBox(box, [box, descriptionIds] { return descriptionIds.value(box->value()); })
    {
    }

private:
    DescribedBox(QComboBox* box, const std::function<const char*()>& descriptionId);
};
