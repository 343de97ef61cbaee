#pragma once

#include "wizard/groups/OptionBox.h"

#include <functional>

/// A combo box with a short description of its current value below it.
class DescribedBox : public QWidget
{
public:
    /// `descriptionIds` contains translation IDs. Values that aren't in it are shown without a description.
    template <typename Option>
    DescribedBox(OptionBox<Option>* box, const QMap<Option, const char*>& descriptionIds)
        : DescribedBox(box, [box, descriptionIds] { return descriptionIds.value(box->value()); })
    {
    }

private:
    DescribedBox(QComboBox* box, const std::function<const char*()>& descriptionId);
};
