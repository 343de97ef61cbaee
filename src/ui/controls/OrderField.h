#pragma once

#include "ui/controls/PasteableTextField.h"

/// A line that tells what to do with a text that is marked in another program. Some programs drop their mark as soon as
/// another one has any, so what is selected here isn't offered as the mark (the X11 selection "PRIMARY").
class OrderField : public PasteableTextField
{
    Q_OBJECT

public:
    using PasteableTextField::PasteableTextField;

protected:
    void keyPressEvent(QKeyEvent* event) override;
    void mouseReleaseEvent(QMouseEvent* event) override;
};
