#pragma once

#include "wizard/groups/OptionBox.h"

#include <functional>

/// A combo box with a few words on its present value below it.
class DescribedBox : public QWidget
{
public:
    /// The text ids for those values of which there is something to say.
    template <typename Option>
    DescribedBox(OptionBox<Option>* box, const QMap<Option, const char*>& descriptionIds)
        : DescribedBox(box, [box, descriptionIds] { return descriptionIds.value(box->value()); })
    {
    }

private:
    DescribedBox(QComboBox* box, const std::function<const char*()>& descriptionId);
};
