/*
 * Chooses between light and dark, and brings the choice to the whole application.
 * `applyAppearance` is the center: its first call installs the style, the font, and the
 * connections that call it again when the desktop or the setting changes. Each call then stores
 * the appearance, builds the palettes from it, and announces the change. Converting a
 * `DynamicColor` reads that stored appearance, so it has to be stored before any palette is built.
 */
#include "ui/Theme.h"

#include "config/Settings.h"
#include "platform/Desktop.h"
#include "ui/style/Style.h"

#include <QApplication>
#include <QIcon>
#include <QPalette>

using namespace Qt::StringLiterals;

namespace {

// Only `applyAppearance` writes this. Colors depend on it rather than directly on the settings, so
// they all switch at the same moment.
Theme::Appearance shownAppearance = Theme::Appearance::light;

/// The colors for Qt's own widgets. Labels get the less prominent colors from here, too, so that they change
/// automatically with the appearance.
QPalette palette()
{
    using Color = Theme::Color;
    struct Role
    {
        QPalette::ColorRole role;
        DynamicColor color;
    };
    // The table holds pairs of colors and can be constant. The choice between light and dark
    // happens in `setColor` below, at each call.
    static constexpr Role roles[] = {
        {QPalette::Window, Color::window},       {QPalette::WindowText, Color::text},
        {QPalette::Base, Color::content},        {QPalette::AlternateBase, Color::window},
        {QPalette::Text, Color::text},           {QPalette::PlaceholderText, Color::secondaryText},
        {QPalette::Button, Color::control},      {QPalette::ButtonText, Color::text},
        {QPalette::Highlight, Color::selection}, {QPalette::HighlightedText, Color::text},
        {QPalette::Link, Color::accentText},     {QPalette::LinkVisited, Color::warning},
        {QPalette::BrightText, Color::danger},   {QPalette::ToolTipBase, Color::popup},
        {QPalette::ToolTipText, Color::text},    {QPalette::Light, Color::control},
        {QPalette::Midlight, Color::card},       {QPalette::Mid, Color::hairline},
        {QPalette::Dark, Color::controlBorder},  {QPalette::Shadow, Color::hairline},
    };
    QPalette palette;
    for (const Role& entry : roles)
        palette.setColor(entry.role, entry.color);
    // Must come after the loop above, which sets its colors for all groups, including the disabled
    // one.
    for (const QPalette::ColorRole role : {QPalette::WindowText, QPalette::Text, QPalette::ButtonText})
        palette.setColor(QPalette::Disabled, role, Color::disabledText);
    return palette;
}

void styleApplication()
{
    // The application takes ownership of the style.
    QApplication::setStyle(new Style);
    QFont font = QApplication::font();
    // Qt tries the families in this order for each character, so the previous family fills in what
    // Inter lacks, and emoji come last.
    font.setFamilies({u"Inter"_s, font.family(), u"Noto Color Emoji"_s});
    font.setPixelSize(14);
    QApplication::setFont(font);
    QApplication::setWindowIcon(QIcon(u":/icons/quorin.svg"_s));
    QObject::connect(&Desktop::shared(), &Desktop::isDarkChanged, &Theme::shared(), &Theme::applyAppearance);
    Settings::shared().appearanceMode.whenChanged(&Theme::shared(), &Theme::applyAppearance);
}

} // namespace

DynamicColor::operator QColor() const
{
    // A `QColor` that was converted earlier keeps its old shade. Keep the `DynamicColor` and
    // convert it when painting.
    return shownAppearance == Theme::Appearance::dark ? dark() : light();
}

Theme::Appearance Theme::currentAppearance()
{
    const auto mode = AppearanceMode(Settings::shared().appearanceMode());
    // The desktop counts only in the mode `likeTheSystem`. Any other mode except `dark` gives
    // light.
    const bool isDark =
        mode == AppearanceMode::dark || (mode == AppearanceMode::likeTheSystem && Desktop::shared().isDark());
    return isDark ? Appearance::dark : Appearance::light;
}

void Theme::applyAppearance()
{
    // The installed style also marks that the setup is done, so later calls don't connect the
    // signals again.
    if (!qobject_cast<Style*>(QApplication::style()))
        styleApplication();
    shownAppearance = currentAppearance();
    QPalette colors = palette();
    QApplication::setPalette(colors);
    colors.setColor(QPalette::Window, Color::popup);
    QApplication::setPalette(colors, "QMenu");
    // Starts again from the common palette, so that the menus' background doesn't end up in the
    // text fields.
    colors = palette();
    colors.setColor(QPalette::PlaceholderText, Color::placeholder);
    QApplication::setPalette(colors, "QLineEdit");
    // Comes last, so that receivers already get the new colors.
    Q_EMIT shared().changed();
}
