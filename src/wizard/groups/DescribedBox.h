#pragma once

#include <QWidget>

class QComboBox;

/// A combo box with a few words on its present value below it.
class DescribedBox : public QWidget
{
public:
    /// A text id for each value of the box, null where there is nothing to say.
    DescribedBox(QComboBox* box, const QList<const char*>& descriptionIds);
};
