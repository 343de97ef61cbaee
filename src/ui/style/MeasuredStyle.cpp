/*
 * Answers Qt's questions about sizes, spacing, behavior, and the position of parts, and passes on
 * to `QProxyStyle` what it doesn't decide itself. Combo boxes, spin boxes, scroll bars, and menu
 * items are measured by the functions in `Fields`, `Bars`, and `Menus`, next to the code that
 * paints them. A change to a size here may therefore need a matching change there: the width
 * reserved for an arrow in `sizeFromContents`, for example, is the one that `Fields` takes away
 * again.
 */
#include "ui/style/MeasuredStyle.h"

#include "ui/controls/Button.h"
#include "ui/style/Bars.h"
#include "ui/style/Fields.h"
#include "ui/style/Menus.h"
#include "ui/style/Shapes.h"
#include "ui/Theme.h"

#include <QAbstractItemView>
#include <QComboBox>
#include <QDialog>
#include <QLineEdit>

namespace {

// The space at either side of a field's text. `sizeFromContents` adds it and `subElementRect`
// removes it, so both have to use the same value.
constexpr int fieldPadding = Theme::step * 2;

} // namespace

int MeasuredStyle::pixelMetric(PixelMetric metric, const QStyleOption* option, const QWidget* widget) const
{
    switch (metric) {
    // No shift means that a button's label stays in place while it's pressed.
    case PM_ButtonShiftHorizontal:
    case PM_ButtonShiftVertical:
    case PM_ScrollView_ScrollBarSpacing:
    case PM_TabBarTabOverlap:
    case PM_TabBarBaseOverlap:
    case PM_TabBarTabShiftVertical:
        return 0;
    case PM_SplitterWidth:
        return 1;
    case PM_DefaultFrameWidth:
        // Wide enough to keep the square content of a text area inside the rounded frame.
        return 3;
    // Check boxes, radio buttons, and slider handles have the same size. As length and thickness
    // are equal, the handle is a square, which `Bars::drawSlider` rounds into a circle.
    case PM_IndicatorWidth:
    case PM_IndicatorHeight:
    case PM_ExclusiveIndicatorWidth:
    case PM_ExclusiveIndicatorHeight:
    case PM_SliderLength:
    case PM_SliderThickness:
    case PM_SliderControlThickness:
        return 18;
    case PM_CheckBoxLabelSpacing:
    case PM_RadioButtonLabelSpacing:
    case PM_LayoutHorizontalSpacing:
    case PM_LayoutVerticalSpacing:
        return Theme::step * 2;
    case PM_LayoutLeftMargin:
    case PM_LayoutTopMargin:
    case PM_LayoutRightMargin:
    case PM_LayoutBottomMargin:
        // Layouts outside of dialogs have no margins, so nesting them doesn't add up space.
        // Without a widget the cast gives null, and the margin is 0 too.
        return qobject_cast<const QDialog*>(widget) ? Theme::step * 6 : 0;
    case PM_ScrollBarExtent:
        return Bars::scrollBarExtent;
    case PM_SmallIconSize:
    case PM_ButtonIconSize:
    case PM_LineEditIconSize:
    case PM_ToolBarIconSize:
    case PM_ListViewIconSize:
    case PM_TabBarIconSize:
        return 16;
    case PM_MenuPanelWidth:
        return 1;
    case PM_MenuHMargin:
    case PM_MenuVMargin:
    case PM_ToolTipLabelFrameWidth:
        return Theme::step;
    // Qt adds 1 to this margin when it lays out an item's text, so the subtraction makes the
    // padding exactly two steps.
    case PM_FocusFrameHMargin:
        // The padding of cells in lists and tables.
        return qobject_cast<const QAbstractItemView*>(widget) ? Theme::step * 2 - 1 : 2;
    default:
        return QProxyStyle::pixelMetric(metric, option, widget);
    }
}

int MeasuredStyle::styleHint(StyleHint hint, const QStyleOption* option, const QWidget* widget,
                             QStyleHintReturn* answer) const
{
    switch (hint) {
    case SH_Menu_Mask:
    case SH_ToolTip_Mask:
        // Qt passes an object to be filled with the shape of the window. The result 1 says that
        // the region is set, and 0 that there's no mask, which is also the answer if the object or
        // the option is missing.
        if (auto* mask = qstyleoption_cast<QStyleHintReturnMask*>(answer); mask && option) {
            mask->region = Shapes::boxRegion(option->rect.size(),
                                             hint == SH_Menu_Mask ? Menus::panelRadius : Menus::tooltipRadius);
            return 1;
        }
        return 0;
    case SH_EtchDisabledText:
    case SH_DitherDisabledText:
    case SH_DialogButtonBox_ButtonsHaveIcons:
    case SH_ItemView_ShowDecorationSelected:
    case SH_UnderlineShortcut:
        return 0;
    case SH_Widget_Animation_Duration:
        return 120;
    case SH_TabBar_Alignment:
        return Qt::AlignLeft;
    case SH_Slider_AbsoluteSetButtons:
        return Qt::LeftButton; // clicking a value on the slider selects it
    case SH_Table_GridLineColor:
        // Hints are integers, so the color travels as its four packed bytes, including the
        // opacity.
        return int(QColor(Theme::Color::hairline).rgba());
    default:
        return QProxyStyle::styleHint(hint, option, widget, answer);
    }
}

QSize MeasuredStyle::sizeFromContents(ContentsType type, const QStyleOption* option, const QSize& contents,
                                      const QWidget* widget) const
{
    // Qt's own size is the starting point for the types that change just one dimension. The others
    // calculate from `contents`, the size of the text and icon alone, so Qt's padding isn't
    // counted twice.
    QSize size = QProxyStyle::sizeFromContents(type, option, contents, widget);
    switch (type) {
    case CT_PushButton:
        // Qt adds 4 pixels to the icon's width.
        if (const auto* button = qobject_cast<const Button*>(widget); button && button->kind() == Button::Kind::tool)
            return contents + QSize(Theme::step * (button->text().isEmpty() ? 3 : 6), Theme::step * 3);
        // The minimum of 72 keeps buttons with short labels, such as "OK", from looking cramped.
        // Tool buttons have returned above and aren't subject to it.
        return {qMax(contents.width() + Theme::step * 8, 72),
                qMax(Theme::controlHeight, contents.height() + Theme::step * 2)};
    case CT_ComboBox:
        // An editable box needs one more padding because its text is in a line edit, which has
        // padding of its own. For contents of 100, a plain box is 128 wide plus two paddings, and
        // an editable one 128 plus three.
        if (const auto* box = qstyleoption_cast<const QStyleOptionComboBox*>(option); box && box->editable)
            return {contents.width() + 3 * fieldPadding + Fields::arrowWidth, Theme::controlHeight};
        return {contents.width() + 2 * fieldPadding + Fields::arrowWidth, Theme::controlHeight};
    case CT_LineEdit:
        return {size.width(), Theme::controlHeight};
    case CT_SpinBox:
        return {contents.width() + 2 * fieldPadding + Fields::arrowWidth, Theme::controlHeight};
    case CT_ToolButton:
        return contents + QSize(Theme::step * 4, Theme::step * 3);
    case CT_TabBarTab:
        return {contents.width() + Theme::step * 2, Theme::controlHeight};
    case CT_ProgressBar:
        return {size.width(), Theme::step * 2};
    case CT_ItemViewItem:
        // The height is a minimum: rows with larger content, such as several lines, keep the
        // height that Qt measured.
        return {size.width(), qMax(size.height(), Theme::controlHeight - 2)};
    case CT_HeaderSection:
        return {size.width() + Theme::step * 3,
                Theme::controlHeight - 2}; // the measured text can be a pixel too narrow
    case CT_MenuItem:
        // The cast gives null if the option is of another type or missing, and then Qt's size is
        // used.
        if (const auto* item = qstyleoption_cast<const QStyleOptionMenuItem*>(option))
            return Menus::itemSize(*item, contents);
        return size;
    default:
        return size;
    }
}

// Checks the option's type as well as the control, since sliders and scroll bars share
// `QStyleOptionSlider`. Sliders keep the position that the base style calculates along the bar,
// and just the position across it is corrected.
QRect MeasuredStyle::subControlRect(ComplexControl control, const QStyleOptionComplex* option, SubControl part,
                                    const QWidget* widget) const
{
    if (const auto* box = qstyleoption_cast<const QStyleOptionComboBox*>(option); box && control == CC_ComboBox)
        return Fields::comboBoxPart(*box, part);
    if (const auto* box = qstyleoption_cast<const QStyleOptionSpinBox*>(option); box && control == CC_SpinBox)
        return Fields::spinBoxPart(*box, part);
    // Has to come before the handle is corrected below, because a scroll bar's option would pass
    // that cast too.
    if (const auto* bar = qstyleoption_cast<const QStyleOptionSlider*>(option); bar && control == CC_ScrollBar)
        return Bars::scrollBarPart(*bar, part);
    QRect rect = QProxyStyle::subControlRect(control, option, part, widget);
    if (const auto* slider = qstyleoption_cast<const QStyleOptionSlider*>(option); slider && part == SC_SliderHandle) {
        // Fusion leaves room for tick marks next to the bar, but ours are on the bar.
        if (slider->orientation == Qt::Horizontal)
            rect.moveTop(slider->rect.top() + (slider->rect.height() - rect.height()) / 2);
        else
            rect.moveLeft(slider->rect.left() + (slider->rect.width() - rect.width()) / 2);
    }
    return rect;
}

QRect MeasuredStyle::subElementRect(SubElement element, const QStyleOption* option, const QWidget* widget) const
{
    // The elements handled in this function read the option's rectangle, so the option must not be
    // null for them.
    if (element == SE_LineEditContents)
        return option->rect.adjusted(fieldPadding, 1, -fieldPadding, -1);
    // The progress bar uses its full width, with no space set aside for a percentage next to it.
    if (element == SE_ItemViewItemFocusRect || element == SE_ProgressBarGroove || element == SE_ProgressBarContents)
        return option->rect;
    return QProxyStyle::subElementRect(element, option, widget);
}
