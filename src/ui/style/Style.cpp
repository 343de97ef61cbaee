/*
 * Gives Qt's widgets their look and adjusts how some of them behave. `polish` prepares a widget
 * when it gets this style, and installs the style as an event filter on the widgets whose mouse
 * handling `eventFilter` changes. The drawing methods pick a case by element and option type and
 * leave the painting to `Buttons`, `Fields`, `Menus`, `Views`, `Bars` and `Shapes`. Elements
 * without a case go on to `QProxyStyle`, while a case that returns without drawing keeps the base
 * style from drawing that element too.
 */
#include "ui/style/Style.h"

#include "ui/style/Bars.h"
#include "ui/style/Buttons.h"
#include "ui/style/Fields.h"
#include "ui/style/Menus.h"
#include "ui/style/Shapes.h"
#include "ui/style/Views.h"
#include "ui/Symbol.h"
#include "ui/Theme.h"

#include <algorithm>
#include <QAbstractButton>
#include <QAbstractSpinBox>
#include <QCheckBox>
#include <QComboBox>
#include <QEvent>
#include <QFileDialog>
#include <QHeaderView>
#include <QLabel>
#include <QMenu>
#include <QMouseEvent>
#include <QScrollBar>
#include <QSlider>
#include <QTabBar>
#include <QTreeView>

using namespace Qt::StringLiterals;

namespace {

// The container of a combo box's list and the label of a tooltip are private classes of Qt, so
// `qobject_cast` can't be used for them and they are recognized by name. If Qt renamed them, this
// would return false without a build error.
bool isPopup(const QWidget* widget)
{
    return widget->inherits("QMenu") || widget->inherits("QComboBoxPrivateContainer") || widget->inherits("QTipLabel");
}

// A scroll bar shares just the base class `QAbstractSlider` with `QSlider`, so it isn't included
// and still reacts to the wheel.
bool changesWithWheel(const QWidget* widget)
{
    return qobject_cast<const QComboBox*>(widget) || qobject_cast<const QAbstractSpinBox*>(widget) ||
           qobject_cast<const QSlider*>(widget) || qobject_cast<const QTabBar*>(widget);
}

/// Screen readers read out only the value of a combo box, or only its name if a label is its buddy. They also read out
/// the description, so this function puts whichever is missing there.
void describe(QComboBox& list)
{
    // The labels are looked up when the combo box is polished. One that becomes its buddy later
    // isn't noticed until the combo box is polished again.
    const QList<QLabel*> labels = list.window()->findChildren<QLabel*>();
    if (std::ranges::find(labels, &list, &QLabel::buddy) == labels.end())
        return list.setAccessibleDescription(list.accessibleName());
    list.setAccessibleDescription(list.currentText());
    // The description has to follow the value from here on. A widget can be polished more than
    // once, and the unique connection keeps that from adding a second one.
    QObject::connect(&list, &QComboBox::currentTextChanged, &list, &QWidget::setAccessibleDescription,
                     Qt::UniqueConnection);
}

} // namespace

Style::Style() : MeasuredStyle(u"fusion"_s) {}

void Style::polish(QWidget* widget)
{
    QProxyStyle::polish(widget);
    // With this attribute, Qt repaints the widget when the pointer enters or leaves it, so that a
    // hover effect can appear and disappear.
    if (qobject_cast<QAbstractButton*>(widget) || qobject_cast<QComboBox*>(widget) ||
        qobject_cast<QScrollBar*>(widget) || qobject_cast<QSlider*>(widget) || qobject_cast<QTabBar*>(widget))
        widget->setAttribute(Qt::WA_Hover);
    // Once the scroll bar no longer counts as opaque, Qt paints what lies behind it first, and the
    // drawing code doesn't have to cover every pixel.
    if (qobject_cast<QScrollBar*>(widget))
        widget->setAttribute(Qt::WA_OpaquePaintEvent, false);
    if (auto* list = qobject_cast<QComboBox*>(widget))
        describe(*list);
    // These three groups match the branches in `eventFilter`, so a change to one place usually
    // needs a change to the other. Installing the same filter again doesn't make it run twice.
    if (changesWithWheel(widget) || qobject_cast<const QMenu*>(widget) || qobject_cast<const QCheckBox*>(widget))
        widget->installEventFilter(this);
    // With `StrongFocus`, a widget still takes the focus by Tab and by click, but not by the
    // wheel. This applies to every widget that had the wheel policy, not just to the filtered
    // ones.
    if (widget->focusPolicy() == Qt::WheelFocus)
        widget->setFocusPolicy(Qt::StrongFocus);
    if (auto* header = qobject_cast<QHeaderView*>(widget))
        header->setDefaultAlignment(Qt::AlignLeading | Qt::AlignVCenter);
    // The default widths cut off the dates. The type column isn't needed, because the icon shows the type.
    if (auto* files = qobject_cast<QFileDialog*>(widget) ? widget->findChild<QTreeView*>() : nullptr) {
        // This sets the mode of every column, so the exception for the first one has to come after
        // it.
        files->header()->setSectionResizeMode(QHeaderView::ResizeToContents);
        files->header()->setSectionResizeMode(0, QHeaderView::Stretch);
        files->header()->hideSection(2);
        // These buttons switch between two views of the same list, but their icons don't explain that.
        for (const QString& name : {u"listModeButton"_s, u"detailModeButton"_s}) {
            // The buttons are found by the object names that Qt gives them. A name that isn't
            // found is skipped.
            if (auto* button = widget->findChild<QWidget*>(name))
                button->hide();
        }
    }
    // The area outside a popup's rounded corners can then show what is behind the window.
    if (isPopup(widget))
        widget->setAttribute(Qt::WA_TranslucentBackground);
}

// Returning true keeps the event from the object, and returning false lets it through. Menus and
// checkboxes therefore still get everything but the double-clicks described below.
bool Style::eventFilter(QObject* object, QEvent* event)
{
    // Otherwise, the second click of the double-click that opened a menu would close it.
    if (const auto* menu = qobject_cast<const QMenu*>(object))
        return event->type() == QEvent::MouseButtonDblClick &&
               !menu->rect().contains(static_cast<const QMouseEvent*>(event)->position().toPoint());
    // A double-click changes a checkbox only once.
    if (qobject_cast<const QCheckBox*>(object))
        return event->type() == QEvent::MouseButtonDblClick;
    // Otherwise, scrolling a page would change the settings that pass under the pointer.
    if (event->type() == QEvent::Wheel) {
        // Both steps are needed: returning true keeps the event from the widget, and ignoring it
        // makes Qt offer it to the parent, so that the page around the widget can scroll.
        event->ignore();
        return true;
    }
    return QProxyStyle::eventFilter(object, event);
}

void Style::drawPrimitive(PrimitiveElement element, const QStyleOption* option, QPainter* painter,
                          const QWidget* widget) const
{
    switch (element) {
    case PE_PanelButtonTool:
        return Buttons::drawFace(*painter, *option, Button::Kind::quiet);
    case PE_IndicatorCheckBox:
        return Buttons::drawCheckBox(*painter, *option);
    case PE_IndicatorRadioButton:
        return Buttons::drawRadioButton(*painter, *option);
    case PE_PanelLineEdit:
        // A line edit without a frame, such as the one inside a spin box, has a line width of 0
        // and gets no panel.
        if (const auto* frame = qstyleoption_cast<const QStyleOptionFrame*>(option); frame && frame->lineWidth > 0)
            Fields::drawPanel(*painter, *option);
        return;
    case PE_Frame:
        if (!widget || !isPopup(widget))
            return Fields::drawPanel(*painter, *option);
        // Without a mask, the popup is a plain rectangle with square corners. With one, it falls
        // through to the same rounded panel that a menu gets.
        if (widget->mask().isEmpty())
            return Shapes::box(*painter, option->rect, 0, Theme::Color::popup, Theme::Color::controlBorder);
        [[fallthrough]];
    case PE_PanelMenu:
        return Shapes::box(*painter, option->rect, Menus::panelRadius, Theme::Color::popup,
                           Theme::Color::controlBorder);
    case PE_PanelTipLabel:
        return Shapes::box(*painter, option->rect, Menus::tooltipRadius, Theme::Color::popup,
                           Theme::Color::controlBorder);
    case PE_PanelItemViewItem:
        if (const auto* item = qstyleoption_cast<const QStyleOptionViewItem*>(option))
            Views::drawItemPanel(*painter, *item);
        return;
    case PE_PanelItemViewRow:
        if (const auto* item = qstyleoption_cast<const QStyleOptionViewItem*>(option))
            Views::drawAlternateRow(*painter, *item);
        return;
    // Any value other than `SortUp` gives a downward chevron, so an option without a sort
    // direction would show one too.
    case PE_IndicatorHeaderArrow:
        if (const auto* header = qstyleoption_cast<const QStyleOptionHeader*>(option))
            Shapes::chevron(*painter, option->rect,
                            header->sortIndicator == QStyleOptionHeader::SortUp ? Qt::UpArrow : Qt::DownArrow,
                            Theme::Color::secondaryText);
        return;
    case PE_IndicatorBranch:
        return Views::drawBranch(*painter, *option);
    // The ring appears only if the focus was last moved with the keyboard. A null widget doesn't
    // count as a button, so it can get a ring.
    case PE_FrameFocusRect:
        // Buttons and fields show the focus themselves, and in a list, the selection does.
        if (option->state & State_KeyboardFocusChange && !(option->state & State_Selected) &&
            !qobject_cast<const QAbstractButton*>(widget))
            Shapes::focusRing(*painter, option->rect, Menus::tooltipRadius);
        return;
    // Nothing is drawn for these, so Fusion's own lines around menus, tabs and scroll areas don't
    // appear.
    case PE_FrameMenu:
    case PE_FrameTabBarBase:
    case PE_FrameTabWidget:
    case PE_PanelScrollAreaCorner:
        return;
    default:
        QProxyStyle::drawPrimitive(element, option, painter, widget);
    }
}

void Style::drawControl(ControlElement element, const QStyleOption* option, QPainter* painter,
                        const QWidget* widget) const
{
    // Deduces the option type from the function's second parameter. For `Menus::drawItem`, the
    // option is cast to `QStyleOptionMenuItem`, and nothing is drawn if it is of another type. The
    // function must not be overloaded, or the type can't be deduced.
    const auto draw = [&]<typename Option>(void (*function)(QPainter&, const Option&)) {
        if (const auto* styleOption = qstyleoption_cast<const Option*>(option))
            function(*painter, *styleOption);
    };
    // Two cases share this cast. Their functions also take the widget, so they don't fit `draw`.
    const auto* button = qstyleoption_cast<const QStyleOptionButton*>(option);
    switch (element) {
    case CE_PushButtonBevel:
        if (button)
            Buttons::drawBevel(*painter, *button, widget);
        return;
    case CE_PushButtonLabel:
        if (button)
            Buttons::drawLabel(*painter, *button, widget);
        return;
    case CE_ToolButtonLabel:
        // Other tool button styles, such as an icon alone, keep the label of the base style.
        if (const auto* tool = qstyleoption_cast<const QStyleOptionToolButton*>(option);
            tool && tool->toolButtonStyle == Qt::ToolButtonTextBesideIcon)
            return Buttons::drawToolLabel(*painter, *tool);
        return QProxyStyle::drawControl(element, option, painter, widget);
    case CE_ComboBoxLabel:
        return draw(Fields::drawComboBoxLabel);
    case CE_MenuItem:
        return draw(Menus::drawItem);
    case CE_MenuEmptyArea:
    case CE_ProgressBarLabel:
        return;
    case CE_HeaderSection:
        return draw(Views::drawHeaderSection);
    case CE_HeaderLabel:
        return draw(Views::drawHeaderLabel);
    case CE_HeaderEmptyArea:
        // The same background as in `Views::drawHeaderSection`, so that the space after the last
        // column matches the sections.
        painter->fillRect(option->rect, option->palette.base());
        return;
    case CE_TabBarTabShape:
        return draw(Views::drawTab);
    case CE_TabBarTabLabel:
        return draw(Views::drawTabLabel);
    case CE_Splitter:
        painter->fillRect(option->rect, QColor(Theme::Color::hairline));
        return;
    case CE_ProgressBar:
        if (const auto* bar = qstyleoption_cast<const QStyleOptionProgressBar*>(option))
            Bars::drawProgress(*painter, *bar, widget);
        return;
    default:
        QProxyStyle::drawControl(element, option, painter, widget);
    }
}

void Style::drawComplexControl(ComplexControl control, const QStyleOptionComplex* option, QPainter* painter,
                               const QWidget* widget) const
{
    if (const auto* box = qstyleoption_cast<const QStyleOptionComboBox*>(option); box && control == CC_ComboBox)
        return Fields::drawComboBox(*painter, *box);
    if (const auto* box = qstyleoption_cast<const QStyleOptionSpinBox*>(option); box && control == CC_SpinBox)
        return Fields::drawSpinBox(*painter, *box);
    // The option type alone doesn't identify the control, because Qt uses this one for scroll
    // bars, sliders and dials. That is why `control` is checked as well, and a dial goes on to the
    // base class.
    const auto* slider = qstyleoption_cast<const QStyleOptionSlider*>(option);
    if (slider && control == CC_ScrollBar)
        return Bars::drawScrollBar(*painter, *slider);
    if (slider && control == CC_Slider)
        return Bars::drawSlider(*painter, *slider, subControlRect(control, option, SC_SliderHandle, widget));
    QProxyStyle::drawComplexControl(control, option, painter, widget);
}

QIcon Style::standardIcon(StandardPixmap picture, const QStyleOption* option, const QWidget* widget) const
{
    struct StandardSymbol
    {
        StandardPixmap picture;
        Symbol symbol;
    };
    static constexpr StandardSymbol standardSymbols[] = {
        {SP_LineEditClearButton, Symbol::close},
        {SP_MessageBoxInformation, Symbol::information},
        {SP_MessageBoxWarning, Symbol::warning},
        {SP_MessageBoxCritical, Symbol::failure},
        {SP_MessageBoxQuestion, Symbol::question},
        {SP_ArrowBack, Symbol::back},
        {SP_ArrowForward, Symbol::forward},
        {SP_FileDialogToParent, Symbol::up},
        {SP_FileDialogNewFolder, Symbol::add},
        {SP_FileDialogListView, Symbol::menu},
        {SP_FileDialogDetailedView, Symbol::policies},
        {SP_DirIcon, Symbol::folder},
        {SP_DirHomeIcon, Symbol::folder},
        {SP_DirLinkIcon, Symbol::folder},
        {SP_FileIcon, Symbol::document},
        {SP_FileLinkIcon, Symbol::document},
        {SP_ComputerIcon, Symbol::computer},
        {SP_DriveHDIcon, Symbol::computer},
    };
    // For example, `SP_DirHomeIcon` gives the icon of `Symbol::folder`. A picture without an entry
    // gets the icon of the base style, and only there do the option and the widget matter.
    for (const StandardSymbol& entry : standardSymbols) {
        if (entry.picture == picture)
            return icon(entry.symbol);
    }
    return QProxyStyle::standardIcon(picture, option, widget);
}
