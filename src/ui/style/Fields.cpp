/*
 * Paints the frames, arrows, and labels of text fields, combo boxes, and spin boxes, and divides
 * the latter two into their parts. The drawing functions take their rectangles from `comboBoxPart`
 * and `spinBoxPart`, the same functions that `MeasuredStyle` uses to answer Qt, so what's drawn
 * and what can be clicked stay together. An editable combo box is painted as a field, and any
 * other as a button. Both part functions lay out from left to right and mirror the result at the
 * end.
 */
#include "ui/style/Fields.h"

#include "ui/style/Buttons.h"
#include "ui/style/Menus.h"
#include "ui/style/Shapes.h"
#include "ui/Theme.h"

namespace {

QColor textColor(QStyle::State state)
{
    return state & QStyle::State_Enabled ? Theme::Color::text : Theme::Color::disabledText;
}

QColor arrowColor(QStyle::State state)
{
    return state & QStyle::State_Enabled ? Theme::Color::iconDefault : Theme::Color::disabledText;
}

} // namespace

void Fields::drawPanel(QPainter& painter, const QStyleOption& option)
{
    const bool isEnabled = option.state & QStyle::State_Enabled;
    // A read-only field loses its background but keeps the border of an enabled one, which
    // distinguishes it from a disabled field.
    const bool isReadOnly = option.state & QStyle::State_ReadOnly;
    Shapes::box(painter, option.rect, Theme::controlRadius,
                isEnabled && !isReadOnly ? Theme::Color::content : Theme::Color::none,
                isEnabled ? Theme::Color::controlBorder : Theme::Color::hairline);
    // Unlike buttons, fields show the focus after a click too, because that's where typed text
    // goes.
    if (option.state & QStyle::State_HasFocus)
        Shapes::focusRing(painter, option.rect, Theme::controlRadius);
}

void Fields::drawComboBox(QPainter& painter, const QStyleOptionComboBox& option)
{
    if (option.editable) {
        drawPanel(painter, option);
    } else {
        Buttons::drawFace(painter, option);
    }
    const QRect arrows = comboBoxPart(option, QStyle::SC_ComboBoxArrow);
    const QColor color = arrowColor(option.state);
    // An editable box has a single arrow. Otherwise two arrows share the same rectangle, moved 4
    // pixels up and down from its middle.
    if (option.editable) {
        Shapes::chevron(painter, arrows, Qt::DownArrow, color);
    } else {
        Shapes::chevron(painter, arrows.translated(0, -4), Qt::UpArrow, color);
        Shapes::chevron(painter, arrows.translated(0, 4), Qt::DownArrow, color);
    }
}

void Fields::drawComboBoxLabel(QPainter& painter, const QStyleOptionComboBox& option)
{
    // The line edit inside the combo box shows the text.
    if (option.editable)
        return;
    // Works on a copy because `replace` changes the string in place and the option is constant.
    // "R&D" becomes "R&&D", which is displayed as "R&D".
    const QString text = QString(option.currentText).replace(u'&', QLatin1String("&&")); // entries have no mnemonic
    Shapes::label(painter, comboBoxPart(option, QStyle::SC_ComboBoxEditField), Qt::AlignLeft, text, option.currentIcon,
                  option.iconSize, textColor(option.state));
}

void Fields::drawSpinBox(QPainter& painter, const QStyleOptionSpinBox& option)
{
    if (option.frame)
        drawPanel(painter, option);
    if (option.buttonSymbols == QAbstractSpinBox::NoButtons)
        return;
    // An arrow turns gray when the value can't go further in its direction, or when the whole
    // control is disabled. The shift moves both arrows toward the middle, as each is otherwise
    // centered in its own half.
    const auto drawArrow = [&](QStyle::SubControl part, Qt::ArrowType direction, QAbstractSpinBox::StepEnabledFlag step,
                               int shift) {
        const bool isUsable = option.state & QStyle::State_Enabled && option.stepEnabled & step;
        const bool isPressed = option.state & QStyle::State_Sunken && option.activeSubControls == part;
        Shapes::chevron(painter, spinBoxPart(option, part).translated(0, shift), direction,
                        isPressed  ? Theme::Color::accent
                        : isUsable ? Theme::Color::iconDefault
                                   : Theme::Color::disabledText);
    };
    drawArrow(QStyle::SC_SpinBoxUp, Qt::UpArrow, QAbstractSpinBox::StepUpEnabled, 3);
    drawArrow(QStyle::SC_SpinBoxDown, Qt::DownArrow, QAbstractSpinBox::StepDownEnabled, -3);
}

// Parts that aren't listed, such as the frame, get the whole rectangle.
QRect Fields::comboBoxPart(const QStyleOptionComboBox& option, QStyle::SubControl part)
{
    QRect rect = option.rect;
    // `right()` is the last pixel inside the rectangle, hence the 1: in a box from 0 with a width
    // of 200, the arrow starts at 199 + 1 - 28 = 172 and is exactly 28 wide.
    if (part == QStyle::SC_ComboBoxArrow)
        rect.setLeft(rect.right() + 1 - arrowWidth);
    else if (part == QStyle::SC_ComboBoxListBoxPopup) // aligns the text in the list with the text on the button
        rect.adjust(option.editable ? 0 : -Menus::textStart + Theme::step * 2, 0, 0, 0);
    else if (part == QStyle::SC_ComboBoxEditField)
        rect.adjust(option.editable ? 1 : Theme::step * 3, 1, -arrowWidth, -1);
    return QStyle::visualRect(option.direction, option.rect, rect);
}

QRect Fields::spinBoxPart(const QStyleOptionSpinBox& option, QStyle::SubControl part)
{
    // Without buttons the text gets their space, and their own rectangles become empty.
    const int buttons = option.buttonSymbols == QAbstractSpinBox::NoButtons ? 0 : arrowWidth;
    QRect rect = option.rect;
    switch (part) {
    case QStyle::SC_SpinBoxUp:
    case QStyle::SC_SpinBoxDown:
        rect.setLeft(rect.right() + 1 - buttons);
        // The lower half starts where the upper one ends, so an odd height leaves no gap: 33
        // pixels become 16 for up and 17 for down.
        if (part == QStyle::SC_SpinBoxUp)
            rect.setHeight(rect.height() / 2);
        else
            rect.setTop(rect.top() + rect.height() / 2);
        break;
    case QStyle::SC_SpinBoxEditField:
        rect.adjust(1, 1, -buttons, -1);
        break;
    default:
        break;
    }
    return QStyle::visualRect(option.direction, option.rect, rect);
}
