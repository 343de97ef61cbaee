#pragma once

#include <QLineEdit>

/// A field for what to do with the text that is selected in another program. Some programs deselect their text as soon
/// as another one owns the X11 selection "PRIMARY". For that reason, text selected in this field never becomes that
/// selection.
class RequestField : public QLineEdit
{
public:
    using QLineEdit::QLineEdit;

protected:
    void keyPressEvent(QKeyEvent* event) override;
    void mouseReleaseEvent(QMouseEvent* event) override;
};
