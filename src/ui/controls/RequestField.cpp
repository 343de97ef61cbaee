/*
 * Catches the two ways in which `QLineEdit` would take over the X11 selection: shortcuts that
 * select text, and releasing the left mouse button. The shortcuts are looked up in a table and
 * carried out by functions that only change the field; other keys go on to `QLineEdit`.
 */
#include "ui/controls/RequestField.h"

#include <algorithm>
#include <QKeyEvent>
#include <QLineEdit>

void RequestField::keyPressEvent(QKeyEvent* event)
{
    // These functions select the same text as the keyboard shortcuts, but don't change the X11 selection.
    static constexpr struct
    {
        QKeySequence::StandardKey keys;
        void (*select)(QLineEdit& field);
    } selecting[] = {
        {QKeySequence::SelectAll, [](QLineEdit& field) { field.selectAll(); }},
        {QKeySequence::SelectNextChar, [](QLineEdit& field) { field.cursorForward(true); }},
        {QKeySequence::SelectPreviousChar, [](QLineEdit& field) { field.cursorBackward(true); }},
        {QKeySequence::SelectNextWord, [](QLineEdit& field) { field.cursorWordForward(true); }},
        {QKeySequence::SelectPreviousWord, [](QLineEdit& field) { field.cursorWordBackward(true); }},
        {QKeySequence::SelectStartOfLine, [](QLineEdit& field) { field.home(true); }},
        {QKeySequence::SelectStartOfBlock, [](QLineEdit& field) { field.home(true); }},
        {QKeySequence::SelectEndOfLine, [](QLineEdit& field) { field.end(true); }},
        {QKeySequence::SelectEndOfBlock, [](QLineEdit& field) { field.end(true); }},
    };
    // One key can match several rows, such as those for the start of the line and of the block.
    // The first match wins, which is fine because such rows do the same in a single line.
    const auto* const found =
        std::ranges::find_if(selecting, [event](const auto& row) { return event->matches(row.keys); });
    if (found == std::end(selecting))
        return QLineEdit::keyPressEvent(event);
    found->select(*this);
    event->accept();
}

void RequestField::mouseReleaseEvent(QMouseEvent* event)
{
    // The text was already selected while the mouse was pressed and moved, so it stays selected
    // without this event. The middle button must get through, because its release pastes on X11.
    if (event->button() != Qt::LeftButton) // releasing the left button would take the X11 selection
        QLineEdit::mouseReleaseEvent(event);
}
